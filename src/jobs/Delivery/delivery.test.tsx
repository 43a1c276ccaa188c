import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { cleanup } from 'vitest-browser-react'
import { forgetDriver } from '#/actions/signOut'
import { EventBus } from '#/core/EventBus'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RouteParams } from '#/core/navigation/RouteParams'
import type { ParcelRecord } from '#/core/records/parcel'
import { RESTORE_SLICES } from '#/core/store/actions'
import { note } from '#/core/store/jobNotes'
import { keepProof, readProof } from '#/core/store/keptProof'
import { setSessionField, setTripField, store } from '#/core/store/store'
import { CargoDetail } from '#/features/cargo/CargoDetail'
import { CargoNewRequest } from '#/features/cargo/CargoNewRequest'
import { CargoOnTrip } from '#/features/cargo/CargoOnTrip'
import { ParcelDetail } from '#/features/parcel/ParcelDetail'
import { ParcelNewRequest } from '#/features/parcel/ParcelNewRequest/ParcelNewRequest'
import { ParcelOnTrip } from '#/features/parcel/ParcelOnTrip/ParcelOnTrip'
import { ParcelRatings } from '#/features/parcel/ParcelRatings'
import { ParcelScheduleReminder } from '#/features/parcel/ParcelScheduleReminder'
import { dropJob, holdJob, takeNextTrip, takeUp, workInHand } from '#/live/inHand/heldJobs'
import { listJob } from '#/live/inHand/listedJobs'
import { openWorkOrHome } from '#/live/inHand/workScreens'
import { arriveAtPickup } from '#/live/location/arriveAtPickup'
import { handleLocationFix } from '#/live/location/locationPipeline'
import { Slack } from '#/net/reports/Slack'
import { uploadImageOnS3 } from '#/net/uploadImageOnS3'
import { AwsUtils } from '#/platform/AwsUtils'
import { readSealed } from '#/platform/sealedStorage'
import { answerByPath, lost, refused } from '#/testing/answerByPath'
import { heldAnswers } from '#/testing/heldAnswers'
import { Elsewhere, mountStack } from '#/testing/mount'
import { openRoutes } from '#/testing/openRoutes'
import { configOf, signIn } from '#/testing/session'

vi.mock('#/live/channel/LiveChannelService', () => import('#/testing/liveChannel'))
vi.mock('#/live/location/LocationService', () => ({
  getAddressFromLatLng: async ({ longitude }: { longitude: number }) =>
    navigator.onLine ? `Quay ${longitude}` : '',
  getLatestLocation: vi.fn(),
}))
vi.mock('#/platform/locationStream', () => import('#/testing/stillStream'))
vi.mock('#/net/uploadImageOnS3', () => ({ uploadImageOnS3: vi.fn() }))

const screens = {
  ParcelNewRequest,
  ParcelOnTrip,
  ParcelRatings,
  ParcelScheduleReminder,
  ParcelDetail,
  CargoNewRequest,
  CargoOnTrip,
  CargoDetail,
  CargoRatings: Elsewhere,
  ParcelSelectImage: Elsewhere,
  ESignature: Elsewhere,
  FoodLiveTask: Elsewhere,
}

const { trip: freshTrip } = store.getState()
const slice = () => store.getState().trip
const button = (name: string) => page.getByRole('button', { name, exact: true })
const expectRoutes = (...names: string[]) => expect.poll(openRoutes).toEqual(names)
const file = (fileName: string) => ({ fileName, base64: 'AAAA' })

let id = 0
const pays = { full_name: 'Mia Okafor', collect_payment: 1 }

/** Each job has an id of its own, because the phone keeps the last job. */
const jobWith = (fields: ParcelRecord): ParcelRecord => ({
  id: ++id,
  driver_id: 7,
  user_id: 9,
  price_type: 1,
  payment_mode: 1,
  est_fare: 12,
  sender_info: { full_name: 'Mia Okafor' },
  recipient_info: { full_name: 'Noor Haddad' },
  ...fields,
})

/**
 * Opens the on-trip screen of a job that the server knows. The server answers each step with `step`, but its record only
 * changes if the test changes `job`. The screen goes back to an old status after five seconds.
 */
async function carry(
  fields: ParcelRecord,
  { step = {}, end = {}, tolls = {} as Parameters<typeof answerByPath>[0][string] } = {},
) {
  const job = jobWith(fields)
  const word = job.cargo_status ? 'cargo' : 'parcel'
  const isStep = () => vi.mocked(window.fetch).mock.lastCall?.[1]?.method?.toUpperCase() === 'PUT'
  const server = answerByPath({
    '/end': end,
    '/tolls': tolls,
    '/fare': {},
    [`${word}/${job.id}`]: () => (isStep() ? step : { [word]: { ...job } }),
  })
  NavigationService.reset(job.cargo_status ? 'CargoOnTrip' : 'ParcelOnTrip', { trip: { id: job.id } })
  await expect.poll(() => slice().currentTrip.id).toBe(job.id)
  return { job, ...server, steps: () => server.sent(`${word}/${job.id}`).filter(Boolean) }
}

async function openProof() {
  await expect.poll(() => openRoutes()?.at(-1)).toBe('ParcelSelectImage')
  return NavigationService.getRoute()?.params as RouteParams['ParcelSelectImage']
}

/** Waits for the proof screen and closes it, as the screen itself does before it hands over the proof. */
async function leaveProofScreen() {
  const params = await openProof()
  NavigationService.goBack()
  return params
}

beforeEach(async () => {
  const company_config = configOf()
  company_config.trip_config.decimal = 2
  signIn({
    isOnline: true,
    company: { company_id: 900, company_currency: 'usd' },
    company_config,
    // A known position, but at a place of which there is no map.
    current_location: { region: { latitude: 0, longitude: 0 } },
  })
  store.dispatch({ type: RESTORE_SLICES, payload: { trip: { ...freshTrip, newTripTimestamp: Date.now() } } })
  vi.mocked(uploadImageOnS3).mockImplementation(async ({ fileName }, kind) => `${kind}/${fileName}`)
  await mountStack(screens)
})
afterEach(async () => {
  vi.useRealTimers()
  await cleanup()
  vi.restoreAllMocks()
  vi.clearAllMocks()
})

test.each([
  ['PARCEL RECEIVED', { parcel_status: 9, sender_info: pays }, true],
  ['PARCEL RECEIVED', { parcel_status: 9, recipient_info: pays }, false],
  ['PARCEL RECEIVED', { parcel_status: 9, sender_info: pays, payment_mode: 2 }, false],
  ['COMPLETE RETURN', { parcel_status: 16, recipient_info: pays }, true],
  ['COMPLETE', { parcel_status: 5, sender_info: pays }, false],
  ['COMPLETE', { cargo_status: 5, recipient_info: pays }, false],
])('%s for %j reminds the driver of cash: %s', async (title, fields, isReminded) => {
  await carry(fields)
  await button(title).click()
  if (isReminded) {
    await expect.element(page.getByText('Did you collect cash USD 12.00 from customer?')).toBeVisible()
    expect(openRoutes()).toHaveLength(1)
    await button('PROCEED TO CONFIRM').click()
  }
  await leaveProofScreen()
})

test.each([
  ['COMPLETE', { parcel_status: 5, recipient_info: pays }, 'USD 24.00'],
  // A customer who has paid at the pickup still owes what was added on the way, and the driver is asked for that once.
  ['COMPLETE', { parcel_status: 5, sender_info: pays }, 'USD 12.00'],
  ['PARCEL REPLACED', { parcel_status: 17, sender_info: pays }, 'USD 12.00'],
])('%s for %j also asks for the tolls that the driver has entered: %s', async (title, fields, cash) => {
  await carry(fields)
  note({ type: 8, id }, { sentTolls: { '1.50': { booked: 2 }, '9.00': { booked: 0, isInDoubt: true } } })
  await button(title).click()
  await expect.element(page.getByText(`Did you collect cash ${cash} from customer?`)).toBeVisible()
})

test.each([
  [
    'the tolls that he has entered there',
    () => ({ tolls: [{ tolls_amount: 3 }, { tolls_amount: '3' }] }),
    'USD 18.00',
  ],
  ['the fare alone if the server does not say in time', () => new Promise<undefined>(() => {}), 'USD 12.00'],
])('a courier who goes on with another phone is reminded of %s', async (_case, tolls, cash) => {
  const { company_config } = store.getState().session
  if (company_config) company_config.trip_config.tolls_enabled = 'Y'
  await carry({ parcel_status: 5, recipient_info: pays }, { tolls })
  await button('COMPLETE').click()
  await expect.element(page.getByText(`Did you collect cash ${cash} from customer?`)).toBeVisible()
})

test('a parcel that is handed over without a network gets the address that is found after the proof', async () => {
  const { sent } = await carry({ parcel_status: 5 })
  const isOnline = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
  await button('COMPLETE').click()
  const proof = await leaveProofScreen()
  isOnline.mockReturnValue(true)
  proof.onSubmitClicked?.(file('a.jpg'))
  await expect.poll(() => sent('/end')).toMatchObject([{ dropoff_location: 'Quay 0' }])
})

test('a parcel with a meter fare ends where the button was pressed, with its full proof and no cash reminder', async () => {
  const { job, sent } = await carry({ parcel_status: 5, price_type: 3, recipient_info: pays })
  await button('COMPLETE').click()
  await page.getByRole('textbox').fill('25')
  await button('Add').click()
  await button('OKAY').click()
  const proof = await leaveProofScreen()
  store.dispatch(setSessionField('current_location', { region: { latitude: 0, longitude: 5 } }))
  proof.onAllSubmit?.(file('a.jpg'), file('b.png'), ' At the door ')
  await expect.poll(openRoutes).toEqual(['ParcelRatings'])
  expect(sent('/end')).toEqual([
    {
      parcel_id: job.id,
      driver_id: 7,
      distance: '0.00',
      dropoff_location: 'Quay 0',
      dropoff_latitude: 0,
      dropoff_longitude: 0,
      parcel_fare: '25',
      currency: 'usd',
      image_url: 'parcel/a.jpg,parcel/b.png',
      notes: ' At the door ',
    },
  ])
})

test.each([
  ['cargo on the way to its pickup stays in hand', { cargo_status: 4 }, 1],
  ['a booking waits for its start again', { cargo_status: 3, is_schedule: 'Y' }, 0],
])('the back button leads to the list of loads, where %s', async (_, fields, inHand) => {
  await carry(fields)
  await button('Back').click()
  await expectRoutes('Home')
  // The home shows the list of his loads, where he finds them again.
  expect(NavigationService.getRoute()?.params).toMatchObject({ params: { service_type: 9 } })
  expect([workInHand().length, slice().listedJobs?.length]).toEqual([inHand, 1])
})

test('a driver who has pressed ARRIVED for a booked load cannot leave it before the server has answered', async () => {
  const step = heldAnswers<object>()
  const booked = { cargo_status: 3, is_schedule: 'Y' }
  const { steps } = await carry(booked, { step: step.ask })
  await button('ARRIVED').click()
  await expect.poll(steps).toHaveLength(1)
  await expect.element(button('Back')).not.toBeInTheDocument()
  await userEvent.keyboard('{Escape}')
  await step.give(0, {})
  await expect.element(button('CARGO RECEIVED')).toBeVisible()
  expect(slice().currentTrip).toMatchObject({ type: 9, status: 9 })
})

test("after ARRIVED the driver is not told if the server refuses the phone's own report that he is near", async () => {
  const step = heldAnswers<object>()
  const { steps } = await carry({ cargo_status: 3 }, { step: step.ask })
  const comeNear = () =>
    arriveAtPickup({ latitude: 0, longitude: 0, speed: 0, accuracy: 5, isMock: false }, slice())
  comeNear()
  await expect.poll(steps).toMatchObject([{ cargo_status: 4 }])
  await button('ARRIVED').click()
  await expect.poll(steps).toHaveLength(2)
  await step.give(0, refused(1))
  comeNear()
  expect(page.getByRole('alert').query()).toBeNull()

  // Even if the answer took long, the phone first reads what has become of the step.
  const now = performance.now()
  const clock = vi.spyOn(performance, 'now').mockReturnValue(now + 20_000)
  await step.give(1, refused(1))
  await expect.element(page.getByRole('alert')).toBeVisible()
  comeNear()
  await expect.element(page.getByRole('alert')).toBeVisible()
  expect(steps()).toHaveLength(2)
  clock.mockReturnValue(now + 30_000)
  comeNear()
  await expect.poll(steps).toMatchObject([{ cargo_status: 4 }, { cargo_status: 9 }, { cargo_status: 4 }])
})

test('from the pickup on the driver cannot go back, except to another load', async () => {
  await carry({ cargo_status: 9 })
  await expect.element(button('CARGO RECEIVED')).toBeVisible()
  await expect.element(button('Back')).not.toBeInTheDocument()
  expect(button('My Jobs').query()).toBeNull()
  listJob({ id: ++id, type: 9, status: 5 })
  await expect.element(button('Back')).toBeVisible()
})

test.each([
  ['parcel_status', 'PARCEL RECEIVED', 'at once'],
  ['cargo_status', 'CARGO RECEIVED', 'at the second try'],
])(
  'the road of a load (%s) counts from the press of %s, even if the proof is uploaded %s',
  async (field, title, when) => {
    vi.useFakeTimers({ toFake: ['Date', 'performance'] })
    vi.spyOn(AwsUtils, 'getDirections').mockRejectedValue(new Error('None'))
    const uploads: PromiseWithResolvers<string>[] = []
    vi.mocked(uploadImageOnS3).mockImplementation(() => {
      const upload = Promise.withResolvers<string>()
      uploads.push(upload)
      return upload.promise
    })
    function driveTo(metres: number): void {
      vi.advanceTimersByTime(5000)
      handleLocationFix({ latitude: 30 + metres / 110_852.45, longitude: -40 })
    }
    async function prove(): Promise<void> {
      await button(title).click()
      const proof = await leaveProofScreen()
      driveTo(uploads.length * 100)
      proof.onSubmitClicked?.(file('a.jpg'))
      await expect.poll(() => uploads.length).toBeGreaterThan(0)
    }
    await carry({ [field]: 9 })
    for (const metres of [-90, 0]) driveTo(metres)
    await prove()
    driveTo(100)
    if (when !== 'at once') {
      uploads[0]?.reject('No room')
      await expect.element(button(title)).toBeEnabled()
      await prove()
      await expect.poll(() => uploads.length).toBe(2)
    }
    driveTo(200)
    uploads.at(-1)?.resolve('a')
    await expect.element(button('COMPLETE')).toBeVisible()
    driveTo(300)
    expect(slice().tripPath).toMatchObject([{ distance: expect.closeTo(0.3, 9) }])
  },
)

test('a proof is offered again after a failed upload, but not for another handover', async () => {
  const { job, steps } = await carry({ cargo_status: 9 })
  vi.mocked(uploadImageOnS3).mockRejectedValueOnce('No room')
  const draft = { photo: file('a.jpg') }
  await button('CARGO RECEIVED').click()
  const first = await leaveProofScreen()
  first.onChange?.(draft)
  first.onSubmitClicked?.(draft.photo)

  await button('CARGO RECEIVED').click()
  const second = await leaveProofScreen()
  expect([second.draft, steps()]).toEqual([draft, []])
  job.cargo_status = 5
  second.onSubmitClicked?.(draft.photo)
  await button('COMPLETE').click()
  expect((await leaveProofScreen()).draft).toBeUndefined()
  expect(steps()).toEqual([{ cargo_status: 5, driver_id: 7, user_id: 9, image_url: 'cargo/a.jpg' }])
})

test.each([
  ['cargo_status', 'CRonUserCancel', 'cargo_id'],
  ['parcel_status', 'DLonUserCancel', 'parcel_id'],
] as const)(
  'when a load (%s) is called off, its proof closes beneath a request, and the request stays',
  async (field, event, idField) => {
    const { job } = await carry({ [field]: 5 })
    await button('COMPLETE').click()
    await expect.poll(() => openRoutes()?.at(-1)).toBe('ParcelSelectImage')
    NavigationService.navigate('ESignature', { onSave: vi.fn() })
    NavigationService.reset('ParcelNewRequest', { body: { parcel: { parcel_id: 99 } } })
    EventBus.post(event, { [idField]: job.id })
    await expectRoutes('Home', 'ParcelNewRequest')
  },
)

test('a load counts as delivered where the driver first proved it, even if the upload needed a second try', async () => {
  const { sent } = await carry({ cargo_status: 5 })
  const standAt = (longitude: number) =>
    store.dispatch(setSessionField('current_location', { region: { latitude: 0, longitude } }))
  await button('COMPLETE').click()
  // The driver goes back, and looks for the recipient elsewhere.
  await leaveProofScreen()
  standAt(1)
  await button('COMPLETE').click()
  vi.mocked(uploadImageOnS3).mockRejectedValueOnce('No room')
  ;(await leaveProofScreen()).onSubmitClicked?.(file('a.jpg'))
  await expect.poll(() => vi.mocked(uploadImageOnS3).mock.calls).toHaveLength(1)
  standAt(2)
  await button('COMPLETE').click()
  ;(await leaveProofScreen()).onSubmitClicked?.(file('a.jpg'))
  await expect.poll(() => sent('/end')).toMatchObject([{ dropoff_longitude: 1 }])
})

/** Gives the load over, with a photo that is sent once the test calls the function that this resolves with. */
async function handOver(title: string): Promise<() => void> {
  let finish = (_address: string) => {}
  const sending = new Promise<string>(resolve => {
    finish = resolve
  })
  vi.mocked(uploadImageOnS3).mockReturnValueOnce(sending)
  await button(title).click()
  ;(await leaveProofScreen()).onSubmitClicked?.(file('a.jpg'))
  await expect.poll(() => vi.mocked(uploadImageOnS3).mock.calls).toHaveLength(1)
  return () => finish('cargo/a.jpg')
}

const ride = { id: 51, type: 1, status: 3 }

test('a ride that comes while the photo of a delivered load is sent waits until the driver has seen what to collect', async () => {
  const { job, sent } = await carry({ cargo_status: 5 })
  const sendPhoto = await handOver('COMPLETE')
  holdJob(ride)
  openWorkOrHome()
  await expectRoutes('CargoOnTrip')
  sendPhoto()
  await expectRoutes('CargoRatings')
  expect(sent('/end')).toMatchObject([{ image_url: 'cargo/a.jpg' }])
  expect(NavigationService.getRoute()?.params).toMatchObject({ trip: { id: job.id } })
  expect([slice().currentTrip, slice().nextTrip]).toEqual([ride, {}])
})

test.each([
  ['at the pickup, until he has confirmed it', 'CARGO RECEIVED', 9, 'OnTrip'],
  ['at the recipient, until he has seen what to collect', 'COMPLETE', 5, 'CargoRatings'],
])('a handover keeps the screen from its first press on: %s', async (_, press, cargo_status, after) => {
  await carry({ cargo_status })
  await button(press).click()
  const proof = await openProof()
  proof.onChange?.({ photo: file('a.jpg') })
  holdJob(ride)
  openWorkOrHome()
  // As after a reload: the job's screen is open, and the proof is kept.
  await expectRoutes('CargoOnTrip')
  const sendPhoto = await handOver(press)
  sendPhoto()
  await expectRoutes(after)
  expect(slice().currentTrip).toEqual(ride)
})

test('a ride waits as long as the proof of a load is open, though nobody has touched it for long', async () => {
  const { job } = await carry({ cargo_status: 5 })
  await button('COMPLETE').click()
  await openProof()
  note({ type: 9, id: job.id }, { provingAt: Date.now() - 600_000 })
  holdJob(ride)
  expect(slice().nextTrip).toEqual(ride)
  NavigationService.goBack()
  takeNextTrip()
  expect(slice().currentTrip).toEqual(ride)
})

test('a ride waits no longer for a handover that the driver had begun before a reload, and has given up', async () => {
  vi.useFakeTimers({ toFake: ['Date', 'performance', 'setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  const load = { id: id + 1, type: 9, status: 5 }
  store.dispatch(setTripField('trip', { id: load.id, cargo_status: 5 }))
  store.dispatch(setTripField('currentTrip', load))
  note(load, { provingAt: Date.now() })
  await carry({ cargo_status: 5 })
  holdJob(ride)
  expect(slice().nextTrip).toEqual(ride)
  vi.advanceTimersByTime(301_000)
  expect(slice().currentTrip).toEqual(ride)
})

test('a driver who goes back from the proof of a load drives the ride that has come meanwhile', async () => {
  await carry({ cargo_status: 5 })
  await button('COMPLETE').click()
  const proof = await openProof()
  holdJob(ride)
  NavigationService.goBack()
  proof.onGiveUp?.()
  await expectRoutes('OnTrip')
})

test('a ride waits no longer for a load if the server refuses the end of that', async () => {
  await carry({ cargo_status: 5 }, { end: refused(1, 'Not at the destination') })
  const sendPhoto = await handOver('COMPLETE')
  holdJob(ride)
  sendPhoto()
  await expectRoutes('OnTrip')
  expect([slice().currentTrip, slice().nextTrip]).toEqual([ride, {}])
})

test('a load counts as picked up, though a ride has taken its place while the photo was sent', async () => {
  const { job, steps } = await carry({ cargo_status: 9 })
  const sendPhoto = await handOver('CARGO RECEIVED')
  holdJob(ride)
  openWorkOrHome()
  await expectRoutes('OnTrip')
  sendPhoto()
  await expect.poll(steps).toMatchObject([{ cargo_status: 5 }])
  await expect.poll(() => slice().listedJobs).toMatchObject([{ id: job.id, status: 5 }])
  expect(slice().currentTrip).toEqual(ride)
})

test('a driver who has only looked at another job goes on with his load when he is back', async () => {
  const { steps } = await carry({ cargo_status: 9 })
  await button('CARGO RECEIVED').click()
  await expect.poll(() => openRoutes()?.at(-1)).toBe('ParcelSelectImage')
  const other = { id: 5, type: 7, status: 4 }
  listJob(other)
  NavigationService.navigate('FoodLiveTask', { trip: { id: 5 }, fromHome: true })
  takeUp(other)
  await expect.poll(() => openRoutes()?.at(-1)).toBe('FoodLiveTask')
  NavigationService.goBack()
  ;(await leaveProofScreen()).onSubmitClicked?.(file('a.jpg'))
  await expect.poll(steps).toMatchObject([{ cargo_status: 5 }])
  await expect.element(button('COMPLETE')).toBeEnabled()
})

test('cargo that ends after the driver has accepted more shows its fare first, and its road is sent', async () => {
  const end = heldAnswers<object>()
  const { job, sent } = await carry({ cargo_status: 5 }, { end: end.ask })
  const driven = { trip_id: job.id ?? '', type: 9, path: [], distance: 1, pickUpDistance: 0, duration: 0 }
  store.dispatch(setTripField('tripPath', [driven]))
  await button('COMPLETE').click()
  ;(await leaveProofScreen()).onSubmitClicked?.(file('a.jpg'))
  await expect.poll(() => sent('/end')).toHaveLength(1)
  const next = { id: ++id, status: 3, type: 9 }
  holdJob(next)
  // The server no longer lists the ended cargo.
  store.dispatch(setTripField('listedJobs', [next]))
  openWorkOrHome()
  await end.give(0, {})
  await expectRoutes('CargoRatings')
  expect(NavigationService.getRoute()?.params).toMatchObject({ trip: { id: job.id } })
  expect(sent('trip_image')).toMatchObject([{ cargo_id: job.id }])
  // The other cargo waits in its list, and has never been on the driver's screen.
  expect([slice().currentTrip, slice().listedJobs, slice().tripPath]).toEqual([{}, [next], []])
})

test('a proof is kept for its own step, even if other cargo moves on meanwhile', async () => {
  const draft = { photo: file('a.jpg') }
  const { job } = await carry({ cargo_status: 5 })
  await button('COMPLETE').click()
  ;(await leaveProofScreen()).onChange?.(draft)

  const { job: other } = await carry({ cargo_status: 3 })
  await button('ARRIVED').click()
  other.cargo_status = 9
  await button('CARGO RECEIVED').click()
  ;(await leaveProofScreen()).onChange?.({ photo: file('b.jpg') })

  answerByPath({ [`cargo/${job.id}`]: { cargo: job } })
  NavigationService.reset('CargoOnTrip', { trip: { id: job.id ?? '' } })
  await button('COMPLETE').click()
  expect((await leaveProofScreen()).draft).toEqual(draft)
})

test('a proof that was never sent is deleted from the phone with all else of its driver', async () => {
  keepProof({ type: 9, id: 1 }, 'cargo,1,9,5', { photo: file('a.jpg') })
  expect(await readProof('cargo,1,9,5')).toBeTruthy()
  forgetDriver()
  expect(await readProof('cargo,1,9,5')).toBeUndefined()
  await expect.poll(() => readSealed('proof')).toEqual([])
})

test.each([
  [4001, 5, ['Home']],
  [2002, 7, ['Home']],
  [2003, 18, ['ParcelRatings']],
])(
  'if the server refuses the end with %d and then shows the parcel in status %d, the driver sees %j',
  async (code, status, routes) => {
    const { job } = await carry({ parcel_status: 5 }, { end: refused(code) })
    job.parcel_status = status
    await button('COMPLETE').click()
    ;(await leaveProofScreen()).onSubmitClicked?.(file('a.jpg'))
    await expect.poll(openRoutes).toEqual(routes)
    expect(slice().currentTrip).toEqual({})
  },
)

test('the driver of a parcel can only press ARRIVED near the pickup, that of cargo anywhere', async () => {
  const { job } = await carry({ parcel_status: 3 })
  await expect.element(button('ARRIVED')).toBeDisabled()
  dropJob({ id: job.id, type: 8 })
  await carry({ cargo_status: 3 }, { step: refused(2002) })
  await button('ARRIVED').click()
  await expectRoutes('Home')
})

test('the driver can read all of a long note from the sender', async () => {
  await carry({ parcel_status: 3, notes: 'Through the yard, up the second staircase. '.repeat(9) })
  await page.getByRole('button', { name: /^Way to/ }).click()
  await button('Read more').click()
  await expect.element(button('Hide')).toBeVisible()
})

test('a job that the phone has kept shows at once, and closes when the server shows it as cancelled', async () => {
  const job = jobWith({ cargo_status: 5 })
  let answer = (_reply: object) => {}
  const reply = new Promise<object>(resolve => {
    answer = resolve
  })
  answerByPath({ 'cargo/': () => reply })
  store.dispatch(setTripField('trip', job))
  NavigationService.reset('CargoOnTrip')
  await expect.element(page.getByText('Noor Haddad')).toBeVisible()
  answer({ cargo: { ...job, cargo_status: 7 } })
  await expectRoutes('Home')
})

test.each(['parcel_status', 'cargo_status'] as const)(
  'a job (%s) that was cancelled without a message leads home',
  async status => {
    const { job } = await carry({ [status]: 5 })
    await expect.element(button('COMPLETE')).toBeVisible()
    job[status] = 7
    EventBus.post('catch_up', {})
    await expectRoutes('Home')
  },
)

test.each(['parcel', 'cargo'])(
  "news that the %s has another driver counts only once the server's own record says so",
  async word => {
    const { job } = await carry({ [`${word}_status`]: 5 })
    await expect.element(button('COMPLETE')).toBeVisible()
    EventBus.post('driver_change', { [`${word}_id`]: job.id })
    expect(slice().currentTrip).toMatchObject({ id: job.id, status: 5 })
    job.driver_id = 8
    EventBus.post('catch_up', {})
    await expect.element(page.getByText('Admin has changed the driver for your trip.')).toBeVisible()
    await expectRoutes('Home')
  },
)

test('when a parcel is cancelled, the load aboard that it had replaced shows without that news', async () => {
  const { job } = await carry({ parcel_status: 3 })
  await expect.element(button('ARRIVED')).toBeVisible()
  listJob({ id: ++id, type: 9, status: 5 })
  EventBus.post('DLonUserCancel', { parcel_id: job.id })
  await expectRoutes('CargoOnTrip')
  expect(page.getByText('User has cancelled the delivery.').query()).toBeNull()
})

test('a parcel that the server reports as completed leads home', async () => {
  answerByPath({ 'parcel/': refused(2003) })
  NavigationService.reset('ParcelOnTrip', { trip: { id: ++id } })
  await expectRoutes('Home')
})

const request = { driver_id: 7, user_id: 9 }

const HOUR = 3_600_000

test.each([
  ['parcel', 'Y', 1, HOUR, 'ACCEPT', 'Home'],
  ['parcel', '1', 1, HOUR, 'ACCEPT', 'ParcelOnTrip'],
  ['cargo', 'Y', 1, HOUR, 'ACCEPT', 'Home'],
  ['cargo', 'Y', 3, HOUR, 'OKAY', 'Home'],
  ['cargo', 'Y', 3, 0, 'OKAY', 'CargoOnTrip'],
])(
  'a %s request for later (%s) in status %d, %d ms ahead of its time, leads by %s to %s',
  async (word, is_schedule, status, ahead, title, route) => {
    const jobId = ++id
    const offered = { [`${word}_id`]: jobId, is_schedule, status }
    const request_time = new Date(Date.now() + ahead).toISOString()
    const { sent } = answerByPath({
      'cargo/scheduled': { cargos: [{ id: jobId, cargo_status: 3, request_time }] },
      [`${word}/${jobId}`]: { [word]: jobWith({ id: jobId, [`${word}_status`]: 3 }) },
    })
    const body = { ...request, [word]: offered }
    NavigationService.reset(word === 'cargo' ? 'CargoNewRequest' : 'ParcelNewRequest', { body })
    await expect.element(page.getByRole('heading', { name: 'Schedule Request' })).toBeVisible()
    if (status === 3) await expect.poll(() => slice().listedJobs).toMatchObject([{ id: jobId }])
    await button(title).click()
    await expectRoutes(route)
    expect(sent(`${word}/${jobId}`).filter(Boolean)).toEqual(
      status === 3 ? [] : [{ ...request, [`${word}_status`]: 3 }],
    )
  },
)

test.each([
  ['ParcelNewRequest', 'parcel', [{ ...request, parcel_status: 11 }]],
  ['CargoNewRequest', 'cargo', [{ ...request, cargo_status: 11 }]],
  ['ParcelScheduleReminder', 'parcel', []],
] as const)(
  'the back button on %s for a job that is his asks the driver first, and a "yes" gives the job back',
  async (route, word, steps) => {
    const { sent } = answerByPath({ [`${word}/`]: {} })
    const body = { ...request, [word]: { [`${word}_id`]: ++id, status: 3 } }
    NavigationService.reset(route, { body })
    await expect.poll(() => sent('driver_acknowledge')).toHaveLength(1)
    await userEvent.keyboard('{Escape}')
    await button('YES').click()
    await expectRoutes('Home')
    expect([sent(`/${id}`).filter(Boolean), slice().currentTrip]).toEqual([steps, {}])
  },
)

test.each([
  ['ParcelNewRequest', 'parcel', { ...request, parcel_status: 11, auto_reject: 'Y' }],
  ['CargoNewRequest', 'cargo', { ...request, cargo_status: 11, auto_reject: 'Y' }],
] as const)('%s that opens after its time refuses the job', async (route, word, answer) => {
  vi.spyOn(Slack, 'postRequestTimerZero').mockReturnValue()
  const { sent } = answerByPath({ [`${word}/`]: { [word]: { [`${word}_status`]: 1 } } })
  store.dispatch(setTripField('newTripTimestamp', Date.now() - 3_600_000))
  const body = { ...request, [word]: { [`${word}_id`]: ++id, status: 1 } }
  NavigationService.reset(route, { body })
  await expectRoutes('Home')
  await expect.poll(() => sent(`/${id}`).filter(Boolean)).toEqual([answer])
})

test('a cancelled cargo request is reported as closed, and the driver is told once why it has gone', async () => {
  const reply = heldAnswers<object>()
  const { sent } = answerByPath({ 'cargo/77': reply.ask })
  NavigationService.reset('CargoNewRequest', { body: { ...request, cargo: { cargo_id: 77 } } })
  await expect.element(button('ACCEPT')).toBeVisible()
  EventBus.post('CRonUserCancel', { cargo_id: '77' })
  await expectRoutes('Home')
  const notice = page.getByText('User has cancelled the trip.')
  await notice.click()
  await expect.element(notice).not.toBeInTheDocument()
  expect(sent('cargo/77')).toEqual([{ ...request, cargo_status: 11, auto_reject: 'K' }])
  await reply.give(0, refused(2002))
  expect(page.getByRole('alert').elements()).toEqual([])
})

const other_charges = [
  { title: 'Ahead', value: 10, schedule_charges: 'Y' },
  { title: 'Further ahead', value: '4', schedule_charges: 'Y' },
  { title: 'Card', value: 1, schedule_charges: 'Y', transaction_charge: 'Y' },
  { title: 'Stairs', value: 2 },
]

test.each([
  [2, 56, 2],
  [1, 60, 16],
])(
  'a parcel of 60 paid by mode %d ends with %d, of which %d are further charges',
  async (mode, total, further) => {
    const fare = { parcel_final_amount: '60', parcel_tax_amount: '5', promocode_discount: 1, other_charges }
    let answer: object = refused(1)
    answerByPath({ '/fare': () => answer })
    NavigationService.reset('ParcelRatings', { trip: jobWith({ payment_mode: mode }) })
    await expect.element(button('RETRY')).toBeVisible()
    answer = { fare }
    await button('RETRY').click()
    await expect.element(page.getByText(`USD ${total}.00`)).toBeVisible()
    await button('Fare breakdown').click()
    expect(NavigationService.getRoute()?.params).toMatchObject({
      totalAmount: total,
      trip_fare: total - 4,
      otherExtraChargesAmount: further,
    })
  },
)

test('a returned parcel shows its proofs, and a receipt without the charge for booking ahead', async () => {
  answerByPath({ trip_image: {} })
  const tripHistoryModel = {
    parcel_request_id: 4,
    parcel_status: 18,
    payment_mode: 2,
    parcel_basic_info: { dropoff_notes: 'Nobody home' },
    package_info: { is_box_measurement: 1, weight: 3, weight_unit: 2, length: 1, width: 1 },
    fare_info: { final_parcel_fare: 50, tax: 6, other_charges },
  }
  NavigationService.push('ParcelDetail', { model: { tripHistoryModel } })
  for (const text of ['Return Confirmation', 'Parcel return notes :Nobody home', '3 Pound', 'HeightN/A'])
    await expect.element(page.getByText(text)).toBeVisible()
  for (const text of ['StairsUSD 2.00', 'Trip FareUSD 40.00', 'Your paymentUSD 46.00'])
    await expect.element(page.getByText(text)).toBeVisible()
  expect(page.getByText(/ahead|pickup notes|Tolls/i).query()).toBeNull()
})

test.each([
  [8, 1],
  [7, 0],
])('past cargo in status %d tells of its payment and its photos %d times', async (cargo_status, times) => {
  answerByPath({ trip_image: {} })
  const fare_info = { final_cargo_fare: 100, tax: 10, tolls_fare: 5, discount: 20 }
  const request_time = new Date(2026, 0, 2, 15, 4).getTime()
  NavigationService.push('CargoDetail', {
    model: { tripHistoryModel: { cargo_status, fare_info, request_time } },
  })
  await expect.element(page.getByText('Trip FareUSD 105.00')).toBeVisible()
  await expect.element(page.getByText(/ at 3:04pm$/)).toBeVisible()
  // The server has sent neither the time nor the distance.
  await expect.element(page.getByText('0min', { exact: true })).toBeVisible()
  expect(page.getByText(/ (km|miles)$/).query()).toBeNull()
  for (const text of ['Payment made successfully by Cash', 'Cargo Sent'])
    expect(page.getByText(text).elements()).toHaveLength(times)
})

test('a driver sees first what to collect for a load that the server had ended without a reply, though a ride waits', async () => {
  const { job } = await carry({ cargo_status: 5 })
  let isBack = false
  answerByPath({
    '/end': () => (isBack ? refused(2003) : lost),
    '/fare': {},
    [`cargo/${job.id}`]: () => (isBack ? { cargo: { ...job, cargo_status: 8 } } : lost),
  })
  ;(await handOver('COMPLETE'))()
  await expect.element(button('COMPLETE')).toBeEnabled()
  holdJob(ride)
  expect(slice().nextTrip).toEqual(ride)
  await button('COMPLETE').click()
  isBack = true
  ;(await leaveProofScreen()).onSubmitClicked?.(file('a.jpg'))
  await expect.poll(openRoutes).not.toEqual(['CargoOnTrip'])
  expect(openRoutes()).toEqual(['CargoRatings'])
})
