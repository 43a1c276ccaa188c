import type { APIRequestContext } from 'playwright'
import type { DriverRow } from '../backend/desk/driverRows'
import { mixTime } from '../src/base/mixTime'

type Call = { headers?: Record<string, string>; data?: Record<string, unknown> }

/** Calls the platform as the application does, and tells the status or the code with which it refuses. */
export const caller =
  (request: APIRequestContext) =>
  async (method: string, path: string, call: Call = {}) => {
    const { headers, data } = call
    const response = await request.fetch(`/api/${path}`, {
      method,
      data,
      headers: {
        apikey: '',
        validation: mixTime(Date.now()),
        device_info: '{}',
        app_info: '{}',
        ...headers,
      },
    })
    const { status, error_code = 'refused', data: answer } = await response.json()
    if (!response.ok()) return { refused: response.status(), answer }
    return { refused: status === 1 ? undefined : error_code, answer }
  }

export const device = { device_id: '', device_info: '{}', device_type: 'A' }

/** What the application knows of a driver once he has signed in by his password. */
export async function openSession(ask: ReturnType<typeof caller>, driver: DriverRow) {
  const { id, dial_code, phone_number, password } = driver
  const data = { dial_code, phone_number, password, user_type: 2, ...device }
  const { user } = (await ask('POST', 'v3.2/auth/login', { data })).answer
  const { type, token } = (await ask('POST', 'v3.2/auth/token', { data: { user_id: id } })).answer
    .token_detail
  return { user, headers: { authorization: `${type} ${token}` } }
}
