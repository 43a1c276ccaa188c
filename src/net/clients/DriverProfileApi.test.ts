import { afterEach, expect, test, vi } from 'vitest'
import { RESTORE_SLICES } from '#/core/store/actions'
import { type SessionRecord, store } from '#/core/store/store'
import { stubServer } from '#/testing/stubServer'
import { Snackbar } from '#/ui/dialogs/Snackbar'
import { DriverProfileApi } from './DriverProfileApi'

const first = store.getState().session

const setSession = (change: Partial<SessionRecord>) =>
  store.dispatch({
    type: RESTORE_SLICES,
    payload: { session: { ...first, user: { id: 7 }, ...change } },
  })

afterEach(() => vi.restoreAllMocks())

const vehicle = { status: 1, data: { vehicle_id: 5, vehicle_type_id: 9 } }
const taxi = { service_type_id: 1, primary_vehicle_type_id: 3 }

test.each<
  [
    name: string,
    session: Partial<SessionRecord>,
    ask: () => Promise<unknown>,
    answer: unknown,
    requests: string[],
    kept: Partial<SessionRecord>,
  ]
>([
  [
    'a known vehicle is not asked for',
    { vehicle_id: 2, vehicle_type_id: 4 },
    () => DriverProfileApi.getAssignedVehicleId(),
    2,
    [],
    { vehicle_id: 2, vehicle_type_id: 4 },
  ],
  [
    'asked for anew, also the same vehicle loses its known type',
    { vehicle_id: 5, vehicle_type_id: 4 },
    () => DriverProfileApi.getAssignedVehicleId(true),
    5,
    ['/api/v3.2/vehicle/assign/7'],
    { vehicle_id: 5, vehicle_type_id: undefined },
  ],
  ['nobody has no vehicle', { user: {} }, () => DriverProfileApi.getAssignedVehicleId(), undefined, [], {}],
  [
    'the type chosen for a service comes first',
    { vehicle_type_id: 4, activeServices: [taxi] },
    () => DriverProfileApi.getAssignedVehicleTypeId(1),
    3,
    [],
    { vehicle_type_id: 4 },
  ],
  [
    'then the known type of the vehicle',
    { vehicle_type_id: 4, activeServices: [taxi] },
    () => DriverProfileApi.getAssignedVehicleTypeId(8),
    4,
    [],
    { vehicle_type_id: 4 },
  ],
  [
    'else the vehicle and its type are asked for and kept',
    {},
    () => DriverProfileApi.getAssignedVehicleTypeId(8),
    9,
    ['/api/v3.2/vehicle/assign/7', '/api/v3.2/vehicle/details/5'],
    { vehicle_id: 5, vehicle_type_id: 9 },
  ],
])('%s', async (_name, session, ask, answer, requests, kept) => {
  setSession(session)
  const server = stubServer({ body: vehicle })
  expect(await ask()).toBe(answer)
  expect(server.requests.map(({ url }) => url.pathname)).toEqual(requests)
  expect(store.getState().session).toMatchObject(kept)
})

test.each([
  ['the vehicle', {}],
  ['its type', { vehicle_id: 5 }],
])('if the look-up of %s fails, there is no vehicle type, and the driver reads why', async (_, session) => {
  setSession(session)
  stubServer({ body: { status: 0, message: 'No' } })
  const toast = vi.spyOn(Snackbar, 'show')
  expect(await DriverProfileApi.getAssignedVehicleTypeId(1)).toBeUndefined()
  expect(toast.mock.calls.map(([{ text }]) => text)).toEqual(['No'])
})

test('a late reply does not give the vehicle to another driver who has signed in since', async () => {
  setSession({})
  stubServer({ body: vehicle })
  const asked = DriverProfileApi.getAssignedVehicleId()
  setSession({ user: { id: 8 } })
  expect(await asked).toBeUndefined()
  expect(store.getState().session.vehicle_id).toBeUndefined()
})

test('a reply without a key counts as a failure and leaves the token as it was', async () => {
  setSession({ token: 'Token old' })
  stubServer({ body: { status: 1, data: {} } })
  const heard = await new Promise(resolve => {
    DriverProfileApi.getToken(7, undefined, resolve)
  })
  expect(heard).toBe('Token not found')
  expect(store.getState().session.token).toBe('Token old')

  stubServer({ body: { status: 1, data: { key: 'new' } } })
  await new Promise<void>(resolve => {
    DriverProfileApi.getToken(7, resolve)
  })
  expect(store.getState().session.token).toBe('Token new')
})
