import { expect, journey } from './journey'
import { holdCalls } from './lostReply'
import { openSignedIn } from './signedIn'
import { button, expectTold } from './steps'
import {
  addCard,
  amountField,
  callsOf,
  choose,
  deleteCard,
  expectBalance,
  expectResult,
  hurry,
  openForm,
  startAtWallet,
  typeCard,
} from './walletSteps'
import { goOnline } from './workSteps'

const CARDS = 'Credit/Debit card'

journey('a driver in debt recharges by card and goes online', async ({ page, desk }) => {
  await openSignedIn(page, await desk.driver('credit limit crossed'))
  await hurry(page)
  await page.getByRole('button', { name: 'There are some issue' }).click()
  await button(page, 'RECHARGE NOW').click()
  await openForm(page, '25.')
  await addCard(page, CARDS)
  await typeCard(page)
  await choose(page, CARDS)
  await button(page, 'DONE').click()
  await expectResult(page, 'Successfully')
  await expectBalance(page, 25)

  await openForm(page, '5')
  await choose(page, CARDS)
  await deleteCard(page, CARDS)
  await button(page, 'DONE').click()
  await expectTold(page, 'Please select payment option to add money')
  await button(page, 'Back').click()
  await expect(amountField(page)).toBeHidden()
  await button(page, 'Back').click()
  await expect(page.getByRole('button', { name: 'There are some issue' })).toBeHidden()
  await goOnline(page)
})

journey(
  'cash is paid in, paid out and moved to the credit wallet, within the limits and only once',
  async ({ page, desk }) => {
    const done = async (amount: string) => {
      await amountField(page).fill(amount)
      await button(page, 'DONE').click()
    }
    await startAtWallet(page, desk)
    await openForm(page, '')
    await done('0.99')
    await expectTold(page, 'Minimum amount to be added is USD 1.00')
    await done('18.2')
    await desk.do('wallet', { amount: '0.01' })
    await expectResult(page, 'Requested to admin for topup')
    await expectBalance(page, 0.01)
    await desk.do('cash-requests')
    await desk.do('wallet', { amount: '-0.01' })
    await openForm(page, '')
    await button(page, 'Back').click()
    await expectBalance(page, 18.2)

    await openForm(page, '', 'WITHDRAW')
    await done('9.99')
    await expectTold(page, 'Withdrawal amount can not be less than USD 10.00.')
    await done('18.21')
    await expectTold(page, 'Withdrawal amount can not be greater than cash wallet balance!!')

    // The button's guard against a second press has run out, but the first call has no reply yet.
    const release = await holdCalls(page, 'wallet/withdraw')
    const doneButton = await button(page, 'DONE').elementHandle()
    await done('10')
    await expect(page.getByRole('progressbar')).toBeVisible()
    await doneButton?.waitForElementState('enabled')
    await doneButton?.dispatchEvent('click')
    release()
    await expect.poll(() => desk.do('cash-requests').catch(() => 0)).toBe(1)
    await expectResult(page, 'Requested to admin for withdrawal')
    await expectBalance(page, 8.2)
    expect(await callsOf(desk, 'wallet/withdraw')).toBe(1)

    await openForm(page, '', 'TRANSFER CASH TO CREDIT')
    await done('8.21')
    await expectTold(page, 'You dont have enough cash balance')
    await done('7.21')
    await expectTold(page, 'Minimum USD 1.00 should be in your wallet')
    await done('7.2')
    await expect(amountField(page)).toBeHidden()
    await expectBalance(page, 1)
    await expectBalance(page, 7.2, 'Credit Wallet')
    await expect(page.getByText(/^#\d+$/)).toHaveCount(5)
  },
)
