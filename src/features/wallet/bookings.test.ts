import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { setSessionField, store } from '#/app/core/store/store'
import {
  PAYMENT_STATUS_FAILED as FAILED,
  type PaymentStatus,
  PAYMENT_STATUS_PENDING as PENDING,
  PAYMENT_STATUS_SUCCESS as SUCCESS,
} from '#/config/codes/Constants'
import { WalletPaymentType } from '#/config/codes/paymentCodes'
import { answerByPath, refused } from '#/testing/answerByPath'
import { book, findUntoldBooking, forgetToldBooking } from './bookings'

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
  const older = entry('C', { txn_number: 1 })
  let page: object = { wallet_activities: [older] }
  answerByPath({ history: () => page })
  return (entries: object[] | undefined) => {
    page = entries ? { wallet_activities: [...entries, older] } : refused(1)
  }
}

beforeEach(() => {
  store.dispatch(setSessionField('user', { id: 8 }))
})

afterEach(() => vi.restoreAllMocks())

test.each([
  ['a charge that was credited', charge, () => [entry('C')], SUCCESS],
  ['a charge that never arrived', charge, () => [], FAILED],
  ['a charge that was only announced', charge, () => [entry('P')], FAILED],
  ['a charge beside other money', charge, () => [entry('C', { amount: 8.21 }), entry('D')], FAILED],
  ['a charge beside the same amount of another day', charge, () => [entry('C', { topup_date: 5 })], FAILED],
  ['a request for cash that was taken', cashTopUp, () => [entry('P')], PENDING],
  ['a withdrawal that was taken', withdrawal, () => [entry('P')], PENDING],
  ['a withdrawal beside a credit', withdrawal, () => [entry('C')], FAILED],
])('the history settles the lost reply of %s', async (_, booking, entries, paymentStatus) => {
  const enter = startHistory()
  const result = await book(booking, async () => {
    enter(entries())
    throw new Error('No reply')
  })
  expect(result).toEqual({ ...booking, paymentStatus })
  forgetToldBooking()
  expect(await findUntoldBooking()).toBeUndefined()
})

test('what nobody knows is neither failed nor requested, and is told when the history is back', async () => {
  const enter = startHistory()
  const result = await book(withdrawal, async () => {
    enter(undefined)
    throw new Error('No reply')
  })
  expect(result).toMatchObject({ paymentStatus: PENDING, isCash: false })
  forgetToldBooking()
  enter([entry('P')])
  expect(await findUntoldBooking()).toEqual({ ...withdrawal, paymentStatus: PENDING })
})

test('a charge that was called failed and is paid later is news, to its own driver only', async () => {
  const enter = startHistory()
  await book(charge, () => Promise.resolve<PaymentStatus>(FAILED))
  enter([entry('P')])
  expect(await findUntoldBooking()).toBeUndefined()
  enter([entry('C')])
  store.dispatch(setSessionField('user', { id: 9 }))
  expect(await findUntoldBooking()).toBeUndefined()
  store.dispatch(setSessionField('user', { id: 8 }))
  expect(await findUntoldBooking()).toEqual({ ...charge, paymentStatus: SUCCESS })
})

test('a second try that is paid is not taken for the first as well', async () => {
  const enter = startHistory()
  await book(charge, () => Promise.resolve<PaymentStatus>(FAILED))
  await book(charge, () => Promise.resolve<PaymentStatus>(SUCCESS))
  enter([entry('C')])
  forgetToldBooking()
  expect(await findUntoldBooking()).toBeUndefined()
})
