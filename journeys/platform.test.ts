/*
 * Calls the platform directly with HTTP requests instead of through screens, and checks which it
 * accepts and which it refuses. Each journey builds `ask` from the phone's request context, takes
 * a driver from the desk and compares the `refused` field of the replies, where undefined means
 * success. The calls run strictly one after another, because a login, a token or an accepted step
 * changes what the next call may do. Tables hold the cases, so a new one is a row at the right
 * place in that order.
 */
import { expect, journey } from './journey'
import { caller, device, openSession } from './platformCalls'

journey('the platform asks for a proof, and shows a driver only his data', async ({ phone, desk }) => {
  const ask = caller(phone.request)
  const { dial_code, phone_number, password } = await desk.driver('ready')
  const data = { dial_code, phone_number, password, user_type: 2 }
  const tokenOf = (user_id: number) => ask('POST', 'v3.2/auth/token', { data: { user_id } })
  const setPassword = (user_id: number) =>
    ask('POST', 'v3.2/auth/set_password', { data: { user_id, password: 'stolen#1' } })

  const checked = await ask('POST', 'v3.2/auth/check_phone', { data })
  expect(JSON.stringify(checked)).not.toContain(password)
  const { id } = checked.answer
  // The right id alone earns no token: without a login before it, the call is refused.
  expect(await tokenOf(id)).toMatchObject({ refused: 1004 })
  for (const each of [id, (await desk.driver('no password yet')).id])
    expect(await setPassword(each)).toMatchObject({ refused: 1004 })

  expect((await ask('POST', 'v3.2/auth/login', { data: { ...data, ...device } })).answer.user.id).toBe(id)
  // The login counts for the driver who made it and no other, so the neighbouring id is refused.
  // The next lines show that it is good for one token: the first request gets it, the second is
  // refused again.
  expect(await tokenOf(id + 1)).toMatchObject({ refused: 1004 })
  const { type, token } = (await tokenOf(id)).answer.token_detail
  expect(await tokenOf(id)).toMatchObject({ refused: 1004 })
  expect(await setPassword(id)).toMatchObject({ refused: 1004 })

  const headers = { authorization: `${type} ${token}` }
  // The first row succeeds with the same headers that the later rows alter, so each refusal there
  // comes from the one thing that differs. `ask` spreads these headers over its defaults, which is
  // how `apikey` and `validation` get replaced.
  const refusals = [
    [`v3.2/auth/user/${id}`, headers, undefined],
    [`v3.2/auth/user/${id}`, {}, 401],
    [`v3.2/auth/user/${id}`, { ...headers, apikey: 'unknown' }, 401],
    [`v3.2/auth/user/${id}`, { ...headers, validation: '1'.repeat(40) }, 400],
    [`v3.2/auth/user/${id + 1}`, headers, 403],
    [`v3.2/driver/active_trip?driver_id=${id + 1}`, headers, 403],
    ['v3.2/base/languages', headers, 400],
  ] as const
  for (const [path, given, refused] of refusals)
    expect(await ask('GET', path, { headers: given }), path).toMatchObject({ refused })

  await ask('POST', 'v3.2/auth/logout', { headers, data: { user_id: id } })
  // These headers passed in the first row above, so the 401 is the work of the logout.
  expect(await ask('GET', `v3.2/auth/user/${id}`, { headers })).toMatchObject({ refused: 401 })
})

journey('the platform refuses steps that the driver cannot take', async ({ phone, desk }) => {
  const ask = caller(phone.request)
  const driver = await desk.driver('no vehicle')
  const headers = (await openSession(ask, driver)).headers
  const own = { driver_id: driver.id, user_id: driver.id }
  const queue = { ...own, queue_id: 1, company_id: 900, vehicle_type_id: 1 }
  const place = { type: 3, location: 'At sea', latitude: 0, longitude: 0 }
  // The order matters: the same `queue` is refused before the driver is online and accepted after
  // the call with service '7'. 'refused' is the word `caller` puts in when a reply has no error
  // code of its own.
  const calls = [
    ['driver/change_status', { ...own, status: 1, service_type_id: '1,7' }, 5002],
    ['driver/change_status', { ...own, status: 1, service_type_id: '3' }, 'refused'],
    ['queue/enter', queue, 'refused'],
    ['driver/change_status', { ...own, status: 1, service_type_id: '7' }, undefined],
    ['queue/enter', queue, undefined],
    ['queue/enter', { ...queue, vehicle_type_id: 4 }, 'refused'],
    ['queue/enter', { ...queue, company_id: 901 }, 404],
    ['driver/update_hours', { ...own, hours: 50, date: '2026-01-31' }, undefined],
    ['driver/update_hours', { ...own, hours: 20, date: '2026-01-31' }, undefined],
    ['driver/update_hours', { ...own, hours: 20, date: 'today' }, 400],
    ['driver/update_hours', { driver_id: driver.id + 1, hours: 20, date: '2026-01-31' }, 403],
    ['passenger/locations', { ...own, ...place }, undefined],
    ['passenger/locations', { ...place, user_id: driver.id + 1 }, 403],
  ] as const
  for (const [path, data, refused] of calls)
    expect(await ask('POST', `v3.2/${path}`, { headers, data }), path).toMatchObject({ refused })
  // Refused calls have left no trace. The hours of one date add up, 50 + 20 = 70, and the two
  // refused calls with 20 hours are not in the sum.
  expect(await desk.driver('no vehicle')).toMatchObject({
    online: ['Food'],
    queue: 'Central Station',
    hours: { '2026-01-31': 70 },
  })
})
