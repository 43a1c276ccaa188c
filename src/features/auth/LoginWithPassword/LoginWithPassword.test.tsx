/*
 * Runs the sign-in from the phone number to the home, with a password, with a code alone, and by
 * way of a new password. answerByPath plays the server and records what was sent, so a test can
 * compare the requests as well as the open routes and the store. A number is looked up first, and
 * its record decides whether a password or a code is asked for next. Later tests reload the app in
 * the middle of this path or move the clock, to see what is remembered and for how long.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { NavigationService } from '#/core/navigation/NavigationService'
import { setTripField, store } from '#/core/store/store'
import { AwsUtils } from '#/platform/AwsUtils'
import { answerByPath, refused } from '#/testing/answerByPath'
import { button, enter, field, toast } from '#/testing/controls'
import { openRoutes } from '#/testing/openRoutes'
import { startSession } from '#/testing/session'
import { mountSignIn, reloadSignIn } from '#/testing/signInScreens'

/**
 * A password that is not empty says that the driver has one. With an empty text he is sent to
 * prove his number and choose one.
 */
const known = { id: 7, first_name: 'Ada', is_active: 1, is_blocked: 0, password: '*' }
/**
 * Language 2 matches the session that beforeEach starts, so signing in has nothing to correct. The
 * password is here to show that it does not end up in the session.
 */
const account = { id: 7, company_id: 900, first_name: 'Ada', language: 2, operator_id: 1, password: 'hash' }
const signIn = {
  check_phone: known,
  'auth/login': { user: account },
  'base/company/': { company_details: { company_id: 900, company_uuid: 'key' } },
  'auth/token': { token_detail: { type: 'Token', token: 'abc' } },
  'auth/user': { user: account },
  send_otp: {},
  verify_otp: {},
  set_password: {},
}

const number = field('Mobile Number')
const password = field('Password')
/**
 * A function, so that each use reads the store as it is at that moment.
 */
const session = () => store.getState().session

async function open() {
  await mountSignIn()
  NavigationService.navigate('LoginWithPassword')
}

/**
 * Unlike fill, enter also submits: the tests that use it go on without pressing CONTINUE.
 */
const enterNumber = (text = '5550100') => enter('Mobile Number', text)
const enterPassword = (text: string) => enter('Password', text)
const enterCode = () => enter('Enter the 4-digit code sent to you at', '1234')

beforeEach(() => startSession({ language_id: '2' }))
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

// The inactive driver is blocked as well, which shows that inactivity is reported first. Refusal
// 1001 has a text of the app's own, while the unknown code 77 shows the text that the server sent.
test.each([
  ['an empty record', {}, 'User not exists'],
  ['an inactive driver', { ...known, is_active: 0, is_blocked: 1 }, /account is inactive/],
  ['a blocked driver', { ...known, is_blocked: 1 }, /account is blocked/],
  ['a blocked driver whose flag is a text', { ...known, is_blocked: '1' }, /account is blocked/],
  ['a number that the server does not know', refused(1001), 'User does not exist!'],
  ['a failure without a text of its own', refused(77, 'Try later'), 'Try later'],
])('for %s no password is asked', async (_name, check_phone, text) => {
  answerByPath({ check_phone })
  await open()
  await enterNumber()
  await expect.element(toast).toHaveTextContent(text)
  await expect.element(password).not.toBeInTheDocument()
})

// The entries fail one after another: empty, too short with five digits, then a forbidden first
// digit. The last has seven digits, so that it passes the check of the length and reaches that of
// the first digit.
test('a number is checked on the phone before the server is asked', async () => {
  const { sent } = answerByPath(signIn)
  vi.spyOn(EditionConfig, 'limit_first_char_mobile_number', 'get').mockReturnValue(true)
  vi.spyOn(EditionConfig, 'limit_first_char_mobile_number_array', 'get').mockReturnValue(['0'])
  await open()
  await button('CONTINUE').click()
  await expect.element(number).toHaveAccessibleDescription('Please enter mobile number')
  await enterNumber('12345')
  await expect.element(number).toHaveAccessibleDescription('Please enter valid mobile number')
  await enterNumber('0123456')
  await expect.element(toast).toHaveTextContent('Mobile number should not starts with 0')
  expect(sent('v3.2')).toEqual([])
})

// The button is read once at the end. With expect.element the check would be repeated until the
// button was enabled, and a delay would go unnoticed.
test('a password that the browser fills in at once can be sent at once', async () => {
  answerByPath(signIn)
  await open()
  await number.fill('5550100')
  await button('CONTINUE').click()
  await password.fill('drive#1234')
  // Not a moment later, when the guard against a double press is over.
  expect(button('CONTINUE').element()).toBeEnabled()
})

test('a password opens the home and leaves the driver in the session', async () => {
  const { sent } = answerByPath(signIn)
  startSession({
    language_id: '2',
    fcmToken: 'push',
    loginAttempts: [{ phoneNumber: '+15550100', attempts: 3 }],
    registrationData: { screen: 'AddVehicle' },
  })
  await open()
  await enterNumber()
  await enterPassword('secret#1')
  // The session is compared only after the home has opened, when signing in has filled it.
  await expect.poll(openRoutes).toEqual(['Home'])

  // The push token from the session, 'push', goes out as device_id.
  expect(sent('auth/login')).toEqual([
    {
      dial_code: '+1',
      phone_number: '5550100',
      password: 'secret#1',
      device_id: 'push',
      device_info: '{}',
      device_type: 'A',
      user_type: 2,
    },
  ])
  // The token is joined from the type and the token of the answer, 'Token' and 'abc'. The three
  // earlier wrong attempts and the unfinished registration are gone.
  expect(session()).toMatchObject({
    is_logged_in: true,
    token: 'Token abc',
    company: { company_uuid: 'key' },
    registrationData: {},
    loginAttempts: [],
  })
  // The comparison is exact, so a password left in the record would fail it.
  expect(session().user).toEqual({ id: 7, company_id: 900, first_name: 'Ada', language: 2, operator_id: 1 })
  // The server already knows the driver's language.
  expect(sent('auth/user')).toEqual([])
})

// The account that signs in has id 7. The trip stays if the last driver was also 7, and is emptied
// if he was 3.
test.each([
  ['finds his next trip again', 7, { id: 9, type: 1, status: 3 }],
  ['finds nothing of another driver', 3, {}],
])('after an expired session, the driver who signs in %s', async (_, last_driver_id, nextTrip) => {
  answerByPath(signIn)
  startSession({ last_driver_id })
  store.dispatch(setTripField('nextTrip', { id: 9, type: 1, status: 3 }))
  await open()
  await enterNumber()
  await enterPassword('secret#1')
  await expect.poll(openRoutes).toEqual(['Home'])
  expect(store.getState().trip.nextTrip).toEqual(nextTrip)
  expect(session()).toMatchObject({ is_logged_in: true, company: { company_uuid: 'key' } })
})

// The phone uses language 5 and the account has 2. The phone's choice wins and is sent to the
// server.
test('if the server has another language for the driver, signing in corrects it', async () => {
  const { sent } = answerByPath(signIn)
  startSession({ language_id: '5' })
  await open()
  await enterNumber()
  await enterPassword('secret#1')
  await expect.poll(openRoutes).toEqual(['Home'])
  expect(session().user).toMatchObject({ id: 7, operator_id: 1 })
  // Polled, since the request may go out after the home is already open.
  await expect.poll(() => sent('auth/user/7')).toEqual([{ language: '5' }])
})

test('the fifth wrong password blocks the number for a while; other failures do not count', async () => {
  // Only the date is replaced, so real timers still drive the screen and the polling.
  vi.useFakeTimers({ toFake: ['Date'] })
  // The table is kept in a variable because the answer to the sign-in is exchanged further down,
  // while the screen stays open.
  const answers: Record<string, object> = { ...signIn, 'auth/login': refused(1005) }
  const { sent } = answerByPath(answers)
  // One wrong code was entered before.
  startSession({ loginAttempts: [{ phoneNumber: '+15550100', attempts: 1 }] })
  await open()
  await enterNumber()
  await enterPassword('wrong')
  await expect.element(toast).toHaveTextContent('Your account is blocked')

  answers['auth/login'] = refused(1004)
  // The count starts at 1, and refusal 1005 has not raised it. Four refusals with 1004 follow, and
  // the last of them is the fifth wrong entry in all: there the stored count goes from 4 straight
  // to 6.
  for (const attempts of [2, 3, 4, 6]) {
    await enterPassword(`wrong ${attempts}`)
    await expect.poll(() => session().loginAttempts[0]?.attempts).toBe(attempts)
  }
  await expect.element(toast).toHaveTextContent('Invalid credentials!')
  await enterPassword('secret#1')
  await expect.element(toast).toHaveTextContent(/maximum attempts please try after 0[45]:\d\d/)
  // One refusal with 1005 and four with 1004 make five. The entry after them was stopped on the
  // phone.
  expect(sent('auth/login')).toHaveLength(5)

  // 300,000 milliseconds are the five minutes of the block. Once they are over, a wrong password
  // counts from 1 again.
  vi.setSystemTime(Date.now() + 300_000)
  await enterPassword('wrong again')
  await expect.poll(() => session().loginAttempts).toEqual([{ phoneNumber: '+15550100', attempts: 1 }])
})

// The end of the block lies a minute ahead, so it still holds while the test runs.
test('a number that was blocked earlier is not even looked up', async () => {
  const { sent } = answerByPath(signIn)
  startSession({
    loginAttempts: [{ phoneNumber: '+15550100', attempts: 6, willBeUnblockedAt: Date.now() + 60_000 }],
  })
  await open()
  await enterNumber()
  await expect.element(toast).toHaveTextContent('maximum attempts')
  expect(sent('check_phone')).toEqual([])
})

test('another number, or the same one in another country, is looked up again', async () => {
  const { sent } = answerByPath(signIn)
  await open()
  await enterNumber()
  await password.fill('secret#1')
  // Changing the number without submitting it is enough to take the password field away, because
  // the password belonged to the number looked up before.
  await number.fill('5550101')
  await expect.element(password).not.toBeInTheDocument()
  await enterNumber('5550101')
  // The field comes back empty: what was typed for the first number is not carried over.
  await expect.element(password).toHaveValue('')

  await button('Select Country / Region +1').click()
  await button(/Afghanistan/).click()
  await expect.element(button('Select Country / Region +93')).toBeVisible()
  await expect.element(password).not.toBeInTheDocument()
  await enterNumber('5550101')
  await expect.element(password).toBeVisible()
  // The third look-up repeats the digits of the second, but under +93 they are another number.
  expect(sent('check_phone').map(phone => phone.dial_code + phone.phone_number)).toEqual([
    '+15550100',
    '+15550101',
    '+935550101',
  ])
  expect(session().default_country?.shortName).toBe('AF')
})

test('where no passwords are used, a code opens the home', async () => {
  vi.spyOn(EditionConfig, 'loginWithOTPOnly', 'get').mockReturnValue(true)
  const { sent } = answerByPath(signIn)
  await open()
  await enterNumber()
  await enterCode()
  await expect.poll(openRoutes).toEqual(['Home'])
  expect(session()).toMatchObject({ is_logged_in: true, token: 'Token abc', user: { id: 7 } })
  expect(session().user).not.toHaveProperty('password')
  // After the code is accepted, the token is requested with the id from the look-up.
  expect(sent('auth/token')).toEqual([{ user_id: 7 }])
  // This session has no push token, so 'no-push-token' is sent in its place. Other requests to the
  // same path are allowed.
  await expect
    .poll(() => sent('auth/user/7'))
    .toContainEqual({
      language: '2',
      device_id: 'no-push-token',
      device_info: '{}',
      device_type: 'A',
      user_type: 2,
    })
})

// The second entry has spaces around it and still matches, and the password is sent without them.
test('a driver without a password proves his number, chooses one and finds it filled in', async () => {
  const { sent } = answerByPath({ ...signIn, check_phone: { ...known, password: '' } })
  await open()
  await enterNumber()
  await enterCode()
  await field('New password').fill('secret#1')
  await field('Confirm password').fill(' secret#1 ')
  await button('RESET').click()
  await expect.poll(openRoutes).toEqual(['IntroScreen', 'LoginWithPassword'])
  await expect.element(password).toHaveValue('secret#1')
  expect(sent('set_password')).toEqual([{ user_id: 7, password: 'secret#1' }])
  // Now that a password has been chosen, the button opens the screen for a forgotten one.
  await button('FORGOT PASSWORD').click()
  await expect.poll(openRoutes).toEqual(['IntroScreen', 'LoginWithPassword', 'ForgotPassword'])
})

// The new password travels back through onPasswordSet and replaces 'wrong' in the field. Both
// screens above the sign-in have closed by then.
test('a forgotten password is replaced, also in the field of the sign-in', async () => {
  const { sent } = answerByPath(signIn)
  await open()
  await enterNumber()
  await password.fill('wrong')
  await button('FORGOT PASSWORD').click()
  await expect.poll(openRoutes).toEqual(['IntroScreen', 'LoginWithPassword', 'ForgotPassword'])
  await button('CONTINUE').click()
  await enterCode()
  await field('New password').fill('secret#1')
  await enter('Confirm password', 'secret#1')
  await expect.poll(openRoutes).toEqual(['IntroScreen', 'LoginWithPassword'])
  await expect.element(password).toHaveValue('secret#1')
  expect(sent('set_password')).toEqual([{ user_id: 7, password: 'secret#1' }])
})

/**
 * Each row holds the end of the test's name, whether codes alone are used, the record found for
 * the number, and the routes open at the end.
 */
const waysByCode = [
  ['signs in by code alone', true, known, ['Home']],
  ['has no password yet', false, { ...known, password: '' }, ['IntroScreen', 'LoginWithPassword']],
  ['has forgotten his password', false, known, ['IntroScreen', 'LoginWithPassword']],
] as const

async function askForCode(isCodeOnly: boolean, check_phone: object) {
  vi.spyOn(EditionConfig, 'loginWithOTPOnly', 'get').mockReturnValue(isCodeOnly)
  const server = answerByPath({ ...signIn, check_phone })
  await open()
  await enterNumber()
  // Compared by identity: a row for a forgotten password must pass known itself. A copy with equal
  // fields would skip these two presses, and no code would be asked for.
  if (!isCodeOnly && check_phone === known) {
    await button('FORGOT PASSWORD').click()
    await button('CONTINUE').click()
  }
  await expect.element(button('VERIFY')).toBeVisible()
  return server
}

test.each(waysByCode)(
  'a driver who %s goes on after each reload where he was, and gets no further code',
  async (_, isCodeOnly, check_phone, end) => {
    // If only one of the clocks moved, the phone's clock would count as set by hand, and the wait would last its full
    // 45 seconds.
    vi.useFakeTimers({ toFake: ['Date', 'performance'] })
    const { sent } = await askForCode(isCodeOnly, check_phone)
    // The full wait of 45 seconds passes, and a second code can be requested. Another 30 seconds
    // later about 15 are left, so the countdown must read 00:1x even after the reload.
    vi.advanceTimersByTime(45_000)
    await button('RESEND(2)').click()
    await expect.element(page.getByText(/Resend code in/)).toBeVisible()
    vi.advanceTimersByTime(30_000)
    await reloadSignIn()
    await expect.element(page.getByText(/Resend code in 00:1\d/)).toBeVisible()
    await enterCode()
    // With codes alone the home opens directly. The other two ways lead to the new password, and
    // that step has to survive a reload too.
    if (!isCodeOnly) {
      await expect.element(field('New password')).toBeVisible()
      await reloadSignIn()
      await field('New password').fill('secret#1')
      await enter('Confirm password', 'secret#1')
    }
    await expect.poll(openRoutes).toEqual(end)
    // The first code and the one resent make two. Neither reload has asked for another.
    expect(sent('send_otp')).toHaveLength(2)
  },
)

// Going back gives up the code step, and after eleven minutes it is no longer restored. Either way
// the reload ends at the sign-in, which still knows the number.
test.each([
  ['went back', async () => button('Back').click()],
  ['was away for long', async () => void vi.setSystemTime(Date.now() + 11 * 60_000)],
])('a driver who %s finds his number filled in, and gets a new code', async (_, leave) => {
  vi.useFakeTimers({ toFake: ['Date'] })
  const { sent } = await askForCode(true, known)
  await leave()
  await reloadSignIn()
  await expect.element(number).toHaveValue('5550100')
  expect(openRoutes()).toEqual(['IntroScreen', 'LoginWithPassword'])
  await button('CONTINUE').click()
  // The first code was sent before leaving, so the second request comes from pressing CONTINUE
  // again.
  await expect.poll(() => sent('send_otp')).toHaveLength(2)
})

// Nothing is typed or pressed here. The number that the phone reports fills the field without its
// prefix, and the look-up follows on its own.
test("the phone's own number is filled in and looked up by itself", async () => {
  vi.spyOn(AwsUtils, 'requestPhoneNumbers').mockResolvedValue({ phone_number: '+447400123456' })
  const { sent } = answerByPath(signIn)
  await open()
  await expect.element(password).toBeVisible()
  await expect.element(number).toHaveValue('7400123456')
  expect(sent('check_phone')).toEqual([{ phone_number: '7400123456', dial_code: '+1', user_type: 2 }])
})
