import { AppState } from 'react-native'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { routesOfJob } from '#/core/navigation/jobRoutes'
import { NavigationService, navigationRef } from '#/core/navigation/NavigationService'
import { RESTORE_SLICES } from '#/core/store/actions'
import { note } from '#/core/store/jobNotes'
import { setSessionField, setTripField, store } from '#/core/store/store'
import type { CurrentTrip } from '#/core/store/TripSlice'
import { takeOpenJob } from '#/jobs/JobLists/takeOpenJob'
import { restoreNotice, tell } from '#/live/notifications/notices'
import { sendNotification } from '#/live/notifications/PushNotificationHandler'
import { tripApi } from '#/net/clients/tripApi'
import { answerByPath, lost, refused } from '#/testing/answerByPath'
import { keepSilent } from '#/testing/stubServer'
import { Snackbar } from '#/ui/dialogs/Snackbar'
import { acceptJob, checkAccepts, type SendAccept } from './acceptJob'
import { isCalledToWork, putRight } from './compareNotes'
import {
  areHandsFull,
  dropJob,
  holdJob,
  isBehindAnother,
  isHis,
  jobInFront,
  putDown,
  takeUp,
  workInHand,
} from './heldJobs'
import { askFor, forgetWords, hearAnswer } from './lastWord'
import { listJob } from './listedJobs'
import { answerQuietly, loseJob } from './parting'
import { readLists } from './readLists'
import { standingOf } from './standing'

vi.mock('#/live/notifications/PushNotificationHandler', { spy: true })

const fresh = store.getState()
const NOW = 1_700_000_000_000
const at = (minutes: number) => new Date(NOW + minutes * 60_000).toISOString()

beforeEach(() => {
  vi.spyOn(Date, 'now').mockReturnValue(NOW)
  store.dispatch({ type: RESTORE_SLICES, payload: fresh })
  store.dispatch(setSessionField('token', 'Token 1'))
  store.dispatch(setSessionField('isOnline', true))
  store.dispatch(setSessionField('user', { id: 7 }))
  const activeServices = [1, 2, 7, 8, 9].map(service_type_id => ({ service_type_id }))
  store.dispatch(setSessionField('activeServices', activeServices))
})
afterEach(() => {
  vi.restoreAllMocks()
  forgetWords()
})

const jobs = () => workInHand().map(({ type, id }) => `${type} ${id}`)

test("a job from the server's lists is in hand once the driver has begun it or its time has come", async () => {
  answerByPath({
    'trip/scheduled': {
      trips: [
        { id: 1, trip_status: '3', trip_request_time: at(1) },
        { id: 2, trip_status: 3, trip_request_time: at(-1) },
        // Some servers send no status.
        { id: 3, trip_request_time: at(60) },
        { id: 4, trip_status: null, trip_request_time: at(-60) },
      ],
    },
    'rental/scheduled': { upcoming: [{ id: 1, status: 3, trip_request_time: NOW / 1000 - 60 }] },
    'parcel/scheduled': { parcels: [{ id: 1, parcel_status: 3 }] },
    'cargo/scheduled': { cargos: [{ id: 1, cargo_status: 5, request_time: at(-60) }] },
    'order/list': {
      current_orders: [{ id: 1, delivery_status: 7 }, { id: 2, delivery_status: 4 }, { delivery_status: 4 }],
    },
  })
  store.dispatch(setTripField('currentTrip', { id: 1, type: 9, status: 5 }))
  await readLists()
  expect(jobs().toSorted()).toEqual(['1 2', '1 4', '2 1', '7 1', '7 2', '9 1'])
  vi.mocked(Date.now).mockReturnValue(NOW + 60_000)
  expect(jobs()).toContain('1 1')
})

test('a meal aboard is more urgent than the ride that waits for it', () => {
  listJob({ id: 5, type: 7, status: 7 })
  holdJob({ id: 1, type: 1, status: 3 })
  expect(jobs()).toEqual(['7 5', '1 1'])
})

test('a booking without a known time is in hand once the driver has begun it', async () => {
  answerByPath({ 'cargo/scheduled': { cargos: [{ id: 1, cargo_status: 3, is_schedule: 'Y' }] } })
  const booked = { id: 1, type: 9, status: 3 }
  await readLists()
  expect([jobs(), isHis(booked)]).toEqual([[], true])
  holdJob(booked)
  putDown()
  await readLists()
  expect(jobs()).toEqual(['9 1'])
})

const aboard = { id: 1, cargo_status: 5, driver_id: 7 }

test.each([
  ['its record says that it is running', { cargo: aboard }, ['9 1']],
  ['its record cannot be read', lost, ['9 1']],
  ['it was cancelled', { cargo: { ...aboard, cargo_status: 7 } }, []],
  ['another driver has it', { cargo: { ...aboard, driver_id: 8 } }, []],
  ['the server refuses to send its record', refused(2002), []],
])('a load that is aboard but missing in the list of bookings, when %s', async (_, record, left) => {
  answerByPath({ 'cargo/scheduled': { cargos: [] }, 'cargo/1': record })
  listJob({ id: 1, type: 9, status: 5 })
  await readLists()
  expect(jobs()).toEqual(left)
  // On a new phone, the load is only known from the server's active job.
  store.dispatch({ type: RESTORE_SLICES, payload: { trip: fresh.trip } })
  await readLists({ active: { id: 1, type: 9 } })
  expect(jobs()).toEqual(left)
})

test('a load whose end got no reply shows what to collect, once the driver is done with his next load', async () => {
  answerByPath({ 'cargo/scheduled': { cargos: [] }, 'cargo/1': { cargo: { ...aboard, cargo_status: 8 } } })
  holdJob({ id: 1, type: 9, status: 5 })
  const other = { id: 2, type: 9, status: 5 }
  listJob(other)
  takeUp(other)
  note({ id: 1, type: 9 }, { isEndAskedFor: true })
  const end = () => store.getState().trip.jobEnd
  await readLists()
  expect([jobs().toSorted(), end()]).toEqual([['9 1', '9 2'], undefined])
  dropJob({ id: 2, type: 9 })
  await readLists()
  expect(jobs()).toEqual(['9 1'])
  expect(end()).toMatchObject({ type: 9, trip: { id: 1, cargo_status: 8 } })
})

test("a further service's load is in hand again after a ride, and then shows what to collect", async () => {
  // Parcels stand for the loads of a service that does not exist yet.
  const parcels = routesOfJob(8) ?? {}
  Object.assign(parcels, { isFromList: true })
  onTestFinished(() => void Object.assign(parcels, { isFromList: undefined }))
  const load = { id: 1, type: 8, status: 5 }
  const ride = { id: 41, type: 1, status: 3 }
  answerByPath({
    'parcel/scheduled': { parcels: [] },
    'parcel/1': { parcel: { parcel_status: 8, driver_id: 7 } },
  })
  holdJob(load)
  holdJob(ride)
  dropJob(ride)
  expect(jobInFront()).toEqual(load)
  note(load, { isEndAskedFor: true })
  await readLists()
  expect(store.getState().trip.jobEnd).toMatchObject({ type: 8, trip: { id: 1 } })
})

test('jobs that were added, removed or moved on while the list was being read stay so', async () => {
  const orders = [
    { id: 1, delivery_status: 4 },
    { id: 2, delivery_status: 4 },
    { id: 6, delivery_status: 4 },
  ]
  let answer = () => {}
  const wait = new Promise<object>(resolve => {
    answer = () => resolve({ current_orders: orders })
  })
  answerByPath({
    'order/list': () => wait,
    'cargo/scheduled': lost,
    'delivery/4': { order: { delivery_status: 8, partner_id: 7 } },
  })
  listJob({ id: 1, type: 7, status: 4 })
  listJob({ id: 4, type: 7, status: 4 })
  listJob({ id: 5, type: 9, status: 3 })
  listJob({ id: 6, type: 7, status: 4 })
  const reading = readLists()
  dropJob({ type: 7, id: 1 })
  listJob({ id: 3, type: 7, status: 4 })
  listJob({ id: 6, type: 7, status: 7 })
  answer()
  await reading
  // The order that he has picked up comes first.
  expect(jobs()[0]).toBe('7 6')
  expect(jobs().toSorted()).toEqual(['7 2', '7 3', '7 6', '9 5'])
})

test('an order aboard keeps the screen, though the server lists it without a status', async () => {
  answerByPath({ 'order/list': { current_orders: [{ id: 1 }] } })
  listJob({ id: 1, type: 7, status: 7 })
  await readLists()
  expect(isBehindAnother({ id: 2, type: 1 })).toBe(true)
})

test('a courier whose application has started without the screen of his order hears that it was called off', async () => {
  const notify = vi.mocked(sendNotification).mockClear()
  answerByPath({ 'order/list': { current_orders: [] }, 'delivery/': { order: { delivery_status: 10 } } })
  holdJob({ id: 1, type: 7, status: 4 })
  await readLists()
  expect([jobs(), notify.mock.calls.map(([{ id }]) => id)]).toEqual([[], ['lost/7/1']])
})

test('orders that were just accepted are kept for a while, though the server still shows them as offered', async () => {
  const clock = vi.spyOn(performance, 'now').mockReturnValue(0)
  answerByPath({ 'order/list': { current_orders: [] }, 'delivery/': { order: { delivery_status: 1 } } })
  const taken = [11, 12].map(id => ({ id, type: 7, status: 4 }))
  for (const order of taken) askFor(order)
  clock.mockReturnValue(12_000)
  for (const order of taken) {
    hearAnswer(order, true)
    listJob(order)
  }
  await readLists()
  expect(jobs()).toEqual(['7 11', '7 12'])
  clock.mockReturnValue(24_000)
  await readLists()
  expect(jobs()).toEqual([])
})

/** Accepts a job. The test gives the server's reply later. */
function acceptLater(job: CurrentTrip) {
  const send = vi.fn()
  const outcome = acceptJob(job, send)
  return {
    outcome,
    succeed: () => send.mock.lastCall?.[0](),
    fail: (...why: unknown[]) => send.mock.lastCall?.[1](...why),
  }
}

test('the driver is told of no order that he has accepted himself, even if the list names it before the reply comes', async () => {
  const notify = vi.mocked(sendNotification).mockClear()
  answerByPath(orders())
  await readLists()
  for (const id of [11, 12]) acceptLater({ id, type: 7, status: 4 })
  answerByPath(orders(11, 12))
  await readLists()
  expect([jobs().toSorted(), notify.mock.calls]).toEqual([['7 11', '7 12'], []])
})

test('a driver whose accept of an order has no answer yet is told that the order is ready', async () => {
  const notify = vi.mocked(sendNotification).mockClear()
  answerByPath({ 'order/list': { current_orders: [] } })
  await readLists()
  acceptLater({ id: 1, type: 7, status: 4 })
  answerByPath(ready)
  await readLists()
  await readLists()
  expect(notify.mock.calls.map(([{ id }]) => id)).toEqual(['ready/7/1'])
})

test('an accept waits for no reply once its job is called off, and a late yes does not bring the job back', async () => {
  const { outcome, succeed } = acceptLater({ id: 41, type: 1, status: 3 })
  expect(jobs()).toEqual(['1 41'])
  loseJob({ id: 41, type: 1 })
  expect(await outcome).toBe(undefined)
  succeed()
  await new Promise(resolve => setTimeout(resolve))
  expect(jobs()).toEqual([])
})

test.each([
  ['another driver has it', { trip: { trip_status: 4, driver_id: 8 } }, false, ['lost/1/42']],
  ['the server refuses to show it, as another driver has it', refused(2004), false, ['lost/1/42']],
  ['no driver was found', { trip: { trip_status: 2, driver_id: null } }, false, ['lost/1/42']],
  ['the server refuses to show it, as it is cancelled', refused(2002), false, ['lost/1/42']],
  ['the server refuses to show it, as it is completed', refused(2003), false, ['lost/1/42']],
  ['it is still offered', { trip: { trip_status: 1 } }, true, []],
  ['the driver has refused it before', { trip: { trip_status: 11, driver_id: 7 } }, true, []],
  ['the server does not find it', refused(4001), true, []],
  ['the server refuses to show it and does not say why', refused(5), true, []],
])(
  'an accepted trip without a reply counts as a second job, until the server names its driver or its end: %s',
  async (_, reply, isFull, told) => {
    const notify = vi.mocked(sendNotification).mockClear()
    answerByPath({ 'trip/42': reply })
    holdJob({ id: 41, type: 1, status: 5 })
    const list = { changeRows: vi.fn(), reload: vi.fn() } as never
    const accept = vi.fn()
    takeOpenJob({ id: 42, type: 1, isScheduled: false, list, accept, onScheduled: vi.fn() })
    onTestFinished(() => accept.mock.lastCall?.[1]('Not now', 5))
    expect(areHandsFull()).toBe(true)
    await checkAccepts()
    await expect.poll(() => notify.mock.calls.map(([{ id }]) => id)).toEqual(told)
    expect(areHandsFull()).toBe(isFull)
  },
)

test('if nothing is answered after an accept, the driver can go on after 30 seconds, and the phone goes on asking', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'performance'] })
  onTestFinished(() => void vi.useRealTimers())
  const onSilence = vi.fn()
  const step = { _path: 43, driver_id: 7, trip_status: 3 }
  keepSilent()
  const outcome = acceptJob(
    { id: 43, type: 1, status: 3 },
    (...ends) => tripApi.updateTripStatus(step, ...ends),
    { onSilence },
  )
  await vi.advanceTimersByTimeAsync(29_000)
  expect(onSilence).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1000)
  expect(onSilence).toHaveBeenCalledOnce()
  // The earlier questions still hang.
  answerByPath({ 'trip/43': { trip: { trip_status: 3, driver_id: 7 } } })
  await vi.advanceTimersByTimeAsync(30_000)
  expect(await outcome).toMatchObject({ standing: 'his' })
})

test('a trip accepted from a list and cancelled before the reply is told by its number, though another trip runs', () => {
  const notify = vi.mocked(sendNotification).mockClear()
  holdJob({ id: 41, type: 1, status: 5 })
  acceptJob({ id: 42, type: 1, status: 3 }, vi.fn(), { number: 5042 })
  loseJob({ id: 42, type: 1 }, { reason: 'Rider has cancelled the trip.' })
  expect(notify.mock.calls).toEqual([
    [expect.objectContaining({ title: '#5042', message: 'Rider has cancelled the trip.' })],
  ])
})

/** The driver goes on to another screen right after the next step. */
function leaveScreen(): void {
  let key = 'list'
  vi.spyOn(navigationRef, 'isReady').mockReturnValue(true)
  vi.spyOn(navigationRef, 'getRootState').mockImplementation(() => ({ routes: [{ key }] }) as never)
  queueMicrotask(() => {
    key = 'trip'
  })
}

test.each([
  [
    'at a request over a running trip, by a notice with its number',
    5,
    answerQuietly,
    ['#5042', 'Low balance'],
  ],
  ["at any other request, by the server's message", undefined, answerQuietly, ['Low balance']],
  ["in a list, by the server's message, though another trip runs", 5, undefined, ['Low balance']],
  ['in a list that he has left for it, by a notice', 5, leaveScreen, ['#5042', 'Low balance']],
])('the driver learns that his accept was refused: %s', async (_how, status, prepare, told) => {
  answerByPath({ 'trip/42': refused(3001, 'Low balance') })
  const notify = vi.mocked(sendNotification).mockClear()
  const show = vi.spyOn(Snackbar, 'show')
  if (status) holdJob({ id: 41, type: 1, status })
  const job = { id: 42, type: 1, status: 3 }
  const accept: SendAccept = (...answers) =>
    tripApi.updateTripStatus({ _path: 42, trip_status: 3 }, ...answers)
  prepare?.(job)
  await acceptJob(job, accept, { number: 5042 })
  const notices = notify.mock.calls.flatMap(([{ title, message }]) => [title, message])
  expect([...notices, ...show.mock.calls.map(([{ text }]) => text)]).toEqual(told)
})

test('an accepted job is not lost because its record names no driver yet, even beside another accept', () => {
  for (const id of [21, 22]) {
    const job = { id, type: 1, status: 3 } as const
    store.dispatch(setTripField('newTripRequest', { ...job, body: {} }))
    askFor(job)
  }
  const standings = [21, 22, 23].map(id => standingOf({ id, type: 1 }, { trip_status: 3 })?.standing)
  expect(standings).toEqual(['his', 'his', 'lost'])
})

const bookings = (...minutes: number[]) => ({
  'trip/scheduled': {
    trips: minutes.map(ahead => ({ id: 1, trip_status: 3, trip_request_time: at(ahead) })),
  },
})
const orders = (...ids: number[]) => ({
  'order/list': { current_orders: ids.map(id => ({ id, delivery_status: 4 })) },
})
const ready = { 'order/list': { current_orders: [{ id: 1, delivery_status: 4, vendor_status: '3' }] } }
const parcels = (...ids: number[]) => ({
  'parcel/scheduled': { parcels: ids.map(id => ({ id, parcel_status: 3 })) },
})

test.each([
  ['the driver was given an order', orders(1), orders(1, 2), /assigned by administrator/],
  ['an order is ready', orders(1), ready, /ready to be/],
  ['the driver was given his first parcel', parcels(), parcels(1), /New Parcel/],
  ['a list could not be read before and names an order now', { 'order/list': lost }, orders(1), undefined],
  ['the time of a booking has come', bookings(10), bookings(10), /reminder for your scheduled ride/],
  [
    'the driver has lost a booking',
    bookings(30),
    { ...bookings(), 'trip/1': { trip: { trip_status: 7 } } },
    /Rider has cancelled/,
  ],
  [
    "a booking is missing in the list, but still the driver's",
    bookings(30),
    { ...bookings(), 'trip/1': { trip: {} } },
    undefined,
  ],
  [
    'the driver has picked up an order of which he was never told that it was ready',
    orders(1),
    { 'order/list': { current_orders: [{ id: 1, delivery_status: 7, vendor_status: 3 }] } },
    undefined,
  ],
  [
    'the time of a booking has not come yet, and an order is over',
    { ...bookings(30), ...orders(1) },
    bookings(30),
    undefined,
  ],
])('the driver is told once of what only his lists have told: %s', async (_, before, after, notice) => {
  const notify = vi.mocked(sendNotification).mockClear()
  answerByPath(before)
  await readLists()
  expect(notify).not.toHaveBeenCalled()
  vi.mocked(Date.now).mockReturnValue(NOW + 20 * 60_000)
  answerByPath(after)
  await readLists()
  await readLists()
  expect(notify.mock.calls.map(([{ message }]) => message)).toEqual(
    notice ? [expect.stringMatching(notice)] : [],
  )
})

test('a driver who was given a job while he was offline is told once he is online, and only once', async () => {
  const notify = vi.mocked(sendNotification).mockClear()
  const told = () => notify.mock.calls.map(([{ id }]) => id)
  answerByPath(parcels(1))
  await readLists()
  store.dispatch(setSessionField('isOnline', false))
  answerByPath(parcels(1, 2))
  await readLists()
  await readLists()
  expect(told()).toEqual([])
  store.dispatch(setSessionField('isOnline', true))
  await readLists()
  await expect.poll(told).toEqual(['given/8/2'])
  // After a reload, the phone only knows what it has kept.
  expect(store.getState().trip.listedJobs).not.toContainEqual(expect.objectContaining({ isUntold: true }))
})

test('the driver is told that he was given an order, even if its record cannot be read', async () => {
  const notify = vi.mocked(sendNotification).mockClear()
  answerByPath(orders(1))
  await readLists()
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  answerByPath({ ...orders(1, 38), 'delivery/38': () => new Promise<object>(() => {}) })
  await readLists()
  await vi.advanceTimersByTimeAsync(5000)
  expect(notify.mock.calls.map(([{ id }]) => id)).toEqual(['given/7/38'])
})

test('the driver is not told of a booking that he has taken himself, unless he was refused first and given it later', async () => {
  const notify = vi.mocked(sendNotification).mockClear()
  answerByPath(parcels())
  await readLists()
  const list = { changeRows: vi.fn(), reload: vi.fn() } as never
  const accept = vi.fn()
  const take = (id: number) =>
    takeOpenJob({ id, type: 8, isScheduled: true, list, accept, onScheduled: vi.fn() })
  const first = take(9)
  // The list may name the booking before the reply to the accept has come.
  answerByPath(parcels(9))
  await readLists()
  expect(accept).toHaveBeenCalledOnce()
  accept.mock.lastCall?.[0]()
  await first
  take(10)
  expect(accept).toHaveBeenCalledTimes(2)
  accept.mock.lastCall?.[1]('Not now', 5)
  expect(notify).not.toHaveBeenCalled()
  answerByPath(parcels(9, 10))
  await readLists()
  await expect.poll(() => notify.mock.calls.map(([{ id }]) => id)).toEqual(['given/8/10'])
})

test("a driver who got a ride while he took a job from a list stays on the ride's screen and is told of the other job", async () => {
  const notify = vi.mocked(sendNotification).mockClear()
  const reset = vi.spyOn(NavigationService, 'reset')
  answerByPath({ 'parcel/9': { parcel: { parcel_status: 3, driver_id: 7, parcel_number: 2009 } } })
  const accept = vi.fn()
  const list = { changeRows: vi.fn(), reload: vi.fn() } as never
  takeOpenJob({ id: 9, type: 8, isScheduled: false, list, accept, onScheduled: vi.fn() })
  holdJob({ id: 41, type: 1, status: 3 })
  accept.mock.lastCall?.[0]()
  await expect.poll(() => notify.mock.calls.map(([{ title }]) => title)).toEqual(['#2009'])
  expect(reset).not.toHaveBeenCalled()
  expect(jobs()).toEqual(['1 41', '8 9'])
})

test.each([
  ['the list is out of date', { delivery_status: 1 }, []],
  ['he was given it back', { delivery_status: 4, partner_id: 7 }, ['7 31']],
])('a list names an order that the driver has lost: %s', async (_, record, left) => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] })
  onTestFinished(() => void vi.useRealTimers())
  const notify = vi.mocked(sendNotification).mockClear()
  const told = () => notify.mock.calls.map(([{ id }]) => id)
  answerByPath({ ...orders(31), 'delivery/31': { order: record } })
  listJob({ id: 31, type: 7, status: 4, number: 5031 })
  loseJob({ id: 31, type: 7 })
  await readLists()
  expect([jobs(), told()]).toEqual([[], ['lost/7/31']])
  await vi.advanceTimersByTimeAsync(9000)
  expect(jobs()).toEqual([])
  await vi.advanceTimersByTimeAsync(1000)
  await expect.poll(jobs).toEqual(left)
  expect(told()).toEqual(['lost/7/31', ...left.map(() => 'given/7/31')])
})

test('a driver is told that he was given a booking back, though the server names no active job meanwhile', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] })
  onTestFinished(() => void vi.useRealTimers())
  const notify = vi.mocked(sendNotification).mockClear()
  answerByPath(parcels(32))
  await readLists()
  loseJob({ id: 32, type: 8 })
  await readLists()
  await putRight(undefined)
  await vi.advanceTimersByTimeAsync(10_000)
  await expect.poll(() => notify.mock.calls.map(([{ id }]) => id)).toEqual(['lost/8/32', 'given/8/32'])
})

test('the notice of a request stays when its job becomes the running one while the driver looks at another application', () => {
  const notify = vi.mocked(sendNotification).mockClear()
  vi.spyOn(AppState, 'currentState', 'get').mockReturnValue('background')
  tell({ topic: 'request', job: { id: 41, type: 1 }, message: 'New Trip Request' })
  holdJob({ id: 41, type: 1, status: 3 })
  restoreNotice('request/1/41')
  expect(notify).toHaveBeenCalledTimes(2)
})

test('the notice of a lost job names its number, even if the phone has dropped the job before', () => {
  const notify = vi.mocked(sendNotification).mockClear()
  listJob({ id: 41, type: 7, number: 5041 })
  dropJob({ id: 41, type: 7 })
  loseJob({ id: 41, type: 7 }, { reason: 'The order is cancelled by customer' })
  expect(notify.mock.lastCall?.[0]).toMatchObject({
    title: '#5041',
    message: 'The order is cancelled by customer',
  })
})

test('the end of a ride removes no notices of new jobs that the driver was given meanwhile', () => {
  const notify = vi.mocked(sendNotification).mockClear()
  holdJob({ id: 41, type: 1, status: 5 })
  for (const type of [1, 8]) tell({ topic: 'given', job: { type } })
  dropJob({ id: 41, type: 1 })
  for (const type of [1, 8]) restoreNotice(`given/${type}/`)
  expect(notify.mock.calls.map(([{ id }]) => id)).toEqual(['given/1/', 'given/8/', 'given/1/', 'given/8/'])
})

test('orders and loads keep the driver from no other job, and wait in their lists meanwhile', () => {
  const [cargo, order, trip] = [9, 7, 1].map(type => ({ id: 5, type, status: 4 }))
  const inHand = () => store.getState().trip.currentTrip
  for (const job of [cargo, order, cargo, trip]) {
    if (!job) continue
    holdJob(job)
    expect(inHand()).toEqual(job)
  }
  if (order) holdJob(order)
  expect([inHand(), store.getState().trip.nextTrip]).toEqual([trip, {}])
  if (trip) dropJob(trip)
  expect(jobs().toSorted()).toEqual(['7 5', '9 5'])
})

test.each([
  ['a ride', 56, false, true],
  ['a booking for later', 56, true, false],
  ['the running trip', 55, false, false],
])(
  'with a running trip and an unanswered accept of %s, can the driver take another job?',
  (_, id, isForLater, isFull) => {
    holdJob({ id: 55, type: 1, status: 5 })
    store.dispatch(setTripField('newTripRequest', { id, type: 1, body: {} }))
    askFor({ id, type: 1 }, { isForLater })
    expect(areHandsFull()).toBe(isFull)
  },
)

test('a job that is over counts again once the server has named another one or none, or if it is still named after a minute', async () => {
  const isNews = () => isCalledToWork({ id: 5, type: 1 })
  dropJob({ id: 5, type: 1 })
  await putRight({ id: 5, type: 1 })
  expect([isCalledToWork(undefined), isNews()]).toEqual([false, false])
  await putRight(undefined)
  expect(isNews()).toBe(true)
  dropJob({ id: 5, type: 1 })
  expect(isNews()).toBe(false)
  vi.spyOn(performance, 'now').mockReturnValue(performance.now() + 61_000)
  expect(isNews()).toBe(true)
})
