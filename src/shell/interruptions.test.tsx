import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { STATUS_COMPLETED, STATUS_IN_PROGRESS } from '#/config/codes/Constants'
import { WalletPaymentType } from '#/config/codes/paymentCodes'
import { getDefautDriverConfig } from '#/config/company/getDefautDriverConfig'
import { EventBus } from '#/core/EventBus'
import { NavigationService } from '#/core/navigation/NavigationService'
import { setSessionField, setTripField, store } from '#/core/store/store'
import { OnTrip } from '#/features/taxi/OnTrip/OnTrip'
import { TopUpWallet } from '#/features/wallet/TopUpWallet/TopUpWallet'
import { CancelTrip } from '#/jobs/CancelTrip/CancelTrip'
import { Chat } from '#/jobs/Chat/Chat'
import { confirmAmount } from '#/jobs/OnTrip/confirmAmount'
import { confirmEnd } from '#/jobs/OnTrip/jobDialogs'
import { ESignature } from '#/jobs/Proof/ESignature'
import { sendMessage } from '#/live/channel/peerMessages'
import { WalletApi } from '#/net/clients/WalletApi'
import { scriptUpdater } from '#/platform/scriptUpdater'
import { lost } from '#/testing/answerByPath'
import { changeEdition } from '#/testing/changeEdition'
import { button, toast } from '#/testing/controls'
import { heldAnswers } from '#/testing/heldAnswers'
import { mountStack } from '#/testing/mount'
import { closeRequest } from '#/testing/openRoutes'
import { setOnline } from '#/testing/setOnline'
import { setUp } from '#/testing/taxiTrip'
import { confirm } from '#/ui/dialogs/confirm'
import { syncSignedUpdate } from './SplashScreen/syncSignedUpdate'

vi.mock('#/live/channel/peerMessages', { spy: true })

let charges = heldAnswers<object>()
const reasons = vi.fn<() => object | Promise<never>>()
const done = vi.fn()

const fix = (metres: number) => ({ latitude: 30 + metres / 111_000, longitude: -40, accuracy: 5, time: 0 })

/** Everything that can interrupt a driver on a trip by itself. `COMES` names what each of them would show. */
async function letAllCome(): Promise<void> {
  // The driver stands still and has not started the waiting timer.
  EventBus.post('current_location', fix(0))
  EventBus.post('current_location', fix(1))
  await syncSignedUpdate('key')
  await charges.give(0, { transaction_charges_amount: 1 })
  // When the connection is back, questions without an answer are sent again.
  setOnline(false)
  setOnline(true)
}

const COMES = /waiting timer|Update|Pay for the form/

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'], shouldAdvanceTime: true })
  changeEdition({
    endTripConfirmation: true,
    waitingTimerEnabled: true,
    waitingTimerPopupInterval: 0.1,
  })
  vi.spyOn(scriptUpdater, 'getLatestUpdate').mockResolvedValue(undefined)
  vi.spyOn(scriptUpdater, 'sync').mockImplementation(async ({ onStatus }) => onStatus('installed'))
  vi.mocked(sendMessage).mockResolvedValue(true)
  charges = heldAnswers()
  reasons.mockImplementation(lost)
  setUp({ trip_status: STATUS_IN_PROGRESS }, {}, { other_charges: charges.ask, cancellation_reason: reasons })
  store.dispatch(setTripField('currentTrip', { id: 51, status: STATUS_IN_PROGRESS, type: 1 }))
  await mountStack({ OnTrip, CancelTrip, Chat, ESignature, TopUpWallet }, [
    { name: 'Home' },
    { name: 'OnTrip', params: { trip: { id: 51 } } },
  ])
  await expect.element(button(/COMPLETE/)).toBeVisible()
  // The driver has left this form before the answer about its charges came.
  NavigationService.push('ViewTolls', { tripId: 51 })
  WalletApi.getTransactionCharges('4', '12', () => {
    confirm({ title: 'Pay for the form?', onYes: done })
  })
  NavigationService.goBack()
})

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
  done.mockClear()
})

type Work = { begin(): unknown; stays(): Promise<unknown>; end(): Promise<unknown> }

const textField = (name: string | RegExp) => page.getByRole('textbox', { name })

const asking = (name: string, begin: () => unknown, yes: string): Work => ({
  begin,
  stays: () => expect.element(page.getByRole('dialog')).toHaveAccessibleName(name),
  async end() {
    await button(yes).click()
    await expect.poll(() => done).toHaveBeenCalledOnce()
  },
})

const typing = (name: string | RegExp, begin: () => unknown, end = async () => {}): Work => ({
  async begin() {
    await begin()
    await textField(name).click()
    await userEvent.keyboard('12')
  },
  // The driver can type on, and the next letter is added to the others.
  async stays() {
    await userEvent.keyboard('3')
    await expect.element(textField(name)).toHaveValue('123')
  },
  end,
})

const works: Record<string, Work> = {
  'confirms the end of his trip': asking(
    'End Trip',
    () => void confirmEnd(STATUS_COMPLETED, { isMetered: false }).then(done),
    'Yes',
  ),
  'confirms a cancellation': asking(
    'Cancel?',
    () => confirm({ title: 'Cancel?', atBottom: true, onYes: done }),
    'YES',
  ),
  'confirms a payment': asking('Toll', () => confirmAmount('Toll', '12', done), 'OKAY'),
  'types a reason': typing(
    'Write a reason',
    async () => {
      NavigationService.push('CancelTrip', { showOtherReason: true, onCancel: done })
      // The toast says that the reasons could not be loaded, and lies over the field.
      await toast.click()
      await page.getByRole('radio', { name: 'Other' }).click()
    },
    async () => {
      await button('CANCEL').click()
      expect(done).toHaveBeenCalledWith('123', true)
    },
  ),
  'types a line to his rider': typing(
    'Type Here',
    () => NavigationService.push('Chat', { tripId: 51, userId: 9 }),
    async () => {
      await button('Send').click()
      expect(sendMessage).toHaveBeenCalledWith({ to_id: '9', tripId: 51, message: '123' })
    },
  ),
  'types a toll': typing('Add Toll', async () => {
    const config = getDefautDriverConfig()
    config.trip_config.tolls_enabled = 'Y'
    store.dispatch(setSessionField('company_config', config))
    await button('Tolls').click()
    await button('Add Toll').click()
  }),
  'types an amount to top up': typing(/Amount/, () =>
    NavigationService.push('TopUpWallet', { type: WalletPaymentType.TopUpCash }),
  ),
  'has his customer sign': {
    async begin() {
      NavigationService.push('ESignature', { onSave: done })
      await draw(0)
    },
    stays: () => draw(20),
    async end() {
      await button('DONE').click()
      expect(done).toHaveBeenCalledOnce()
    },
  },
  'swipes a step': {
    begin: () => touch(document.body, 'pointerdown'),
    stays: async () => {},
    end: async () => touch(document.body, 'pointerup'),
  },
}

function touch(target: Element, type: string, x = 0): void {
  const place = { clientX: 100 + x, clientY: 400 + x, pressure: 0.5 }
  const finger = { pointerId: 5, isPrimary: true, button: 0, buttons: 1, bubbles: true, cancelable: true }
  target.dispatchEvent(new PointerEvent(type, { ...finger, ...place }))
}

/** Draws one stroke of a signature. */
async function draw(from: number): Promise<void> {
  const pad = page.getByRole('img', { name: 'E-Sign' })
  await expect.element(pad).toBeVisible()
  touch(pad.element(), 'pointerdown', from)
  touch(pad.element(), 'pointermove', from + 10)
  touch(pad.element(), 'pointerup', from + 10)
}

test.each(Object.entries(works))('nothing interrupts the driver while he %s', async (_, work) => {
  await work.begin()
  await letAllCome()
  await vi.advanceTimersByTimeAsync(10_000)
  expect(page.getByText(COMES).elements()).toEqual([])
  await work.stays()
  await work.end()
})

test('an interruption that has waited comes when the keyboard is closed, even if the field keeps the focus', async () => {
  await works['types a line to his rider']?.begin()
  await letAllCome()
  await vi.advanceTimersByTimeAsync(40_000)
  await expect.element(page.getByRole('dialog')).toHaveAccessibleName(/Update/)
})

test('interruptions that have waited come one after the other once the driver is free, but not those of a closed form', async () => {
  await letAllCome()
  await vi.advanceTimersByTimeAsync(10_000)
  const dialog = page.getByRole('dialog')
  await expect.element(dialog).toHaveAccessibleName(/Update/)
  await button('Not Now').click()
  await vi.advanceTimersByTimeAsync(10_000)
  await expect.element(dialog).toHaveAccessibleName(/waiting timer/)
  await button('No').click()
  await vi.advanceTimersByTimeAsync(10_000)
  await expect.element(dialog).not.toBeInTheDocument()
})

test.each(Object.entries(works).filter(([name]) => name.startsWith('types')))(
  'after a request, a driver who %s can go on with it',
  async (_, work) => {
    await work.begin()
    const field = document.activeElement as HTMLElement
    NavigationService.push('NewRequestScreen', { body: {} })
    await expect.poll(() => document.activeElement).not.toBe(field)
    closeRequest()
    await page.elementLocator(field).click()
    await work.stays()
  },
)
