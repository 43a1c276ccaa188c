import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { getDefautDriverConfig } from '#/config/company/getDefautDriverConfig'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { store } from '#/core/store/store'
import { answerByPath, refused } from '#/testing/answerByPath'
import { button, enter, field, toast } from '#/testing/controls'
import { openRoutes } from '#/testing/openRoutes'
import { startSession } from '#/testing/session'
import { mountSignIn } from '#/testing/signInScreens'

const phone = { dial_code: '+1', phone_no: '5550100' }
const phoneNumber = '+15550100'
const code = 'Enter the 4-digit code sent to you at'
const session = () => store.getState().session

/** Returns the routes that are open at the moment when `onVerified` is called. */
const onVerified = vi.fn(openRoutes)

async function open(otpModel: RouteParams['OtpVerification']['model']['otpModel'] = {}) {
  await mountSignIn()
  NavigationService.navigate('OtpVerification', { model: { ...phone, otpModel, onVerified } })
  await expect.element(field(code)).toBeVisible()
}

async function reopen(otpModel?: RouteParams['OtpVerification']['model']['otpModel']) {
  NavigationService.goBack()
  NavigationService.navigate('OtpVerification', { model: { ...phone, otpModel, onVerified } })
  await expect.element(field(code)).toBeVisible()
}

/** All clocks are replaced together. If one of them stood still, the phone's clock would count as set by hand. */
const useFakeClock = () =>
  vi.useFakeTimers({
    toFake: ['Date', 'performance', 'setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'],
  })

/** Lets seconds pass. A few more moments pass whenever a test waits for something. */
const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000)

beforeEach(() => {
  startSession()
  onVerified.mockClear()
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

test('an accepted code closes the screen first, then calls `onVerified`', async () => {
  const { sent } = answerByPath({ verify_otp: {} })
  startSession({
    loginAttempts: [{ phoneNumber, attempts: 3 }],
    resendAttempts: [{ phoneNumber, attempts: 1 }],
  })
  await open()
  await expect.element(page.getByText('+1 ***0100')).toBeVisible()
  await field(code).fill('1234')
  await button('VERIFY').click()
  await expect.poll(() => onVerified.mock.results).toEqual([{ type: 'return', value: ['IntroScreen'] }])
  expect(sent('verify_otp')).toEqual([{ dial_code: '+1', phone_number: '5550100', otp: '1234' }])
  expect(session()).toMatchObject({ loginAttempts: [], resendAttempts: [] })
})

test.each(['', '123', '12a4'])('"%s" is not a whole code yet', async text => {
  const { sent } = answerByPath({})
  await open()
  await enter(code, text)
  await expect.element(button('VERIFY')).toBeDisabled()
  expect(sent('verify_otp')).toEqual([])
})

test('after four wrong codes the fifth try blocks the number, whatever its code', async () => {
  const answers: Record<string, object> = { verify_otp: refused(1004) }
  const { sent } = answerByPath(answers)
  await open()
  for (const attempts of [1, 2, 3, 4]) {
    await enter(code, '1111')
    await expect.poll(() => session().loginAttempts).toEqual([{ phoneNumber, attempts }])
  }
  await expect.element(toast).toHaveTextContent('You entered an invalid otp')

  answers.verify_otp = {}
  await enter(code, '1234')
  await expect.element(toast).toHaveTextContent('You have exceeded max otp attempts')
  await enter(code, '1234')
  await expect.element(toast).toHaveTextContent(/maximum attempts please try after 0[45]:\d\d/)
  expect(sent('verify_otp')).toHaveLength(4)
  expect(onVerified).not.toHaveBeenCalled()
})

test('a check that fails for another reason does not count as a wrong code', async () => {
  answerByPath({})
  await open()
  await enter(code, '1234')
  await expect.element(toast).toHaveTextContent('Something went wrong')
  expect(session().loginAttempts).toEqual([])
  answerByPath({ verify_otp: {} })
  await enter(code, '1234')
  await expect.poll(() => onVerified.mock.calls).toHaveLength(1)
})

test('a code can be sent again after a wait, twice for a number', async () => {
  useFakeClock()
  const { sent } = answerByPath({ send_otp: {} })
  await open()
  await expect.element(page.getByText('Resend code in 00:45')).toBeVisible()
  await pass(35)
  await expect.element(page.getByText(/Resend code in 00:(10|0\d)/)).toBeVisible()
  await pass(10)
  await button('RESEND(2)').click()
  await expect.element(page.getByText('Resend code in 00:45')).toBeVisible()
  await pass(45)
  await expect.element(button('RESEND(1)')).toBeVisible()
  await button('RESEND(1)').click()
  await expect.poll(() => sent('send_otp')).toHaveLength(2)

  const expectNothingOffered = async () => {
    await expect.element(button('VERIFY')).toBeVisible()
    await expect.element(page.getByText(/resend/i)).not.toBeInTheDocument()
  }
  await expectNothingOffered()
  await reopen()
  await pass(45)
  await expectNothingOffered()
})

test('too many resends block the number for the time that the company sets', async () => {
  useFakeClock()
  const { sent } = answerByPath({ send_otp: {} })
  const company_config = getDefautDriverConfig()
  Object.assign(company_config.signup_config, { max_attempt: 1, resend_block_min: 1 })
  startSession({ company_config })
  const otpModel = { otp_attempt: { max_attempt: 5, resend_timeout: 10 } }
  await open(otpModel)
  await pass(10)
  await button('RESEND(5)').click()
  await expect
    .element(page.getByText(/maximum resend attempts please try after (01:00|00:5\d)/))
    .toBeVisible()
  await expect.element(page.getByText('Resend code in 00:10')).toBeVisible()
  await pass(10)
  await expect.element(button('RESEND(4)')).toBeVisible()
  await button('RESEND(4)').click()
  await expect.element(toast).toHaveTextContent(/try after 00:(50|4\d)/)
  expect(sent('send_otp')).toHaveLength(1)

  await reopen(otpModel)
  await expect.element(page.getByText(/maximum resend attempts/).first()).toBeVisible()
  await pass(50)
  await expect.element(button('RESEND(5)')).toBeVisible()
  expect(session().resendAttempts).toEqual([])
})

test('the code from the text message is filled in, and is checked once the driver has seen it', async () => {
  useFakeClock()
  const { sent } = answerByPath({ verify_otp: {} })
  vi.stubGlobal('OTPCredential', class {})
  const message = { id: '', type: 'otp', code: '4321' }
  const read = vi.spyOn(navigator.credentials, 'get').mockResolvedValue(message)
  await open()
  await expect.element(field(code)).toHaveValue('4321')
  await pass(0.3)
  expect(sent('verify_otp')).toEqual([])
  await pass(0.5)
  await expect.poll(() => onVerified.mock.calls).toHaveLength(1)
  expect(sent('verify_otp')).toMatchObject([{ otp: '4321' }])
  expect(read.mock.lastCall?.[0]?.signal?.aborted).toBe(true)
})
