/*
 * Drives the Withdraw flow with a made-up form against a server that answers by path, and checks
 * what Safaricom is asked to pay and what the wallet loses. A helper sets up session, server and
 * form, and hands back spies for the dialog, the toast and the report. The tests press, poll until
 * the flow has reached its next visible step, then answer the dialog or look at the requests sent.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { PAYMENT_STATUS_SUCCESS } from '#/config/codes/Constants'
import { PAYMENT_GATEWAY_SAFARICOM, WalletPaymentType } from '#/config/codes/paymentCodes'
import { getDefautDriverConfig } from '#/config/company/getDefautDriverConfig'
import { setSessionField, store } from '#/core/store/store'
import { answerByPath, lost, refused } from '#/testing/answerByPath'
import { AlertDialog } from '#/ui/dialogs/AlertDialog'
import { Snackbar } from '#/ui/dialogs/Snackbar'
import { type Form, walletFlows } from './walletFlows'

/**
 * The balance of 100 lets the small amounts pass the balance check, and the chosen Safaricom
 * option leads the flow to the look-up of charges.
 */
function withdrawBySafaricom(amount: string, charges: number[], failure?: object) {
  const config = getDefautDriverConfig()
  const trip_config = { ...config.trip_config, other_charges_enabled: 'Y', decimal: 2 } as const
  store.dispatch(setSessionField('company_config', { ...config, trip_config }))
  store.dispatch(setSessionField('user', { id: 8 }))
  store.dispatch(setSessionField('running_payments', []))
  const answers = failure ? [failure] : []
  const server = answerByPath({
    // A given failure answers the first look-up and is then used up, so the next one gets the
    // charges.
    other_charges: () => answers.shift() ?? charges.map(value => ({ value })),
    'wallet/withdraw': {},
    safari: { payment_done: 'Y' },
  })
  const report = vi.fn()
  const form = {
    amount,
    walletBalance: 100,
    options: { chosen: { id: PAYMENT_GATEWAY_SAFARICOM } },
    // Runs the step at once with no guard against a second press, unlike the run of the real form.
    run: (step: () => unknown) => step(),
    report,
    expectForm() {},
    begin() {},
  } as unknown as Form
  const [dialog, toast] = [vi.spyOn(AlertDialog, 'show'), vi.spyOn(Snackbar, 'show')]
  return { server, report, dialog, toast, press: () => walletFlows[WalletPaymentType.Withdraw]?.(form) }
}

afterEach(() => {
  vi.restoreAllMocks()
  vi.useRealTimers()
})

test('the whole amount leaves the wallet and Safaricom pays it less the charges, also after a "No"', async () => {
  const { server, report, dialog, press } = withdrawBySafaricom('8.2', [7, 0.2])
  press()
  await expect.poll(() => dialog).toHaveBeenCalledOnce()
  // Answering "No" must send nothing: further down, a single wallet request is expected after both
  // presses.
  dialog.mock.lastCall?.[0].negativeButton?.onPress?.()
  press()
  await expect.poll(() => dialog).toHaveBeenCalledTimes(2)
  // Faked just before "Yes", so that the waits of the payment itself can be skipped.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  dialog.mock.lastCall?.[0].positiveButton?.onPress?.()
  // 820 less 720 hundredths leaves 100, so exactly 1 is paid out. Plain 8.2 - 7.2 would give
  // 0.999… and fail here.
  await expect.poll(() => server.sent('safari/withdraw')).toMatchObject([{ amount: 1 }])
  expect(server.sent('wallet/withdraw')).toMatchObject([{ amount: 8.2 }])
  await expect
    .poll(async () => {
      // Each poll moves the faked clock on by five seconds until the flow has reported.
      await vi.advanceTimersByTimeAsync(5000)
      return report
    })
    .toHaveBeenCalledExactlyOnceWith(PAYMENT_STATUS_SUCCESS, expect.objectContaining({ amount: 1 }))
})

test('charges that take the whole amount are refused before any question', async () => {
  const { dialog, toast, press } = withdrawBySafaricom('5', [5])
  press()
  // 500 less 500 hundredths is 0, and a net of zero is refused as well as a negative one.
  await expect.poll(() => toast.mock.lastCall?.[0].text).toBe('Please enter valid amount')
  expect(dialog).not.toHaveBeenCalled()
})

test.each([
  ['refused', refused(1)],
  ['lost', lost],
])('a look-up of the charges that is %s says so, and the next press asks again', async (_, failure) => {
  const { server, dialog, toast, press } = withdrawBySafaricom('8.2', [7], failure)
  press()
  await expect.poll(() => toast.mock.lastCall?.[0].text).toMatch('charges could not be looked up')
  expect(dialog).not.toHaveBeenCalled()
  press()
  await expect.poll(() => dialog).toHaveBeenCalledOnce()
  expect(server.asked('other_charges')).toHaveLength(2)
})
