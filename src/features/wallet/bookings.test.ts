/*
 * Checks how a booking gets its result from the step's own answer or, when that is lost, from a
 * faked wallet history. A test sets up the history, passes book a step that may change it, then
 * acts as the driver who is told and looks again. The record between these calls lives in the
 * session store, so it is emptied before each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import {
  PAYMENT_STATUS_FAILED as FAILED,
  type PaymentStatus,
  PAYMENT_STATUS_PENDING as PENDING,
  PAYMENT_STATUS_SUCCESS as SUCCESS,
} from '#/config/codes/Constants'
import { WalletPaymentType } from '#/config/codes/paymentCodes'
import { setSessionField, store } from '#/core/store/store'
import { NoAnswer } from '#/features/payments/paymentService'
import { answerByPath, refused } from '#/testing/answerByPath'
import { book, findUntoldBooking, noteBookingTold } from './bookings'

const charge = { type: WalletPaymentType.TopUpCash, amount: 8.2 }
const cashTopUp = { ...charge, isCash: true }
const withdrawal = { ...charge, type: WalletPaymentType.Withdraw, isCash: true }

const entry = (status: string, fields: object = {}) => ({
  txn_number: 2,
  amount: 8.2,
  topup_date: Math.floor(Date.now() / 1000),
  status,
  ...fields,
})

/** A history that begins with a top-up of the same amount, paid a moment ago. Gives the way to put entries on top. */
function startHistory() {
  // This entry fits the charge in amount, date and letter. Only its number, noted before the step
  // runs, keeps it from being taken for the new booking.
  const older = entry('C', { txn_number: 1 })
  let page: object = { wallet_activities: [older] }
  answerByPath({ history: () => page })
  return (entries: object[] | undefined) => {
    page = entries ? { wallet_activities: [...entries, older] } : refused(1)
  }
}

beforeEach(() => {
  store.dispatch(setSessionField('user', { id: 8 }))
  store.dispatch(setSessionField('watched_booking', undefined))
  // The real timer is taken before the stub replaces it; otherwise the stub would call itself.
  // Only the 5000 ms pause between looks is shortened.
  const { setTimeout } = window
  // The time that a bank is given is over at once.
  vi.stubGlobal('setTimeout', (then: () => void, delay = 0) => setTimeout(then, delay === 5000 ? 0 : delay))
})

afterEach(() => {
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
})

// A row without a fitting entry ends as failed after three looks: 8.21 is 821 hundredths against
// 820, and D is not the letter of a cash top-up. An announced charge stays undecided through all
// looks, hence pending.
test.each([
  ['a charge that was credited', charge, () => [entry('C')], SUCCESS],
  ['a charge that never arrived', charge, () => [], FAILED],
  ['a charge that was only announced', charge, () => [entry('P')], PENDING],
  ['a charge beside other money', charge, () => [entry('C', { amount: 8.21 }), entry('D')], FAILED],
  ['a charge beside the same amount of another day', charge, () => [entry('C', { topup_date: 5 })], FAILED],
  ['a request for cash that was taken', cashTopUp, () => [entry('P')], PENDING],
  ['a withdrawal that was taken', withdrawal, () => [entry('P')], PENDING],
  ['a withdrawal beside a credit', withdrawal, () => [entry('C')], FAILED],
])('the history settles the lost reply of %s', async (_, booking, entries, paymentStatus) => {
  const enter = startHistory()
  const result = await book(booking, async () => {
    // The entries must appear inside the step: book reads the known numbers before it, and would
    // count earlier ones as old.
    enter(entries())
    throw new NoAnswer()
  })
  expect(result).toMatchObject({ type: booking.type, amount: 8.2, paymentStatus })
  noteBookingTold()
  expect(await findUntoldBooking()).toBeUndefined()
})

test('what nobody knows is neither failed nor requested, and is told when the history is back', async () => {
  const enter = startHistory()
  const result = await book(withdrawal, async () => {
    enter(undefined)
    throw new NoAnswer()
  })
  // A doubtful result drops isCash, though the withdrawal has it. The entry found later settles
  // the doubt, so isCash is back.
  expect(result).toMatchObject({ paymentStatus: PENDING, isCash: false })
  noteBookingTold()
  enter([entry('P')])
  expect(await findUntoldBooking()).toEqual({ ...withdrawal, paymentStatus: PENDING })
})

test('a charge that was called failed and is paid later is news, to its own driver only', async () => {
  const enter = startHistory()
  // A failure is kept as doubtful, so telling the driver clears only the news and the record is
  // still watched.
  await book(charge, () => Promise.resolve<PaymentStatus>(FAILED))
  noteBookingTold()
  enter([entry('P')])
  expect(await findUntoldBooking()).toBeUndefined()
  enter([entry('C')])
  store.dispatch(setSessionField('user', { id: 9 }))
  // Driver 9 gets nothing, but the record stays for driver 8.
  expect(await findUntoldBooking()).toBeUndefined()
  store.dispatch(setSessionField('user', { id: 8 }))
  expect(await findUntoldBooking()).toEqual({ ...charge, paymentStatus: SUCCESS })
})

test('a second try that is paid is not taken for the first as well', async () => {
  const enter = startHistory()
  await book(charge, () => Promise.resolve<PaymentStatus>(FAILED))
  noteBookingTold()
  // The second run replaces the first record, so entry 2 has no older booking left to match.
  await book(charge, () => Promise.resolve<PaymentStatus>(SUCCESS))
  enter([entry('C')])
  noteBookingTold()
  expect(await findUntoldBooking()).toBeUndefined()
})

test('whoever comes back while his money is on its way hears of that, and pays once', async () => {
  startHistory()
  let answer = (_: PaymentStatus) => {}
  const first = book(charge, () => new Promise<PaymentStatus>(resolve => (answer = resolve)))
  // The record is stored just before the step is called, so once it is there, answer holds the
  // real resolve.
  await expect.poll(() => store.getState().session.watched_booking).toBeDefined()
  const news = findUntoldBooking()
  const again = vi.fn(() => Promise.resolve<PaymentStatus>(SUCCESS))
  // The amount differs, but the type is the same, so this call waits and returns the first result
  // of 8.2 without running its own step.
  const second = book({ ...charge, amount: 5 }, again)
  answer(SUCCESS)
  for (const result of [first, second, news])
    expect(await result).toMatchObject({ amount: 8.2, paymentStatus: SUCCESS })
  expect(again).not.toHaveBeenCalled()
})
