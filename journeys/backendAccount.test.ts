/*
 * Calls the backend's routes directly, without a server or a browser, to check what one driver may
 * do to his own data and to that of others. Each test builds a world of its own through platform,
 * so ids and changes do not carry over. Answers are compared by their status field, and the world
 * is read as well where a refusal must leave things unchanged.
 */
import { expect, test } from 'vitest'
import { driverWithId } from '../backend/core/drivers'
import { signInsIn } from '../backend/core/signIns'
import { worldNamed } from '../backend/core/World'
import { findRoute } from '../backend/routes'
import { readBuildSettings } from '../scripts/buildSettings'

const build = readBuildSettings('production')

/**
 * A random name gives each test a new world under the same build settings.
 */
function platform() {
  const world = worldNamed(crypto.randomUUID(), build)
  async function call(caller: number, method: string, path: string, params = {}) {
    const found = findRoute(method, `/api/v3.2/${path}`)
    // A wrong path or a route meant for someone else throws at once, so it cannot pass for a
    // refusal that a test expects. Ids found in the path are spread last and win over params of
    // the same name.
    if (!found || found.route.for) throw new Error(`${path} is no call of a driver`)
    const request = { method, path, headers: {}, body: '', params: { ...params, ...found.ids } }
    return (await found.route.answer(world, request, driverWithId(world, caller))).body
  }
  return { world, call }
}

// The first three rows each lack one condition: no password was checked, another driver's was, or
// the code was for a different number. Only the last row has both and expects status 1.
test.each([
  [undefined, '+1 5550000', 0],
  [2, '+1 5550000', 0],
  [1, '+1 5550001', 0],
  [1, '+1 5550000', 1],
])(
  'after the password of driver %s and a code for %s, driver 1 changes his number: %i',
  async (checked, proven, status) => {
    const { world, call } = platform()
    if (checked)
      await call(checked, 'POST', 'auth/check_password', { password: driverWithId(world, checked).password })
    // The proof is written straight into the world with the present time, which spares the test
    // the sending of a code.
    signInsIn(world).provenPhones.set(proven, { time: Date.now() })
    expect(await call(1, 'PUT', 'auth/user/1', { dial_code: '+1', phone_number: '5550000' })).toMatchObject({
      status,
    })
    // After a refusal the old number 2025550101 must still be there.
    expect(driverWithId(world, 1).user.phone_number).toBe(status ? '5550000' : '2025550101')
  },
)

test("a driver neither deletes another's contact nor reads his documents", async () => {
  const { call } = platform()
  await call(1, 'POST', 'base/user_contacts', {
    contact_name: 'Mira',
    dial_code: '+1',
    phone_number: '5550000',
  })
  const contact = { emergency_contact_id: 1001 }
  // The stranger tries first. The owner's success right after it proves that the id was right and
  // the contact had survived.
  expect(await call(2, 'DELETE', 'base/user_contacts', contact)).toMatchObject({ status: 0 })
  expect(await call(1, 'DELETE', 'base/user_contacts', contact)).toMatchObject({ status: 1 })
  expect(await call(2, 'GET', 'base/documents/1')).toMatchObject({ status: 0 })
})

test('a driver has a plan and vehicles for no service but his own', async () => {
  const { world, call } = platform()
  // Service 9 becomes his only one, so service 1 must be answered with 'N' in both calls.
  driverWithId(world, 1).work.services = [9]
  const standing = async (service: number) => [
    await call(1, 'GET', 'driver/check_eligibility', { service_type: service, driver_id: 1 }),
    await call(1, 'GET', `driver/vehicle_types/1/${service}`),
  ]
  const answers = (is_assigned: string, is_active: string) => [
    { data: { subscription: { is_assigned } } },
    { data: { vehicle_type_list: expect.arrayContaining([expect.objectContaining({ is_active })]) } },
  ]
  expect(await standing(9)).toMatchObject(answers('Y', 'Y'))
  expect(await standing(1)).toMatchObject(answers('N', 'N'))
})

test.each([1, 2])('the home of driver %i says what his ratings say', async caller => {
  const { call } = platform()
  const home = await call(caller, 'GET', 'driver/dashboard', { service_type_id: 1 })
  const ratings = await call(caller, 'GET', 'driver/ratings', { service_type: 1 })
  // Both figures come from separate calls, so this guards against the home and the ratings working
  // them out differently.
  const { avg_rating, total_ratings } = (ratings as { data: Record<string, number> }).data
  expect(home).toMatchObject({ data: { profile_section: { average_rating: avg_rating } } })
  // Only driver 1 has earlier jobs.
  expect(total_ratings === 0).toBe(caller !== 1)
})
