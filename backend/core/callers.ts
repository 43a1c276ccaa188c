import { companyIn } from './company.ts'
import type { Driver } from './drivers.ts'
import { type ApiRequest, problem, type Reply } from './http.ts'
import { signInsIn } from './signIns.ts'
import type { World } from './World.ts'

/** The application multiplies the time by the same number. */
const TIME_FACTOR = 3
/** In milliseconds. The clocks of phones are not exact. */
const MOST_APART = 15 * 60_000

/** The time is split into two parts between random digits, and its second part comes first. */
function isOfNow(validation: unknown): boolean {
  const [, later, earlier] = /^\d{9}(\d{7})\d{9}(\d{6})\d{9}$/.exec(String(validation)) ?? []
  return Math.abs(Number(`${earlier}${later}`) / TIME_FACTOR - Date.now()) < MOST_APART
}

function isRecord(text: unknown): boolean {
  try {
    const value: unknown = JSON.parse(String(text))
    return Object(value) === value
  } catch {
    return false
  }
}

/** Refuses a call that does not come from the company's application. Returns nothing if all is well. */
export function faultOf(world: World, headers: ApiRequest['headers']): Reply | undefined {
  const company = companyIn(world)
  if (!company.apiKeys.includes(String(headers.apikey))) return problem(401, 'Unknown apikey')
  if (!isOfNow(headers.validation)) return problem(400, 'Wrong validation')
  const spoilt = ['device_info', 'app_info'].find(name => !isRecord(headers[name]))
  return spoilt ? problem(400, `${spoilt} is no record`) : undefined
}

/** The driver to whom the call's token belongs, or the reason why the call is refused. */
export function driverOf(
  world: World,
  { headers, params }: ApiRequest,
  isAboutRider = false,
): Driver | Reply {
  const signIns = signInsIn(world)
  const driver = signIns.tokens.get(headers.authorization ?? '')
  if (!driver) return problem(401, 'Nobody is signed in with this token')
  const named = [headers.user_id, params.driver_id, isAboutRider ? undefined : params.user_id].filter(
    id => id !== undefined,
  )
  const isOwn = named.every(id => String(id) === String(driver.user.id))
  return isOwn ? driver : problem(403, 'This belongs to another driver')
}
