import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { getCountryList } from '#/config/look/countries'
import { NavigationService } from '#/core/navigation/NavigationService'
import { store } from '#/core/store/store'
import { OtpVerification } from '#/features/auth/OtpVerification/OtpVerification'
import { NewRequestScreen } from '#/features/taxi/NewRequestScreen/NewRequestScreen'
import { readSealed } from '#/platform/sealedStorage'
import { answerByPath, lost, refused } from '#/testing/answerByPath'
import { button, enter, field, toast } from '#/testing/controls'
import { heldAnswers } from '#/testing/heldAnswers'
import { mountStack } from '#/testing/mount'
import { openRoutes } from '#/testing/openRoutes'
import { reloadPage } from '#/testing/reloadPage'
import { startSession } from '#/testing/session'
import { UpdatePhoneNumber } from './UpdatePhoneNumber'

const before = { id: 7, dial_code: '+1', phone_number: '2025550101' }
/** As a number, not a text: some servers send it so. */
const after = { ...before, phone_number: 2025550188 }
const steps = { check_password: { id: 7 }, verify_user: {}, send_otp: {}, verify_otp: {} }
const notice = page.getByRole('dialog', { name: 'Phone number changed' })

async function open() {
  startSession({
    user: before,
    is_logged_in: true,
    token: 'Bearer 7',
    default_country: getCountryList().find(({ shortName }) => shortName === 'US'),
  })
  await mountStack({ UpdatePhoneNumber, OtpVerification, NewRequestScreen }, [
    { name: 'Home' },
    { name: 'UpdatePhoneNumber' },
  ])
}

async function changeNumber(number = '2025550188') {
  await field('New Mobile Number').fill(number)
  await enter('Current Password', 'secret')
}

async function proveNumber() {
  await field('Enter the 4-digit code sent to you at').fill('1234')
  await button('VERIFY').click()
}

beforeEach(() => vi.useFakeTimers({ toFake: ['Date', 'performance', 'setInterval', 'clearInterval'] }))
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

test('a request that rings while the number changes gets no answer, and the notice of the change stays', async () => {
  const trip = { trip_id: 55, status: 1, locations: {} }
  const ring = () => {
    NavigationService.navigate('NewRequestScreen', { body: { driver_id: 7, request_time_out: 30, trip } })
    return {}
  }
  const { sent } = answerByPath({ ...steps, 'auth/user/7?': ring, 'trip/': {} })
  await open()
  await changeNumber()
  await proveNumber()
  await expect.element(notice).toBeVisible()
  expect(openRoutes()).toEqual(['Home', 'UpdatePhoneNumber'])
  await vi.advanceTimersByTimeAsync(40_000)
  expect(sent('trip/55')).toEqual([])
  await expect.element(notice).toBeVisible()
})

test.each([
  ['a success without a record', true, undefined, before],
  ['a refusal', false, refused(-1), after],
  ['lost, and the server has the new number', true, lost, after],
  ['lost, and the server has the old number', false, lost, before],
])(
  'the reply to the update is %s: the driver reads that it is changed: %s',
  async (_, isChanged, update, user) => {
    answerByPath({ ...steps, 'auth/user/7?': update, 'auth/user/7': { user } })
    await open()
    await changeNumber()
    await proveNumber()
    await expect.element(isChanged ? notice : toast).toBeVisible()
    expect(notice.elements()).toHaveLength(Number(isChanged))
    expect(store.getState().session.is_logged_in).toBe(!isChanged)
  },
)

test.each(['check_password', 'send_otp', 'verify_otp'])(
  'a job that the driver accepts before the answer to %s stays open on top, and his number is not changed',
  async path => {
    const late = heldAnswers<object>()
    const { sent } = answerByPath({ ...steps, [path]: late.ask })
    await open()
    await changeNumber()
    if (path === 'verify_otp') await proveNumber()
    await expect.poll(() => sent(path)).toHaveLength(1)
    NavigationService.reset('Home')
    NavigationService.navigate('OnTrip')
    await late.give(0, { id: 7 })
    await new Promise(requestAnimationFrame)
    expect(openRoutes()).toEqual(['Home', 'OnTrip'])
    expect(sent('auth/user/7?')).toEqual([])
  },
)

test('after a reload the driver can enter the code that he got before, and his password is stored nowhere', async () => {
  const { sent } = answerByPath({ ...steps, 'auth/user/7?': undefined, 'auth/user/7': { user: before } })
  await open()
  await changeNumber()
  await expect.element(button('VERIFY')).toBeVisible()
  expect(JSON.stringify(await readSealed('form'))).toMatch(/^(?!.*secret).*2025550188/)
  await reloadPage({ UpdatePhoneNumber, OtpVerification })
  await proveNumber()
  await expect.element(notice).toBeVisible()
  expect(sent('send_otp')).toHaveLength(1)
  expect(sent('auth/user/7')).toContainEqual({ dial_code: '+1', phone_number: '2025550188' })
})

test.each([
  ['2025550188', after, true],
  ['2025550188', before, false],
  ['2025550101', before, false],
])('if %s is taken, and by %j, an earlier change went through: %s', async (number, user, isChanged) => {
  const { sent } = answerByPath({ ...steps, verify_user: refused(402, 'Taken'), 'auth/user/7': { user } })
  await open()
  await changeNumber(number)
  await expect.element(isChanged ? notice : toast).toBeVisible()
  expect(notice.elements()).toHaveLength(Number(isChanged))
  expect(sent('send_otp')).toEqual([])
})
