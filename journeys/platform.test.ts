import type { APIRequestContext } from 'playwright'
import { getEncryptedTimeStamp } from '../src/config/getEncryptedTimeStamp'
import { expect, journey } from './journey'

type Call = { headers?: Record<string, string>; data?: Record<string, unknown> }

/** Calls the platform as the application does, and tells the status and the code with which it refuses. */
const caller =
  (request: APIRequestContext) =>
  async (method: string, path: string, call: Call = {}) => {
    const { headers, data } = call
    const response = await request.fetch(`/api/${path}`, {
      method,
      data,
      headers: {
        apikey: '',
        validation: getEncryptedTimeStamp(),
        device_info: '{}',
        app_info: '{}',
        ...headers,
      },
    })
    const { error_code, data: answer } = await response.json()
    return { refused: response.ok() ? error_code : response.status(), answer }
  }

journey('the platform lets nobody in without a proof, and nobody see others', async ({ phone, desk }) => {
  const ask = caller(phone.request)
  const { dial_code, phone_number, password } = await desk.driver('ready')
  const data = { dial_code, phone_number, password, user_type: 2 }
  const device = { device_id: '', device_info: '{}', device_type: 'A' }
  const tokenOf = (user_id: number) => ask('POST', 'v3.2/auth/token', { data: { user_id } })
  const setPassword = (user_id: number) =>
    ask('POST', 'v3.2/auth/set_password', { data: { user_id, password: 'stolen#1' } })

  const checked = await ask('POST', 'v3.2/auth/check_phone', { data })
  expect(JSON.stringify(checked)).not.toContain(password)
  const { id } = checked.answer
  expect(await tokenOf(id)).toMatchObject({ refused: 1004 })
  expect(await setPassword(id)).toMatchObject({ refused: 1004 })

  expect((await ask('POST', 'v3.2/auth/login', { data: { ...data, ...device } })).answer.user.id).toBe(id)
  expect(await tokenOf(id + 1)).toMatchObject({ refused: 1004 })
  const { type, token } = (await tokenOf(id)).answer.token_detail
  expect(await tokenOf(id)).toMatchObject({ refused: 1004 })
  expect(await setPassword(id)).toMatchObject({ refused: 1004 })

  const headers = { authorization: `${type} ${token}` }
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
  expect(await ask('GET', `v3.2/auth/user/${id}`, { headers })).toMatchObject({ refused: 401 })
})
