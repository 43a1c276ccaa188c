import { AppState } from 'react-native'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { RESTORE_SLICES } from '#/core/store/actions'
import { setSessionField, store } from '#/core/store/store'
import { liveState } from '#/live/channel/liveState'
import { getLatestLocation } from '#/live/location/LocationService'
import { watchOperationArea } from '#/live/location/operationArea'
import { steadyTime } from '#/platform/phoneClock'
import { subscribeToTopic } from '#/platform/push'
import { answerByPath, lost, refused } from '#/testing/answerByPath'
import { button, toast } from '#/testing/controls'
import { mountStack } from '#/testing/mount'
import { answersFor, card, expectChosen, goOnlineButton, mountHome, pullDown } from '#/testing/offlineHome'
import { configOf, region, signIn } from '#/testing/session'
import { setOnline } from '#/testing/setOnline'
import { frames, waitFor } from '#/testing/waitFor'
import { OfflineHome } from './OfflineHome'

vi.mock('#/live/location/LocationService', { spy: true })
vi.mock('#/platform/push', { spy: true })

const TAXI = 1
const FOOD = 7
const PARCEL = 8
const CARGO = 9

const { trip } = store.getState()

beforeEach(() => {
  store.dispatch({ type: RESTORE_SLICES, payload: { trip } })
  signIn()
  vi.mocked(getLatestLocation).mockRejectedValue(new Error('No fix'))
})
afterEach(() => vi.restoreAllMocks())

const session = () => store.getState().session
const cards = () =>
  page
    .getByRole('checkbox')
    .elements()
    .map(element => element.getAttribute('aria-label'))

test('opening the offline home ends a wait in a queue, and subscribes to messages for all drivers', async () => {
  signIn({ is_in_queue: true })
  answerByPath(answersFor(TAXI))
  await mountHome()
  expect(session().is_in_queue).toBe(false)
  expect(subscribeToTopic).toHaveBeenCalledWith('900_drivers')
  await expectChosen('E-Hailing')
})

test('a driver who is taken offline outside the area of his company leaves his queue, though the home opens first', async () => {
  signIn({ isOnline: true, is_in_queue: true, queue_id: 4, queue_vehicle_type: 3 })
  const server = answerByPath({
    ...answersFor(TAXI),
    async change_status() {
      await expect.poll(() => session().is_in_queue).toBe(false)
      return {}
    },
    'queue/leave': {},
  })
  await mountStack({ Home: OfflineHome }, [{ name: 'OnTrip' }])
  liveState.OperationAreaTimer = steadyTime() - 120_000
  watchOperationArea([{ latitude: 50, longitude: 50 }])
  await expect.poll(() => server.sent('queue/leave')).toMatchObject([{ queue_id: 4, vehicle_type_id: 3 }])
})

test('offers the services that the company has switched on, in order, and chooses the first one', async () => {
  signIn({ company_config: configOf('taxi_enabled', 'cargo_delivery_enabled') })
  const { asked } = answerByPath(answersFor(CARGO, 10, FOOD, TAXI))
  await mountHome()
  await expectChosen('E-Hailing')
  expect(cards()).toEqual(['E-Hailing', 'Cargo'])
  expect(session().activeServices).toMatchObject([{ service_type_id: TAXI }, { service_type_id: CARGO }])
  expect(asked('check_eligibility')).toEqual([{ service_type: '1', driver_id: '7' }])
  await expect.element(goOnlineButton).toBeEnabled()

  await card('Cargo').click()
  await expectChosen('Cargo')
  await card('E-Hailing').click()
  await expect.element(card('E-Hailing')).not.toBeChecked()
  await expect.element(goOnlineButton).toBeEnabled()
})

test("the services change when the company's settings arrive after the home has opened", async () => {
  signIn({ company_config: configOf('taxi_enabled') })
  answerByPath(answersFor(TAXI, CARGO))
  await mountHome()
  await expectChosen('E-Hailing')
  store.dispatch(setSessionField('company_config', configOf('cargo_delivery_enabled')))
  await expectChosen('Cargo')
  expect(cards()).toEqual(['Cargo'])

  // If the same settings arrive again, the driver's choice stays.
  await card('Cargo').click()
  await expect.element(card('Cargo')).not.toBeChecked()
  store.dispatch(setSessionField('company_config', configOf('cargo_delivery_enabled')))
  await frames(4)
  await expect.element(card('Cargo')).not.toBeChecked()
})

test('an error says what to do, and keeps the driver offline until that is done or he chooses another service', async () => {
  const answers = { ...answersFor(TAXI, FOOD), check_eligibility: { limit_crossed: 'Y' } }
  answerByPath(answers)
  const { push } = await mountHome()
  await button(/There are some issue/).click()
  await expect.element(page.getByText('Credit Limit Crossed')).toBeVisible()
  await expect.element(goOnlineButton).toBeDisabled()

  // Another service that passes its check lets the driver go online.
  await card('Delivery').click()
  await expectChosen('Delivery')
  await expect.element(card('E-Hailing')).not.toBeChecked()
  await expect.element(goOnlineButton).toBeEnabled()
  await pullDown()
  await button(/There are some issue/).click()

  await button('RECHARGE NOW').click()
  expect(push).toHaveBeenCalledExactlyOnceWith('WalletList', { onWalletBack: expect.any(Function) })
  answers.check_eligibility.limit_crossed = 'N'
  const params = push.mock.lastCall?.[1] as { onWalletBack(): void } | undefined
  params?.onWalletBack()
  await expectChosen('E-Hailing')
  await expect.element(goOnlineButton).toBeEnabled()
})

test.each([
  ['a taxi driver without a plan', TAXI, 'subscription/assign', {}, 'Subscribe Now'],
  ['a courier without an area', FOOD, 'service_area', {}, undefined],
])('%s', async (_, service, path, answer, action) => {
  const company_config = configOf('taxi_enabled', 'food_delivery_enabled')
  Object.assign(company_config.delivery_config, { service_area_enable: 'Y', restrict_service_area: 'Y' })
  signIn({ company_config })
  answerByPath({ ...answersFor(service), [path]: answer })
  const { push } = await mountHome()
  await button(/There are some issue/).click()
  if (!action) {
    await expect.element(page.getByText('No Service Area Assigned!')).toBeVisible()
    expect(button(/NOW$/i).elements()).toEqual([])
    return
  }
  await button(action).click()
  expect(push).toHaveBeenCalledExactlyOnceWith('SubscribeNow', {
    serviceType: service,
    onSubscribed: expect.any(Function),
  })
})

const standAt = (latitude: number) =>
  vi.mocked(getLatestLocation).mockResolvedValue({ latitude, longitude: 0, accuracy: 5, speed: 0 })

/** Answers as a server does. The answers on the plan wait until the driver's position is known. */
function answerWhenLocated(services: number[], answers: Parameters<typeof answerByPath>[0] = {}) {
  const server = answerByPath({
    ...answers,
    ...answersFor(...services),
    async 'subscription/assign'() {
      await waitFor(() => expect(server.asked('active_trip')).not.toEqual([]))
      return answersFor()['subscription/assign']
    },
  })
  return server
}

/** Lets half minutes pass until the home looks for the driver. On a busy machine its timer starts only after the issue shows. */
async function passHalfAMinute(): Promise<void> {
  const { calls } = vi.mocked(getLatestLocation).mock
  const before = calls.length
  await expect
    .poll(() => {
      vi.advanceTimersByTime(30_000)
      return calls.length
    })
    .toBeGreaterThan(before)
}

test.each<[string, () => unknown]>([
  ['pulls the list down', pullDown],
  ['does nothing', () => vi.advanceTimersByTime(30_000)],
])('an area error ends once the driver has come into the area and %s', async (_, act) => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  onTestFinished(() => void vi.useRealTimers())
  const issue = button(/There are some issue/)
  standAt(20)
  answerWhenLocated([TAXI])
  await mountHome()
  await expect.element(issue).toBeVisible()
  await expect.element(goOnlineButton).toBeDisabled()
  await passHalfAMinute()

  standAt(1)
  await act()
  await expect.element(goOnlineButton).toBeEnabled()
  await expect.element(issue).not.toBeInTheDocument()
})

test('after a drive into the area with a hidden screen, the server is asked only once', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  onTestFinished(() => void vi.useRealTimers())
  standAt(20)
  const { asked } = answerWhenLocated([TAXI])
  await mountHome()
  await expect.element(button(/There are some issue/)).toBeVisible()
  await passHalfAMinute()

  // A hidden page gets no position until it shows again.
  let show = () => {}
  const shown = new Promise<void>(resolve => {
    show = resolve
  })
  const state = vi.spyOn(AppState, 'currentState', 'get').mockReturnValue('background')
  vi.mocked(getLatestLocation).mockImplementation(async () => {
    await shown
    return { latitude: 1, longitude: 0, accuracy: 5, speed: 0 }
  })
  const before = asked('subscription/assign').length
  vi.advanceTimersByTime(5 * 30_000)
  state.mockReturnValue('active')
  await passHalfAMinute()
  show()
  await expect.element(goOnlineButton).toBeEnabled()
  expect(asked('subscription/assign')).toHaveLength(before + 1)
})

const noServices = page.getByText('No Services Assigned', { exact: false })

test('a driver can go back to the order that he left, even if its service is switched off', async () => {
  signIn({ hasLeftWork: true })
  answerByPath({
    ...answersFor(),
    'order/list': { current_orders: [{ id: 5, delivery_status: 7 }] },
    active_trip: { id: 5, type: FOOD },
  })
  const { reset } = await mountHome()
  await expect.element(noServices).toBeVisible()
  await expect.element(goOnlineButton).toBeEnabled()
  await goOnlineButton.click()
  await expect.poll(() => reset.mock.lastCall).toEqual(['MainHome'])
  expect(session().HomeArray).toEqual([{ service_type_id: FOOD }])
})

test('after a refused load the next one brings GO ONLINE back', async () => {
  const answers = answersFor(TAXI)
  answerByPath({ ...answers, 'driver/services': refused(1, 'Too busy') })
  await mountHome()
  await expect.element(toast).toHaveTextContent('Too busy')
  await expect.element(button('RETRY')).toBeVisible()
  await expect.element(noServices).not.toBeInTheDocument()
  await expect.element(goOnlineButton).toBeDisabled()

  answerByPath(answers)
  await pullDown()
  await expectChosen('E-Hailing')
  await expect.element(goOnlineButton).toBeEnabled()
})

test('without a network the home does not say that there are no services, and loads them later', async () => {
  setOnline(false)
  answerByPath(answersFor(TAXI))
  await mountHome()
  await expect.element(button('RETRY')).toBeVisible()
  await expect.element(noServices).not.toBeInTheDocument()
  await expect.element(goOnlineButton).toBeDisabled()

  setOnline(true)
  await expectChosen('E-Hailing')
  await expect.element(goOnlineButton).toBeEnabled()
})

test('a running trip opens as soon as the server answers, even if the first question was lost', async () => {
  const answers: Parameters<typeof answerByPath>[0] = { ...answersFor(TAXI), active_trip: lost }
  answerByPath(answers)
  const { reset } = await mountHome()
  await expectChosen('E-Hailing')
  answers.active_trip = { id: 51, type: TAXI }
  setOnline(false)
  setOnline(true)
  await expect.poll(() => reset.mock.lastCall).toMatchObject(['OnTrip', { trip: { id: 51 } }])
})

test.each(['subscription/assign', 'check_eligibility'])(
  'a lost reply to %s keeps the driver offline until the next good check, and his card says so',
  async path => {
    const answers: Parameters<typeof answerByPath>[0] = answersFor(TAXI, PARCEL)
    answerByPath(answers)
    await mountHome()
    await expectChosen('E-Hailing')
    const answer = answers[path]
    answers[path] = lost
    await card('Parcel').click()
    await expect.element(button('RETRY')).toBeVisible()
    await expect.element(card('Parcel')).not.toBeChecked()
    await expect.element(goOnlineButton).toBeDisabled()

    answers[path] = answer
    await button('RETRY').click()
    await expectChosen('Parcel')
    await expect.element(button('RETRY')).not.toBeInTheDocument()
    await expect.element(goOnlineButton).toBeEnabled()
  },
)

test('a service whose check is refused is not chosen, and its card says why and what to do', async () => {
  answerByPath({ ...answersFor(TAXI), check_eligibility: refused(1) })
  await mountHome()
  await expect.element(page.getByText('Low Balance')).toBeVisible()
  await expect.element(button('RECHARGE NOW')).toBeVisible()
  await expect.element(card('E-Hailing')).not.toBeChecked()
  await expect.element(goOnlineButton).toBeDisabled()
})

test('a check that ends late does not change a newer list', async () => {
  const late = Promise.withResolvers<object>()
  const answers: Parameters<typeof answerByPath>[0] = answersFor(TAXI, PARCEL)
  answers.check_eligibility = () => late.promise
  answerByPath(answers)
  await mountHome()
  await expect.element(card('E-Hailing')).toHaveAttribute('aria-busy', 'true')
  await expect.element(goOnlineButton).toBeDisabled()

  Object.assign(answers, answersFor(PARCEL))
  await pullDown()
  await expectChosen('Parcel')
  late.resolve({ limit_crossed: 'Y' })
  await frames(4)
  expect(cards()).toEqual(['Parcel'])
  await expect.element(goOnlineButton).toBeEnabled()
})

test('a driver cannot go online while the service that he has just chosen is being checked', async () => {
  const answers: Parameters<typeof answerByPath>[0] = answersFor(TAXI, PARCEL)
  answerByPath(answers)
  await mountHome()
  await expectChosen('E-Hailing')

  const late = Promise.withResolvers<object>()
  answers.check_eligibility = () => late.promise
  await card('Parcel').click()
  await expect.element(card('Parcel')).toHaveAttribute('aria-busy', 'true')
  await expect.element(goOnlineButton).toBeDisabled()
  late.resolve({ limit_crossed: 'N' })
  await expectChosen('Parcel')
  await expect.element(goOnlineButton).toBeEnabled()
})

test('a driver who drops a blocked service can go online with his other one', async () => {
  const answers: Parameters<typeof answerByPath>[0] = answersFor(TAXI, PARCEL)
  answerByPath(answers)
  await mountHome()
  await expectChosen('E-Hailing')
  answers.check_eligibility = { limit_crossed: 'Y' }
  await card('Parcel').click()
  await expect.element(button(/There are some issue/)).toBeVisible()
  await expect.element(goOnlineButton).toBeDisabled()
  await card('Parcel').click()
  await expectChosen('E-Hailing')
  await expect.element(goOnlineButton).toBeEnabled()
})

test.each([
  ['from another screen', ({ comeBack }: Awaited<ReturnType<typeof mountHome>>) => comeBack()],
  ['to his phone', () => void document.dispatchEvent(new Event('visibilitychange'))],
])('a blocked service is checked again when the driver comes back %s', async (_from, comeBackTo) => {
  const answers = { ...answersFor(TAXI), 'subscription/assign': { commission_id: 0, end_date: -1 } }
  answerByPath(answers)
  const home = await mountHome()
  await expect.element(button(/There are some issue/)).toBeVisible()
  answers['subscription/assign'].commission_id = 4
  comeBackTo(home)
  await expect.element(button(/There are some issue/)).not.toBeInTheDocument()
  await expectChosen('E-Hailing')
})

test('an edition may check all services and leave the driver no choice', async () => {
  const all = vi.spyOn(EditionConfig, 'checkAllServiceForOnline', 'get').mockReturnValue(true)
  const answers = {
    ...answersFor(TAXI, PARCEL),
    'subscription/assign': { commission_id: 4, end_date: 5 },
  }
  answerByPath(answers)
  const { push, comeBack } = await mountHome()
  await expect.element(card('E-Hailing')).toBeChecked()
  await expect.element(card('Parcel')).toBeChecked()
  await expect.element(card('Parcel')).toBeDisabled()
  await button(/issue/).last().click()
  await button('Subscribe Now').click()
  expect(push).toHaveBeenCalledWith('SubscribeNow', expect.objectContaining({ serviceType: PARCEL }))

  answers['subscription/assign'].end_date = -1
  comeBack()
  await expect.element(button(/issue/)).not.toBeInTheDocument()
  for (const name of ['E-Hailing', 'Parcel']) await expect.element(card(name)).toBeChecked()
  all.mockRestore()
})

test.each([
  ['out of its area', {}, 'Out of Service Area'],
  ['without an answer', { 'service_type_id=8': lost }, 'RETRY'],
  ['blocked', { 'service_type_id=8': {} }, 'No Subscription Assigned'],
])('if all services are checked, one good one is enough, with another %s', async (_, answers, text) => {
  const all = vi.spyOn(EditionConfig, 'checkAllServiceForOnline', 'get').mockReturnValue(true)
  onTestFinished(() => all.mockRestore())
  const service_type_ids = text.startsWith('Out') ? '1' : ''
  signIn({ opearation_region: { geofences: [{ ...region, service_type_ids }] } })
  standAt(1)
  const server = answerWhenLocated([TAXI, PARCEL], answers)
  await mountHome()
  await expectChosen('E-Hailing')
  const issue = button(/There are some issue/)
  if (text !== 'RETRY') await issue.click()
  await expect.element(page.getByText(text, { exact: true })).toBeVisible()
  await goOnlineButton.click()
  await expect.poll(() => server.sent('change_status')).toMatchObject([{ service_type_id: '1' }])
})

test('a new driver is shown the two tips only once', async () => {
  signIn({ walkthrough_homeSelection: false, walkthrough_online: false })
  answerByPath(answersFor(TAXI))
  const { close } = await mountHome()
  const tip = page.getByRole('dialog')
  for (const name of ['Select services to start receiving jobs.', 'Click go online to begin receiving jobs.'])
    await page.getByRole('dialog', { name }).getByRole('button', { name: 'OKAY' }).click()
  await expect.element(tip).not.toBeInTheDocument()
  expect(session()).toMatchObject({ walkthrough_homeSelection: true, walkthrough_online: true })

  await close()
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  await mountHome()
  await expectChosen('E-Hailing')
  vi.advanceTimersByTime(1000)
  vi.useRealTimers()
  await expect.element(tip).not.toBeInTheDocument()
})
