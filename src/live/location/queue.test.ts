/*
 * Sends made-up positions through checkQueueGeofence and compares two results: the enter and leave
 * requests that reach a fake server, and the four queue fields of the session. Most tests fill the
 * store with setUp, then let drive report positions ten seconds apart. Some state outlives a test
 * although setUp refills the store, namely the count of the time outside and requests without an
 * answer. That is why beforeEach reports a position outside all areas, and why some tests begin a
 * new session with another token.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { RouteName } from '#/core/navigation/RouteParams'
import { RESTORE_SLICES } from '#/core/store/actions'
import type { QueueArea } from '#/core/store/SessionRecord'
import { type SessionRecord, setSessionField, setTripField, store } from '#/core/store/store'
import type { CurrentTrip } from '#/core/store/TripSlice'
import { answerByPath, lost, refused } from '#/testing/answerByPath'
import { mountStack } from '#/testing/mount'
import { Snackbar } from '#/ui/dialogs/Snackbar'
import { checkQueueGeofence, stayOutOf } from './queue'

const first = store.getState()
/**
 * This waits on a real setTimeout, so the fake clock of beforeEach replaces only Date and
 * performance. If setTimeout were faked too, the promise would not resolve until a test advanced
 * the clock.
 */
const settle = () => new Promise(resolve => setTimeout(resolve, 10))

/** An area from one longitude to another. */
const area = (queue_id: number, west: number, east: number, more: Partial<QueueArea> = {}): QueueArea => ({
  queue_id,
  title: `Queue ${queue_id}`,
  geofence: [
    { latitude: 0, longitude: west },
    { latitude: 0, longitude: east },
    { latitude: 10, longitude: east },
    { latitude: 10, longitude: west },
  ],
  ...more,
})

/**
 * In the tests, longitude 5 lies in area 1, 15 in area 2 and 35 in area 3, while 25 falls in the
 * gap between 20 and 30. Areas 1 and 2 touch at 10, so a driver can pass from one to the other
 * without a gap.
 */
const queueList = [
  area(1, 0, 10),
  area(2, 10, 20),
  area(3, 30, 40, { vehicle_type_id: '-1' }),
  // The server sent this one without an area.
  { queue_id: 4, title: 'Queue 4' } as QueueArea,
]

const queueOf = ({ is_in_queue, queue_id, queue_no, queue_title }: SessionRecord) => ({
  is_in_queue,
  queue_id,
  queue_no,
  queue_title,
})
/**
 * The number 4 equals the sequance_number in the server's answers, so a queue set up by a test and
 * one entered through a request compare as equal.
 */
const inQueue = (queue_id: number) => ({
  is_in_queue: true,
  queue_id,
  queue_no: 4,
  queue_title: `Queue ${queue_id}`,
})
const out = { is_in_queue: false, queue_id: 0, queue_no: 0, queue_title: '' }
const taxi = [{ service_type_id: 1 }]
const courier = [{ service_type_id: 8 }]

function setUp(session: Partial<SessionRecord>, currentTrip: CurrentTrip = {}): void {
  const driver = {
    isOnline: true,
    HomeArray: taxi,
    user: { id: 9 },
    company: { company_id: 900 },
    vehicle_type_id: 5,
  }
  const payload = {
    session: { ...first.session, ...driver, queueList, queue_vehicle_type: 5, ...session },
    trip: { ...first.trip, currentTrip },
  }
  store.dispatch({ type: RESTORE_SLICES, payload })
}

const answers = { 'queue/enter': { sequance_number: 4 }, 'queue/leave': { left: true } }
let server = answerByPath(answers)
/**
 * All leave requests are listed before all enter requests, whatever their real order, so an
 * expected list proves which requests were sent but not which came first.
 */
const calls = () =>
  ['leave', 'enter'].flatMap(call =>
    server
      .sent(`queue/${call}`)
      .map(({ queue_id, vehicle_type_id }) => `${call} ${queue_id} as ${vehicle_type_id}`),
  )

/** Reports a position at each of these longitudes, every ten seconds. */
async function drive(longitudes: number[]): Promise<void> {
  // The clock moves before each position and the replies are handled after it. Four positions
  // outside in a row therefore span 30 seconds from the first to the last, and three span only 20.
  for (const longitude of longitudes) {
    vi.advanceTimersByTime(10_000)
    checkQueueGeofence([{ latitude: 5, longitude }])
    await settle()
  }
}

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date', 'performance'] })
  server = answerByPath(answers)
  // Ends the count of the time outside that an earlier test may have begun.
  setUp(out)
  checkQueueGeofence([{ latitude: 5, longitude: 25 }])
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

const leftFirst = { ...out, left_queue_id: 1 }

// The limit is half a minute outside, counted from the first position outside. With [5, 25, 25,
// 25, 25] the last position comes 30 seconds after the first 25 and the driver leaves; with [25,
// 25, 25, 5] he is back after 30 seconds with no later position outside, so he stays. The gap and
// a neighbouring area count alike: [25, 15, 15, 15] also makes 30 seconds, and then queue 2 is
// entered. One position inside ends the count.
test.each<[name: string, session: Partial<SessionRecord>, way: number[], calls: string[], queue: object]>([
  ['enters an area', out, [5], ['enter 1 as 5'], inQueue(1)],
  ['enters an area for all vehicle types', out, [35], ['enter 3 as -1'], inQueue(3)],
  ['is in no area', out, [25], [], out],
  ['stays in the area of his queue', inQueue(1), [5, 5, 5, 5, 5], [], inQueue(1)],
  ['is outside for less than half a minute', inQueue(1), [25, 25, 25, 5], [], inQueue(1)],
  ['has a wrong position now and then', inQueue(1), [25, 5, 15, 5, 25, 5], [], inQueue(1)],
  ['leaves the area of his queue', inQueue(1), [5, 25, 25, 25, 25], ['leave 1 as 5'], out],
  ['seems to be in the next area for a moment', inQueue(1), [15, 15, 15], [], inQueue(1)],
  [
    'drives from one area to the next',
    inQueue(1),
    [25, 15, 15, 15],
    ['leave 1 as 5', 'enter 2 as 5'],
    inQueue(2),
  ],
  ['is in a queue that is no longer listed', inQueue(8), [5], ['enter 1 as 5'], inQueue(1)],
  ['is in a queue whose area is not known', inQueue(4), [25, 25, 25, 25], [], inQueue(4)],
  ['who only delivers parcels enters an area', { ...out, HomeArray: courier }, [5], [], out],
  [
    'who has changed from trips to parcels is in a queue',
    { ...inQueue(1), HomeArray: courier },
    [5],
    ['leave 1 as 5'],
    out,
  ],
  ['who has left the queue himself stays in its area', leftFirst, [5, 5, 5, 5, 5], [], out],
  ['who has left the queue himself has wrong positions', leftFirst, [25, 5, 15, 15, 15, 5], [], out],
  [
    'who has left the queue himself leaves its area and comes back',
    leftFirst,
    [25, 25, 25, 25, 5],
    ['enter 1 as 5'],
    inQueue(1),
  ],
  [
    'who has left the queue himself enters another area',
    leftFirst,
    [15, 15, 15, 15],
    ['enter 2 as 5'],
    inQueue(2),
  ],
])('a driver %s', async (_name, session, way, expected, queue) => {
  setUp(session)
  await drive(way)
  expect(calls()).toEqual(expected)
  expect(queueOf(store.getState().session)).toEqual(queue)
})

test('a driver who has left his queue is put into no other at the same place until he has left its area, also with a rider', async () => {
  setUp(inQueue(1))
  stayOutOf(1)
  // Area 5 covers the same square as area 1 and stands first in the list. It must not take in the
  // driver who has just left queue 1, but it is the one he enters once he has really been away.
  store.dispatch(setSessionField('queueList', [area(5, 0, 10), ...queueList]))
  await drive([5, 5])
  expect(calls()).toEqual([])
  store.dispatch(setTripField('currentTrip', { id: 7, type: 1, status: 5 }))
  // These 30 seconds outside must count although he has a rider; otherwise the position at 5 below
  // would still find him kept out.
  await drive([25, 25, 25, 25])
  store.dispatch(setTripField('currentTrip', {}))
  await drive([5])
  expect(calls()).toEqual(['enter 5 as 5'])
})

test('a driver who leaves the queue before the server has put him in is taken out again', async () => {
  let reply = () => {}
  const late = new Promise<object>(resolve => {
    reply = () => resolve({ sequance_number: 4 })
  })
  server = answerByPath({ ...answers, 'queue/enter': () => late })
  setUp(out)
  await drive([5])
  // The request to enter is already on its way, so its answer arrives for a driver who no longer
  // wants the place and has to be followed by a request to leave.
  stayOutOf(1)
  reply()
  await settle()
  await drive([5, 5])
  // In time, the enter request came first. The last two positions in the area add no second one.
  expect(calls()).toEqual(['leave 1 as 5', 'enter 1 as 5'])
  expect(queueOf(store.getState().session)).toEqual(out)
})

test('a driver with a job is put into no queue', async () => {
  setUp(out, { id: 7, type: 1, status: 4 })
  checkQueueGeofence([{ latitude: 5, longitude: 5 }])
  await settle()
  expect(calls()).toEqual([])
})

// The job is the same in both rows, so only the screen on the stack decides whether the courier
// may be put into the queue.
test.each<[where: string, route: RouteName, calls: string[]]>([
  ['has gone home from his order is put', 'Home', ['enter 1 as 5']],
  ['is on his way and has opened the application by a notice is not put', 'ScheduleMain', []],
])('a courier who %s into the queue for taxis', async (_, route, expected) => {
  await mountStack({}, [{ name: route }])
  setUp(out, { id: 7, type: 7, status: 4 })
  checkQueueGeofence([{ latitude: 5, longitude: 5 }])
  await settle()
  expect(calls()).toEqual(expected)
})

// The held answer belongs to a state that has passed. In the first row the answer about leaving
// queue 1 must not clear the place in queue 2; in the second the driver goes offline before the
// answer, so it must not put him into queue 1.
test.each([
  ['leave', 15, inQueue(1), inQueue(2)],
  ['enter', 5, out, out],
])('a late answer to "%s" does not change a newer state', async (call, longitude, before, after) => {
  let reply = () => {}
  const late = new Promise<object>(resolve => {
    reply = () => resolve({ sequance_number: 4 })
  })
  server = answerByPath({ ...answers, [`queue/${call}`]: () => late })
  setUp(before)
  await drive([longitude, longitude, longitude, longitude])
  if (call === 'enter') store.dispatch(setSessionField('isOnline', false))
  reply()
  await settle()
  expect(queueOf(store.getState().session)).toEqual(after)
})

test.each([
  ['enter', out, 5, ['enter 1 as 5'], inQueue(1)],
  ['leave', inQueue(1), 25, ['leave 1 as 5'], out],
])(
  'positions that come before the answer to "%s" do not send it again',
  async (call, before, longitude, once, after) => {
    let reply = () => {}
    const late = new Promise<object>(resolve => {
      reply = () => resolve({ sequance_number: 4 })
    })
    server = answerByPath({ [`queue/${call}`]: () => late })
    setUp(before)
    // An enter request goes out at the first position and a leave request at the fourth, so in
    // both rows further positions arrive while the answer is pending.
    await drive([longitude, longitude, longitude, longitude, longitude, longitude])
    expect(calls()).toEqual(once)
    reply()
    await settle()
    expect(queueOf(store.getState().session)).toEqual(after)
  },
)

test("if the reply to entering a queue is lost, the phone asks the server for the driver's place in it", async () => {
  server = answerByPath({ 'queue/enter': lost, 'queue/number': { sequance_number: 4 } })
  setUp(out)
  checkQueueGeofence([{ latitude: 5, longitude: 5 }])
  // The answer to queue/number holds only the number, yet the title must be set as well. That
  // request does not show up in calls, which lists only leave and enter.
  await expect.poll(() => queueOf(store.getState().session)).toEqual(inQueue(1))
  expect(calls()).toEqual(['enter 1 as 5'])
})

const stand = () => checkQueueGeofence([{ latitude: 5, longitude: 5 }])

test('a new session can enter a queue, even if the last one never got its answer', async () => {
  // This promise never resolves, so the first request stays pending for good. Two requests in the
  // end show that it holds back only the session with the old token.
  server = answerByPath({ 'queue/enter': () => new Promise<object>(() => {}) })
  setUp(out)
  stand()
  await settle()
  setUp({ ...out, token: 'Token 2' })
  stand()
  await settle()
  expect(calls()).toHaveLength(2)
})

test('the driver sees a refusal only once in half a minute, even if more positions come', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const notice = vi.spyOn(Snackbar, 'show')
  server = answerByPath({ 'queue/enter': refused(1) })
  // A new session, because the requests of the earlier tests have no answer yet.
  setUp({ ...out, token: 'Token 3' })
  stand()
  await expect.poll(() => notice).toHaveBeenCalledOnce()
  // At 29,999 ms the position must send nothing, and one millisecond later the next may ask again.
  // The total of two requests shows that the middle position was held back before the server, not
  // just its notice.
  vi.advanceTimersByTime(29_999)
  stand()
  vi.advanceTimersByTime(1)
  stand()
  await expect.poll(() => notice).toHaveBeenCalledTimes(2)
  expect(calls()).toHaveLength(2)
})
