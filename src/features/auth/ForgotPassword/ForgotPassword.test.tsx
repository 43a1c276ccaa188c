/*
 * Checks which company's key a password-reset code is sent under, and when no code is sent at all.
 * A test prepares the session and the server's answers, and opens the screen over the sign-in. It
 * then presses CONTINUE and reads the headers or bodies of the send_otp requests. The session has
 * to be ready before the screen opens, because the search for the sub-company starts as soon as
 * the screen mounts.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { getDefautDriverConfig } from '#/config/company/getDefautDriverConfig'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { AuthAttempt, OperationRegions } from '#/core/store/SessionRecord'
import { getLatestLocation } from '#/live/location/LocationService'
import { answerByPath } from '#/testing/answerByPath'
import { button, toast } from '#/testing/controls'
import { openRoutes } from '#/testing/openRoutes'
import { startSession } from '#/testing/session'
import { mountSignIn } from '#/testing/signInScreens'

// The spies keep the real functions, so one test can replace the position while another only
// watches that nobody asks for it.
vi.mock('#/live/location/LocationService', { spy: true })

/**
 * Equals dial_code and phone_no from open() joined together, '+1' and '5550100'. Otherwise the
 * blocked records would belong to another number.
 */
const phoneNumber = '+15550100'

async function open() {
  await mountSignIn()
  NavigationService.navigate('ForgotPassword', {
    model: { dial_code: '+1', phone_no: '5550100', user: { id: 7 } },
  })
  await expect.element(button('CONTINUE')).toBeVisible()
}

/** A square region around latitude 0, longitude 0 that reaches `side` degrees in each direction. */
const region = (company_uuid: string, type: number, side: number): OperationRegions['geofences'][number] => ({
  geoData: [
    { latitude: -side, longitude: -side },
    { latitude: -side, longitude: side },
    { latitude: side, longitude: side },
    { latitude: side, longitude: -side },
  ],
  service_type_ids: '',
  company: { company_uuid, id: company_uuid, currency: 'USD', type },
})

function startInRegions(): void {
  const company_config = getDefautDriverConfig()
  company_config.module_config.sub_company_enabled = 'Y'
  // At 3, 3 the driver is inside the first three squares and outside 'far', which ends at 1.
  // 'main' comes after 'last' in the list, yet its type 0 must keep it from being chosen.
  const geofences = [region('first', 1, 5), region('last', 2, 5), region('main', 0, 5), region('far', 1, 1)]
  startSession({ company_config, opearation_region: { geofences }, company: { company_uuid: 'own' } })
}

beforeEach(() => {
  // Calls left from an earlier test would spoil toHaveBeenCalledOnce and the list of keys.
  vi.clearAllMocks()
  startSession()
})
afterEach(() => vi.restoreAllMocks())

/** The company keys under which codes were sent. */
const keysOf = (calls: Parameters<typeof fetch>[]) =>
  calls
    .filter(([address]) => String(address).includes('send_otp'))
    .map(([, init]) => Object(init?.headers).apikey)

test.each([
  ['of the last sub-company around the driver', async () => ({ latitude: 3, longitude: 3 }), 'last'],
  ['of his own company outside all of them', async () => ({ latitude: 9, longitude: 3 }), 'own'],
  ['of his own company without a position', () => Promise.reject(new Error('No fix')), 'own'],
])('the code is sent under the key %s', async (_name, locate, key) => {
  const asked = vi.mocked(getLatestLocation).mockImplementation(locate as typeof getLatestLocation)
  startInRegions()
  answerByPath({ send_otp: {} })
  await open()
  // The position is asked for only after the settings have been awaited, so CONTINUE must not be
  // pressed before that.
  await expect.poll(() => asked).toHaveBeenCalledOnce()
  await button('CONTINUE').click()
  await expect.poll(openRoutes).toEqual(['IntroScreen', 'ForgotPassword', 'OtpVerification'])
  expect(keysOf(vi.mocked(fetch).mock.calls)).toEqual([key])
})

test('a company without sub-companies does not ask where the driver is', async () => {
  const asked = vi.mocked(getLatestLocation)
  await open()
  expect(asked).not.toHaveBeenCalled()
})

const blocked = (attempts: number): AuthAttempt[] => [
  { phoneNumber, attempts, willBeUnblockedAt: Date.now() + 60_000 },
]

// In the first row both limits are reached and the text about attempts wins, since that check runs
// first.
test.each([
  [{ loginAttempts: blocked(6), resendAttempts: blocked(5) }, 'You have reached maximum attempts'],
  [{ resendAttempts: blocked(5) }, 'You have reached maximum resend attempts'],
])('a blocked number is sent no code: %#', async (attempts, text) => {
  startSession(attempts)
  const { sent } = answerByPath({ send_otp: {} })
  await open()
  await button('CONTINUE').click()
  await expect.element(toast).toHaveTextContent(text)
  expect(sent('send_otp')).toEqual([])
})
