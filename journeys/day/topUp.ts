/*
 * Makes one payment into the wallet through the page, by card or in cash. Both ways share the form
 * and the way back; in between, a card payment has to succeed at once, while cash is only
 * requested and then passes through the desk.
 */
import type { Page } from 'playwright'
import { type Desk, expect } from '../journey'
import { loseNextReply } from '../lostReply'
import { button } from '../steps'
import { addCard, choose, expectResult, openForm, openWallet, typeCard } from '../walletSteps'
import { offlineButton } from '../workSteps'
import type { TopUp } from './plan'

const CARDS = 'Credit/Debit card'

/** Tops the wallet up, from the home and back. The driver types his card before the first payment by card. */
export async function payIn(
  page: Page,
  desk: Desk,
  { amount, by, isReplyLost }: TopUp,
  hasCard: boolean,
): Promise<void> {
  const isCard = by === 'card'
  await openWallet(page)
  // Hundredths become a decimal text, so 1250 is typed as 12.50.
  await openForm(page, (amount / 100).toFixed(2))
  if (isCard && !hasCard) {
    await addCard(page, CARDS)
    await typeCard(page)
  }
  if (isCard) await choose(page, CARDS)
  // This has to come before the press that makes the call.
  if (isReplyLost) await loseNextReply(page, isCard ? /wallet_payment/ : /wallet\/driver_wallet/)
  await button(page, 'DONE').click()
  await expectResult(page, isCard ? 'Successfully' : 'Requested to admin for topup')
  if (!isCard) await desk.do('cash-requests')
  await button(page, 'Back').click()
  await expect(offlineButton(page)).toBeVisible()
}
