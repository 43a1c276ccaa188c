import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { STATUS_COMPLETED, STATUS_IN_PROGRESS } from '#/config/codes/Constants'
import { EventBus } from '#/core/EventBus'
import { NavigationService } from '#/core/navigation/NavigationService'
import { setTripField, store } from '#/core/store/store'
import { OnTrip } from '#/features/taxi/OnTrip/OnTrip'
import { CancelTrip } from '#/jobs/CancelTrip/CancelTrip'
import { Chat } from '#/jobs/Chat/Chat'
import { confirmAmount } from '#/jobs/OnTrip/confirmAmount'
import { askToCancel, confirmEnd } from '#/jobs/OnTrip/jobDialogs'
import { ESignature } from '#/jobs/Proof/ESignature'
import { sendMessage } from '#/live/channel/peerMessages'
import { WalletApi } from '#/net/clients/WalletApi'
import { scriptUpdater } from '#/platform/scriptUpdater'
import { lost } from '#/testing/answerByPath'
import { changeEdition } from '#/testing/changeEdition'
import { button, field } from '#/testing/controls'
import { heldAnswers } from '#/testing/heldAnswers'
import { mountStack } from '#/testing/mount'
import { setOnline } from '#/testing/setOnline'
import { setUp } from '#/testing/taxiTrip'
import { confirm } from '#/ui/dialogs/confirm'
import { checkForOTAUpdate } from './SplashScreen/checkForOTAUpdate'

vi.mock('#/live/channel/peerMessages')

const charges = heldAnswers<object>()
const reasons = vi.fn<() => object | Promise<never>>()
const done = vi.fn()

const fix = (metres: number) => ({ latitude: 30 + metres / 111_000, longitude: -40, accuracy: 5, time: 0 })

/** All that comes by itself or late to a driver on a trip. What each would show is named by `COMES`. */
async function letAllCome(): Promise<void> {
  // He stands still without the waiting timer.
  EventBus.post('current_location', fix(0))
  EventBus.post('current_location', fix(1))
  await checkForOTAUpdate()
  await charges.give(0, { transaction_charges_amount: 1 })
  // What was lost is asked for again.
  setOnline(false)
  setOnline(true)
}

const COMES = /waiting timer|Update|Pay for the form/

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'], shouldAdvanceTime: true })
  changeEdition({
    deploymentKey: 'key',
    endTripConfirmation: true,
    waitingTimerEnabled: true,
    waitingTimerPopupInterval: 0.1,
  })
  vi.spyOn(scriptUpdater, 'getLatestUpdate').mockResolvedValue(undefined)
  vi.spyOn(scriptUpdater, 'sync').mockImplementation(async ({ onStatus }) => onStatus('installed'))
  vi.mocked(sendMessage).mockResolvedValue(true)
  reasons.mockImplementation(lost)
  setUp({ trip_status: STATUS_IN_PROGRESS }, {}, { other_charges: charges.ask, cancellation_reason: reasons })
  store.dispatch(setTripField('currentTrip', { id: 51, status: STATUS_IN_PROGRESS, type: 1 }))
  await mountStack({ OnTrip, CancelTrip, Chat, ESignature }, [
    { name: 'Home' },
    { name: 'OnTrip', params: { trip: { id: 51 } } },
  ])
  await expect.element(button(/COMPLETE/)).toBeVisible()
  // A form of which the charges were asked for, and that he has left since.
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

const asking = (name: string, begin: () => unknown, yes: string): Work => ({
  begin,
  stays: () => expect.element(page.getByRole('dialog')).toHaveAccessibleName(name),
  async end() {
    await button(yes).click()
    await expect.poll(() => done).toHaveBeenCalledOnce()
  },
})

const typing = (label: string, begin: () => unknown, end: () => Promise<unknown>): Work => ({
  async begin() {
    await begin()
    await field(label).click()
    await userEvent.keyboard('12')
  },
  async stays() {
    await expect.element(field(label)).toHaveFocus()
    await userEvent.keyboard('3')
    await expect.element(field(label)).toHaveValue('123')
  },
  end,
})

const works: Record<string, Work> = {
  'confirms the end of his trip': asking(
    'End Trip',
    () => confirmEnd(STATUS_COMPLETED, { isMetered: false }).then(done),
    'Yes',
  ),
  'confirms a cancellation': asking(
    'Cancel?',
    () => askToCancel({ title: 'Cancel?', message: '' }, { onCancel: done }),
    'YES, CANCEL',
  ),
  'confirms a payment': asking('Toll', () => confirmAmount('Toll', '12', done), 'OKAY'),
  'types a reason': typing(
    'Write a reason',
    async () => {
      NavigationService.push('CancelTrip', { showOtherReason: true, onCancel: done })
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
}

test.each(Object.entries(works))('whatever comes while he %s waits', async (_, work) => {
  await work.begin()
  await work.stays()
  await letAllCome()
  await vi.advanceTimersByTimeAsync(10_000)
  expect(page.getByText(COMES).elements()).toEqual([])
  await work.stays()
  await work.end()
})
