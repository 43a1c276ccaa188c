import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { NavigationService } from '#/core/navigation/NavigationService'
import { RESTORE_SLICES } from '#/core/store/actions'
import { note } from '#/core/store/jobNotes'
import { store } from '#/core/store/store'
import type { TripPathRecord } from '#/core/store/TripSlice'
import { dropJob } from '#/live/inHand/heldJobs'
import { loseJob } from '#/live/inHand/parting'
import { sessionHandlers } from '#/net/request/judge'
import { answerByPath, lost, refused } from '#/testing/answerByPath'
import { configOf, signIn } from '#/testing/session'
import { handleLocationFix } from './locationPipeline'

const { trip: fresh } = store.getState()
const roadOf = (trip_id: number, type?: number): TripPathRecord => ({
  trip_id,
  type,
  path: [],
  distance: 1,
  pickUpDistance: 0,
  duration: 0,
})
const unsent = () => store.getState().trip.unsentRoads ?? []

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date', 'performance'] })
  signIn({ isOnline: true, company: { company_id: 900 }, company_config: configOf() })
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

/** Reports the same position again, so many seconds after the last time. */
function standStill(seconds: number): void {
  vi.advanceTimersByTime(seconds * 1000)
  handleLocationFix({ latitude: 30, longitude: -40 })
}

test.each<[type: number | undefined, path: string, body: object, end: string, answer: object]>([
  [1, 'trip/trip_image', { trip_id: 7, trip_type: 1 }, 'takes', {}],
  [2, 'rental/trip_image', { trip_id: 7 }, 'refuses', refused(1)],
  [8, 'parcel/trip_image', { parcel_id: 7 }, 'takes', {}],
  [9, 'cargo/trip_image', { cargo_id: 7 }, 'refuses', refused(1)],
  [7, 'delivery/trip_image', { order_id: 7 }, 'takes', {}],
  // A path of an older version has no type.
  [undefined, 'delivery/trip_image', { order_id: 7 }, 'refuses', refused(4001)],
])(
  'a path of type %j is sent to %s again, as %j, until the server %s it',
  async (type, path, body, _, answer) => {
    let reply: object = lost
    const server = answerByPath({ [path]: () => reply })
    store.dispatch({ type: RESTORE_SLICES, payload: { trip: { ...fresh, unsentRoads: [roadOf(7, type)] } } })
    const before = unsent()
    standStill(60)
    // Wait until the phone has noticed that no answer comes.
    await expect.poll(() => unsent() === before).toBe(false)
    standStill(1)
    expect([unsent().length, server.sent(path).length]).toEqual([1, 1])
    reply = answer
    standStill(5)
    await expect.poll(unsent).toEqual([])
    standStill(60)
    expect(server.sent(path)).toMatchObject([body, body])
  },
)

test.each<[what: string, answer: object]>([
  ['is out of service', new Response('', { status: 503 })],
  ['does not accept the session', new Response('', { status: 401 })],
  ['is under maintenance', { ...refused(-1), under_maintainance: 'Y' }],
])('if the server %s, the path is sent later, and the driver can go on working', async (_, answer) => {
  const ended = (['expired', 'unavailable'] as const).map(how => vi.spyOn(sessionHandlers, how))
  const opened = vi.spyOn(NavigationService, 'navigate')
  let reply = answer
  const server = answerByPath({ 'trip/trip_image': () => reply })
  store.dispatch({ type: RESTORE_SLICES, payload: { trip: { ...fresh, unsentRoads: [roadOf(7, 1)] } } })
  const before = unsent()
  standStill(60)
  // Wait until the phone has noticed that this was no real answer.
  await expect.poll(() => unsent() === before).toBe(false)
  expect([unsent().length, server.sent('trip_image').length]).toEqual([1, 1])
  for (const act of [...ended, opened]) expect(act).not.toHaveBeenCalled()
  reply = {}
  standStill(60)
  await expect.poll(unsent).toEqual([])
})

test('a path that gets no answer does not keep others from being sent', async () => {
  const server = answerByPath({ 'cargo/trip_image': lost, 'parcel/trip_image': {} })
  const unsentRoads = [roadOf(1, 8), roadOf(2, 9)]
  store.dispatch({ type: RESTORE_SLICES, payload: { trip: { ...fresh, unsentRoads } } })
  standStill(60)
  await expect.poll(() => server.sent('cargo/trip_image')).toHaveLength(1)
  await expect.poll(() => unsent().at(-1)).toMatchObject({ type: 8 })
  standStill(5)
  await expect.poll(unsent).toMatchObject([{ trip_id: 2 }])
})

test.each([
  ['the driver has ended', true, dropJob, 1],
  ['was cancelled while the driver ended it', true, loseJob, 0],
  ['is over without his press', false, dropJob, 0],
])('whether the path is kept for the server, for a job that %s: %s', (_, isEndAskedFor, part, roads) => {
  const job = { type: 9, id: 40 + roads + Number(isEndAskedFor) }
  const payload = { trip: { ...fresh, currentTrip: job, tripPath: [roadOf(job.id)] } }
  store.dispatch({ type: RESTORE_SLICES, payload })
  note(job, { isEndAskedFor })
  part(job)
  expect(store.getState().trip.tripPath).toEqual([])
  expect(unsent()).toMatchObject(Array(roads).fill({ type: 9, trip_id: job.id }))
})
