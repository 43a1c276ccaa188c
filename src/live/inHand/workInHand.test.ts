import { AppState } from 'react-native'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { NavigationService } from '#/core/navigation/NavigationService'
import { RESTORE_SLICES } from '#/core/store/actions'
import { note } from '#/core/store/jobNotes'
import { setSessionField, setTripField, store } from '#/core/store/store'
import type { CurrentTrip } from '#/core/store/TripSlice'
import { takeListedJob } from '#/jobs/JobLists/takeListedJob'
import { restoreNotice, tell } from '#/live/notifications/notices'
import { sendNotification } from '#/live/notifications/PushNotificationHandler'
import { answerByPath, lost, refused } from '#/testing/answerByPath'
import { acceptJob, checkAccepts } from './acceptJob'
import { isCalledToWork, putRight } from './compareNotes'
import { areHandsFull, dropJob, holdJob, isHis, putDown, takeUp, workInHand } from './heldJobs'
import { askFor, forgetWords, hearAnswer } from './lastWord'
import { listJob } from './listedJobs'
import { loseJob } from './parting'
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

test('what the server lists is in hand once it is under way or due', async () => {
  answerByPath({
    'trip/scheduled': {
      trips: [
        { id: 1, trip_status: '3', trip_request_time: at(1) },
        { id: 2, trip_status: 3, trip_request_time: at(-1) },
        // Others name no status.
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

test('a booking whose time nobody tells is in hand from its start on', async () => {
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
  ['its record has it under way', { cargo: aboard }, ['9 1']],
  ['its record gets no answer', lost, ['9 1']],
  ['it was cancelled', { cargo: { ...aboard, cargo_status: 7 } }, []],
  ["it is another driver's", { cargo: { ...aboard, driver_id: 8 } }, []],
  ['its record is refused', refused(2002), []],
])('cargo aboard that no list of bookings holds, when %s: %j', async (_, record, left) => {
  answerByPath({ 'cargo/scheduled': { cargos: [] }, 'cargo/1': record })
  listJob({ id: 1, type: 9, status: 5 })
  await readLists()
  expect(jobs()).toEqual(left)
  // A new phone knows only what the server names.
  store.dispatch({ type: RESTORE_SLICES, payload: { trip: fresh.trip } })
  await readLists({ active: { id: 1, type: 9 } })
  expect(jobs()).toEqual(left)
})

test('cargo whose end had no reply leaves money to collect, though the driver has gone on to another load', async () => {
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

test('an answer knows nothing of what has joined or left the list since the question', async () => {
  const orders = [
    { id: 1, delivery_status: 4 },
    { id: 2, delivery_status: 4 },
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
  const reading = readLists()
  dropJob({ type: 7, id: 1 })
  listJob({ id: 3, type: 7, status: 4 })
  answer()
  await reading
  expect(jobs().toSorted()).toEqual(['7 2', '7 3', '9 5'])
})

test('orders that were accepted one right after the other, by slow replies, outlive a server that still shows them as offered', async () => {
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

/** An accept whose reply comes as the test gives it. */
function acceptLater(job: CurrentTrip) {
  const send = vi.fn()
  const outcome = acceptJob(job, send)
  return {
    outcome,
    succeed: () => send.mock.lastCall?.[0](),
    fail: (...why: unknown[]) => send.mock.lastCall?.[1](...why),
  }
}

test('of orders that he has taken quickly from the list none is news, though it names them before the replies come', async () => {
  const notify = vi.mocked(sendNotification).mockClear()
  answerByPath(orders())
  await readLists()
  for (const id of [11, 12]) acceptLater({ id, type: 7, status: 4 })
  answerByPath(orders(11, 12))
  await readLists()
  expect([jobs().toSorted(), notify.mock.calls]).toEqual([['7 11', '7 12'], []])
})

test('a late reply to an accept revives no job that was called off meanwhile', async () => {
  const { outcome, succeed } = acceptLater({ id: 41, type: 1, status: 3 })
  expect(jobs()).toEqual(['1 41'])
  loseJob({ id: 41, type: 1 })
  succeed()
  expect([await outcome, jobs()]).toEqual([undefined, []])
})

test.each([
  ["another driver's", { trip_status: 4, driver_id: 8 }, false, ['lost/1/42']],
  ['still open', { trip_status: 1 }, true, []],
])(
  'a trip from the list fills his hands until its record shows it as %s',
  async (_, record, isFull, told) => {
    const notify = vi.mocked(sendNotification).mockClear()
    answerByPath({ 'trip/42': { trip: record } })
    holdJob({ id: 41, type: 1, status: 5 })
    const list = { changeRows: vi.fn(), reload: vi.fn() } as never
    const accept = vi.fn()
    takeListedJob({ id: 42, type: 1, isScheduled: false, list, accept, onScheduled: vi.fn() })
    onTestFinished(() => accept.mock.lastCall?.[1]('Not now', 5))
    expect(areHandsFull()).toBe(true)
    await checkAccepts()
    await expect.poll(() => notify.mock.calls.map(([{ id }]) => id)).toEqual(told)
    expect(areHandsFull()).toBe(isFull)
  },
)

test('of two accepts without an answer a record that names no driver tells of neither that it is lost', () => {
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
  ['an order was given to him', orders(1), orders(1, 2), /assigned by administrator/],
  ['an order is ready', orders(1), ready, /ready to be/],
  ['his first parcel was given to him', parcels(), parcels(1), /New Parcel/],
  ['a list that had no answer yet names an order', { 'order/list': lost }, orders(1), undefined],
  ['the time of a booking has come', bookings(10), bookings(10), /reminder for your scheduled ride/],
  [
    'a booking is his no more',
    bookings(30),
    { ...bookings(), 'trip/1': { trip: { trip_status: 7 } } },
    /Rider has cancelled/,
  ],
  [
    'a booking is his, though the list lacks it',
    bookings(30),
    { ...bookings(), 'trip/1': { trip: {} } },
    undefined,
  ],
  [
    'an order is aboard that nobody had called ready',
    orders(1),
    { 'order/list': { current_orders: [{ id: 1, delivery_status: 7, vendor_status: 3 }] } },
    undefined,
  ],
  [
    'a booking has yet to come, and an order is over',
    { ...bookings(30), ...orders(1) },
    bookings(30),
    undefined,
  ],
])('the lists tell once what no message has told: %s', async (_, before, after, notice) => {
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

test('what was given to him while he was offline he reads once, as he is online', async () => {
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
  // A new page knows only what the phone has kept.
  expect(store.getState().trip.listedJobs).not.toContainEqual(expect.objectContaining({ isUntold: true }))
})

test('of an order that was given to him he reads, though its record does not come', async () => {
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

test('a booking that he takes from the open ones is news only if he is refused and given it all the same', async () => {
  const notify = vi.mocked(sendNotification).mockClear()
  answerByPath(parcels())
  await readLists()
  const list = { changeRows: vi.fn(), reload: vi.fn() } as never
  const accept = vi.fn()
  const take = (id: number) =>
    takeListedJob({ id, type: 8, isScheduled: true, list, accept, onScheduled: vi.fn() })
  take(9)
  // The list may name it before the reply has come.
  answerByPath(parcels(9))
  await readLists()
  expect(accept).toHaveBeenCalledOnce()
  accept.mock.lastCall?.[0]()
  take(10)
  accept.mock.lastCall?.[1]('Not now', 5)
  expect(notify).not.toHaveBeenCalled()
  answerByPath(parcels(9, 10))
  await readLists()
  await expect.poll(() => notify.mock.calls.map(([{ id }]) => id)).toEqual(['given/8/10'])
})

test('a job from the list that a request has overtaken takes him from no screen, and he is told', async () => {
  const notify = vi.mocked(sendNotification).mockClear()
  const reset = vi.spyOn(NavigationService, 'reset')
  answerByPath({ 'parcel/9': { parcel: { parcel_status: 3, driver_id: 7, parcel_number: 2009 } } })
  const accept = vi.fn()
  const list = { changeRows: vi.fn(), reload: vi.fn() } as never
  takeListedJob({ id: 9, type: 8, isScheduled: false, list, accept, onScheduled: vi.fn() })
  holdJob({ id: 41, type: 1, status: 3 })
  accept.mock.lastCall?.[0]()
  await expect.poll(() => notify.mock.calls.map(([{ title }]) => title)).toEqual(['#2009'])
  expect(reset).not.toHaveBeenCalled()
  expect(jobs()).toEqual(['1 41', '8 9'])
})

test.each([
  ['the list is old', { delivery_status: 1 }, []],
  ['he has been given it back', { delivery_status: 4, partner_id: 7 }, ['7 31']],
])('a list names an order that was taken from him: %s', async (_, record, left) => {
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

test('of a job that fills his hands while he looks elsewhere he has read nothing yet', () => {
  const notify = vi.mocked(sendNotification).mockClear()
  vi.spyOn(AppState, 'currentState', 'get').mockReturnValue('background')
  tell({ topic: 'request', job: { id: 41, type: 1 }, message: 'New Trip Request' })
  holdJob({ id: 41, type: 1, status: 3 })
  restoreNotice('request/1/41')
  expect(notify).toHaveBeenCalledTimes(2)
})

test('a loss names the job by its number, though the screen has let go of the job before', () => {
  const notify = vi.mocked(sendNotification).mockClear()
  listJob({ id: 41, type: 7, number: 5041 })
  dropJob({ id: 41, type: 7 })
  loseJob({ id: 41, type: 7 }, { words: 'order_cancelled_by_customer' })
  expect(notify.mock.lastCall?.[0]).toMatchObject({
    title: '#5041',
    message: 'The order is cancelled by customer',
  })
})

test('the end of a ride takes no notice along of jobs that were given to him meanwhile', () => {
  const notify = vi.mocked(sendNotification).mockClear()
  holdJob({ id: 41, type: 1, status: 5 })
  for (const type of [1, 8]) tell({ topic: 'given', job: { type } })
  dropJob({ id: 41, type: 1 })
  for (const type of [1, 8]) restoreNotice(`given/${type}/`)
  expect(notify.mock.calls.map(([{ id }]) => id)).toEqual(['given/1/', 'given/8/', 'given/1/', 'given/8/'])
})

test('what has a list makes no other job wait, and opens again from there', () => {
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
  ['the trip that runs', 55, false, false],
])(
  'with a trip in hand and no answer yet to the accept of %s, is there room for another?',
  (_, id, isForLater, isFull) => {
    holdJob({ id: 55, type: 1, status: 5 })
    store.dispatch(setTripField('newTripRequest', { id, type: 1, body: {} }))
    askFor({ id, type: 1 }, { isForLater })
    expect(areHandsFull()).toBe(isFull)
  },
)

test('a job that is over is news once the server has named another or none, or still names it after a minute', async () => {
  const isNews = () => isCalledToWork({ id: 5, type: 1 })
  dropJob({ id: 5, type: 1 })
  await putRight({ id: 5, type: 1 })
  expect([isCalledToWork(undefined), isNews()]).toEqual([false, false])
  await putRight(undefined)
  expect(isNews()).toBe(true)
  dropJob({ id: 5, type: 1 })
  expect(isNews()).toBe(false)
  vi.spyOn(performance, 'now').mockReturnValue(performance.now() + 60_000)
  expect(isNews()).toBe(true)
})
