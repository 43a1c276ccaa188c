import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { OnlineHoursStore } from '#/core/hours/OnlineHoursStore'
import { RESTORE_SLICES } from '#/core/store/actions'
import { type SessionRecord, store } from '#/core/store/store'
import { stubServer } from '#/testing/stubServer'
import { waitFor } from '#/testing/waitFor'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { Snackbar } from '#/ui/dialogs/Snackbar'
import { DriverHomeApi } from './DriverHomeApi'

const first = store.getState().session

const setSession = (change: Partial<SessionRecord>) =>
  store.dispatch({
    type: RESTORE_SLICES,
    payload: { session: { ...first, user: { id: 7 }, ...change } },
  })

const hours = { day: new Date(2024, 1, 3).getTime() / 1000, seconds: 2700, rows: [4, 5] }
const settle = vi.fn(async () => {})

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2024, 1, 3, 0, 50) })
  setSession({})
  settle.mockClear()
  vi.spyOn(OnlineHoursStore, 'getUncountedHours').mockResolvedValue([hours])
  vi.spyOn(OnlineHoursStore, 'updateOnlineHoursIsCalculated').mockImplementation(settle)
  vi.spyOn(ProgressDialog, 'show')
  vi.spyOn(ProgressDialog, 'hide')
  vi.spyOn(Snackbar, 'show').mockImplementation(() => {})
})

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

const queued = {
  is_in_queue: true,
  queue_id: 12,
  queue_vehicle_type: 3,
  company: { company_id: 9 },
}
const changed = '/api/v3.2/driver/change_status'
const refused = { status: 0, message: 'Not now' }

test.each<[name: string, session: Partial<SessionRecord>, status: 0 | 1, reply: object, paths: string[]]>([
  [
    'offline from a queue: he leaves it and reports his time',
    queued,
    0,
    { status: 1 },
    [changed, '/api/v3.2/queue/leave', '/api/v3.2/driver/update_hours'],
  ],
  ['offline, and reports his time', {}, 0, { status: 1 }, [changed, '/api/v3.2/driver/update_hours']],
  ['online, and nothing else happens', queued, 1, { status: 1 }, [changed]],
  ['offline, but the server refuses, so he stays in his queue', queued, 0, refused, [changed]],
])('a driver goes %s', async (_name, session, status, reply, paths) => {
  setSession(session)
  const server = stubServer({ body: reply })
  await new Promise<void>(resolve => {
    DriverHomeApi.makeDriverOnlineOffline({ status, driver_id: 7 }, resolve, () => resolve())
  })
  await waitFor(() => expect(server.requests.map(({ url }) => url.pathname)).toEqual(paths))
  expect(ProgressDialog.show).toHaveBeenCalledOnce()
  expect(ProgressDialog.hide).not.toHaveBeenCalled()
})

test.each([{ changed: true }, undefined])(
  'a driver goes offline, and his period ends, with %j for the answer’s data',
  async data => {
    stubServer({ body: { status: 1, data } })
    DriverHomeApi.makeDriverOnlineOffline({ status: 0, driver_id: 7 })
    await waitFor(() => expect(settle).toHaveBeenCalled())
    expect(OnlineHoursStore.getUncountedHours).toHaveBeenCalledWith({ isGoingOffline: true, driverId: 7 })
  },
)

const place = { queue_id: 12, driver_id: 7, company_id: 9, vehicle_type_id: 3 }

test.each<[name: string, session: Partial<SessionRecord>, forgotten?: typeof place]>([
  ['that he is in', queued],
  ['that the phone has forgotten meanwhile', {}, place],
])('a driver who goes offline leaves the queue %s', async (_name, session, forgotten) => {
  setSession(session)
  const server = stubServer()
  DriverHomeApi.makeDriverOnlineOffline({ status: 0, driver_id: 7 }, undefined, undefined, forgotten)
  await waitFor(() => expect(server.requests[1]?.body).toEqual(place))
  // His hours are reported after this, which the next test must not see.
  await waitFor(() => expect(settle).toHaveBeenCalled())
})

test.each<[name: string, seconds: number, reply: object, sent: number | undefined, isTaken: 0 | 1]>([
  ['the server takes it', 2700, { status: 1 }, 2700, 1],
  ['if the server refuses it, the next report sends it again', 2700, refused, 2700, 0],
  ['a day has no more than 86400 seconds', 100_000, { status: 1 }, 86_400, 1],
  ['nothing is sent if there is none', 0, { status: 1 }, undefined, 1],
])('reported time: %s', async (_name, seconds, reply, sent, isTaken) => {
  const server = stubServer({ body: reply })
  vi.mocked(OnlineHoursStore.getUncountedHours).mockResolvedValue([{ ...hours, seconds }])
  await DriverHomeApi.updateOnlineHrs(true, 7)
  expect(server.requests[0]?.body?.hours).toBe(sent)
  expect(settle.mock.calls).toEqual([[isTaken, { ...hours, seconds }]])
})

test('the hours of a driver who has signed out before they were sent stay on the phone', async () => {
  setSession({ token: 'T0KEN' })
  const server = stubServer()
  const report = DriverHomeApi.updateOnlineHrs(true, 7)
  setSession({ token: '', user: {} })
  await report
  expect(server.requests).toEqual([])
  expect(settle).not.toHaveBeenCalled()
})

test('hours are reported under the phone’s own date, in digits that the server can read', async () => {
  setSession({ language: { ...first.language, keyword: 'ar' }, user: {} })
  const server = stubServer()
  await DriverHomeApi.updateOnlineHrs(true, 8)
  expect(server.requests[0]?.body).toEqual({ driver_id: 8, hours: 2700, date: '2024-02-03' })
})
