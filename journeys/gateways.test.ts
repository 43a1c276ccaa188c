/*
 * Tops up the driver's wallet through many payment gateways and compares the result sheet and the
 * balance with what the bank answered. Tables tie the name of a gateway on the form to a Way,
 * which says how its payment is carried out, and refuseAndPay takes one entry through a refusal
 * and a payment. The balance it returns goes into the next call, because the gateways of a journey
 * share one wallet. The later journeys open a payment with openPage and then disturb it by
 * leaving, reloading, losing answers or paying behind the application's back. The desk plays the
 * bank and reads the calls and logs.
 */
import type { Page } from 'playwright'
import type { RouteName } from '#/core/navigation/RouteParams'
import type { LogEntry } from '../backend/core/WorldLog'
import { walkFullEdition } from './fullEdition'
import { type Desk, expect, journey } from './journey'
import { holdCalls } from './lostReply'
import { decoded, overhear, readStorage } from './overhear'
import { button, expectTold, home } from './steps'
import { popup, shortTrip, startWork } from './taxiSteps'
import {
  addCard,
  amountField,
  answer,
  block,
  CARD,
  callsOf,
  choose,
  deleteCard,
  expectBalance,
  expectResult,
  gatewayFrame,
  openForm,
  openWallet,
  resultSheet,
  startAtWallet,
  typeCard,
} from './walletSteps'

walkFullEdition()

/**
 * Binary floating point holds 12.5 exactly, so adding it again and again brings no rounding error.
 * The screen shows it as 12.50, hence the toFixed(2) further down.
 */
const AMOUNT = 12.5

/** Switches off the charges, which are tested in a journey of their own. */
const withoutCharges = (desk: Desk) => desk.do('configure', { cm_018: 'N' })

/**
 * How one gateway is passed. An empty entry is complete, too: after DONE the driver does nothing
 * more, and the answer that the desk gave to the bank decides the result.
 */
type Way = {
  /** The route that shows its page. */
  route?: RouteName
  /** On the form, before the gateway is chosen. */
  prepare?(page: Page): Promise<void>
  /** After DONE. */
  pay?(page: Page, isPaid: boolean): Promise<void>
  /**
   * Passed on to the desk's bank before each payment, as Y or N.
   */
  asksPayer?: true
  /**
   * The first DONE is turned down until the driver has typed the CVV of his saved card.
   */
  asksCvv?: true
}

/**
 * Waits until the button for this outcome is enabled, as that is part of the selector. The
 * dispatched event itself would go to a disabled button as well.
 */
const onPage = (page: Page, isPaid: boolean) =>
  gatewayFrame(page)
    .locator(`[value=${isPaid ? 'paid' : 'refused'}]:enabled`)
    .dispatchEvent('click')

/** The driver ends the payment himself, where the application cannot see that the gateway's page is done. */
async function finishByHand(page: Page): Promise<void> {
  // The gateway has to have taken the answer first. Pressed earlier, the button would end a
  // payment that is still open.
  await gatewayFrame(page).getByText('Thank you').waitFor()
  await button(page, 'I HAVE FINISHED').click()
}

/** Opens the window and waits for its page, since Playwright cannot close a window that still loads another site. */
async function openWindow(page: Page): Promise<Page> {
  // The wait starts before the press, since a window that opens at once would otherwise be missed.
  const opening = page.context().waitForEvent('page')
  await button(page, 'OPEN IN ITS OWN WINDOW').click()
  const opened = await opening
  await opened.waitForURL(/^http/)
  return opened
}

/** The window closes by itself, also one that the gateway has cut off from the application. */
async function inWindow(page: Page, isPaid: boolean): Promise<void> {
  const opened = await openWindow(page)
  const closing = opened.waitForEvent('close')
  await answer(opened, isPaid ? 'Paid' : 'Refused')
  await closing
}

/** At a bank in a frame of the gateway's page, from which no way leads back. */
async function atBankInFrame(page: Page, isPaid: boolean): Promise<void> {
  // Two frames deep: the application's page holds the gateway's, and that one holds the bank's.
  // The button that ends the payment is back in the application.
  const bank = gatewayFrame(page).frameLocator('iframe')
  await answer(bank, isPaid ? 'Paid' : 'Refused')
  await bank.getByText('Thank you').waitFor()
  await button(page, 'I HAVE FINISHED').click()
}

/** At a bank in a window of the gateway, which the application does not see. */
async function atBankInWindow(page: Page, isPaid: boolean): Promise<void> {
  const opening = page.context().waitForEvent('page')
  await answer(gatewayFrame(page), 'Go to your bank')
  const bank = await opening
  // Has to be in place before the tap. Playwright dismisses a dialog that has no listener, which
  // would answer the bank's question with no.
  bank.on('dialog', question => question.accept())
  // A `click` would look for the touch in a page that has already gone.
  await bank.getByRole('button', { name: isPaid ? 'Paid' : 'Refused' }).tap()
  await bank.getByText('Thank you').waitFor()
  await bank.close()
  await button(page, 'I HAVE FINISHED').click()
}

/**
 * The default holds only if no way is given. With the route alone, the result is { route, pay:
 * onPage }, while an empty object leaves pay out, as for cards that are charged without a page.
 */
const shows = (route: RouteName, way: Way = { pay: onPage }): Way => ({ route, ...way })

/**
 * The keys have to match the labels of the groups on the form to the letter, since refuseAndPay
 * puts them into its selector.
 */
const pages: Record<string, Way> = {
  PayGate: shows('PaymentWebViewPayGate'),
  DragonPay: shows('PaymentWebViewDragonPay'),
  AmBank: shows('PaymentWebViewAmbank'),
  TouchNGo: shows('PaymentWebViewTouchNGo', { pay: atBankInWindow }),
  PesaPal: shows('PaymentWebViewPesaPal'),
  PayU: shows('PaymentWebViewPayU'),
  Flutterwave: shows('PaymentWebViewFlutterWave'),
  Paystack: shows('PaymentWebViewPaystack'),
  'PayGate PayHost': shows('PaymentWebViewPayGatePayHost'),
  HesabPay: shows('PaymentWebViewHesabPay'),
  GreenPay: shows('PaymentWebViewGreenPay'),
  TheTeller: shows('PaymentWebViewTheTeller'),
  FAC: shows('PaymentWebViewFAC', { pay: atBankInFrame }),
  PayNow: shows('PaymentWebViewPayNow'),
}

const morePages: Record<string, Way> = {
  telebirr: shows('PaymentWebViewTeleBirr', {
    // This page does not lead back by itself, so the driver ends a refused payment by hand just as
    // a paid one.
    pay: (page, isPaid) => onPage(page, isPaid).then(() => finishByHand(page)),
  }),
  'PayU India': shows('PaymentWebViewPayUIndia'),
  FastPay: shows('PaymentWebViewFastPay'),
  DPO: shows('PaymentWebViewDPO'),
  TiloPay: shows('PaymentWebViewTiloPay'),
  RazorPay: shows('PaymentWebViewRazorPay'),
  BillPlz: shows('PaymentWebViewBillPlz'),
  Przelewy24: shows('GatewayPage'),
  MOLPay: shows('GatewayPage', { pay: atBankInFrame }),
  'TheTeller app': shows('GatewayPage'),
  'RazorPay app': shows('GatewayPage'),
}

const others: Record<string, Way> = {
  'Mobile Money Ghana': shows('PaymentWebViewFlutterwaveMOMOGhana', {
    pay: onPage,
    // The network has to be chosen while the form is open, before the gateway's own radio button
    // is pressed.
    prepare: page => page.getByRole('radio', { name: 'MTN' }).click(),
  }),
  'FAC 3-D Secure': shows('PaymentWebViewFAC3DS', {
    pay: (page, isPaid) => typeCard(page).then(() => onPage(page, isPaid)),
  }),
  CXPay: { pay: page => typeCard(page) },
  'Mobile Money': {},
  Safaricom: {},
  CGrate: {},
  'Asia Hawala': {},
}

/**
 * Has one top-up refused and one paid, and gives the new balance. It runs some ninety times. So it finds controls by
 * their attributes and does not wait for them to stand still, which is much cheaper.
 */
async function refuseAndPay(
  { page, desk, routes }: { page: Page; desk: Desk; routes: ReadonlySet<string> },
  gateway: string,
  way: Way,
  balance: number,
): Promise<number> {
  async function tap(selector: string): Promise<void> {
    // Being enabled is part of the selector, so a disabled control is waited for. A dispatched
    // click makes no such check.
    const control = page.locator(`${selector}:not([aria-disabled=true])`).first()
    // A control that has just been enabled takes a press only after it has been drawn.
    await control.evaluate(() => new Promise(done => requestAnimationFrame(() => setTimeout(done))))
    await control.dispatchEvent('click')
  }
  const amount = page.locator('input[aria-label^=Amount]')
  // The date tells the sheet with the result from other dialogs.
  const sheet = page.locator('[role=dialog]', { hasText: 'Date :' })
  // The refusal comes first, to show that it leaves the balance alone. From a balance of 25, the
  // wallet reads USD 25.00 after the refusal and USD 37.50 after the payment, and 37.5 is
  // returned.
  for (const isPaid of [false, true]) {
    await desk.do('bank', { answer: isPaid ? 'paid' : 'refused', asksPayer: way.asksPayer ? 'Y' : 'N' })
    await tap('[aria-label=TOPUP]')
    await amount.fill(String(AMOUNT))
    await way.prepare?.(page)
    await tap(`[role=group][aria-label="${gateway}"] [role=radio][aria-label]`)
    await tap('[aria-label=DONE]')
    if (way.asksCvv) {
      await expectTold(page, 'Please enter valid cvv')
      await page.locator('input[aria-label=CVV][type=password]').fill(CARD.cvv)
      await tap('[aria-label=DONE]')
    }
    await way.pay?.(page, isPaid)
    // Amount and outcome stand together without a space, as in "USD 12.50Successfully". The name
    // of the gateway goes along as the message, or a failure within the long loop would not tell
    // whose it is.
    await expect(sheet, gateway).toContainText(
      `USD ${AMOUNT.toFixed(2)}${isPaid ? 'Successfully' : 'Failed'}`,
    )
    await sheet.getByText('OKAY').dispatchEvent('click')
    // Form and sheet both have to be gone before the next round, which could otherwise read the
    // old result.
    await expect(amount.or(sheet), gateway).toHaveCount(0)
    await expect(page.locator('[aria-label="Cash Wallet"]'), gateway).toContainText(
      `USD ${(isPaid ? balance + AMOUNT : balance).toFixed(2)}`,
    )
  }
  if (way.route) expect([...routes]).toContain(way.route)
  return balance + AMOUNT
}

journey.for([
  ['pages', pages],
  ['more pages and native screens', morePages],
  ['typed cards and mobile money', others],
] as const)('each gateway is refused once and paid once: %s', async ([, ways], { page, desk, routes }) => {
  await withoutCharges(desk)
  await startAtWallet(page, desk)
  // Each table is a journey of its own and starts from an empty wallet. Within one, the gateways
  // run one after another, so a wrong balance shows at the gateway that caused it.
  let balance = 0
  for (const [gateway, way] of Object.entries(ways))
    balance = await refuseAndPay({ page, desk, routes }, gateway, way, balance)
})

const typing = (page: Page) => typeCard(page)

const saving = async (page: Page) => {
  await typeCard(page)
  await expectTold(page, 'Card Added Successfully')
}

/** For a gateway whose page ends on its own site, where the application cannot see it. */
const verifying = (outcome: string, toast: string) => async (page: Page) => {
  // The outcome is the name of the button on the gateway's page. The toast comes only after the
  // driver has ended the page by hand.
  await typeCard(page)
  await answer(gatewayFrame(page), outcome)
  await finishByHand(page)
  await expectTold(page, toast)
}

/**
 * The add step saves the card, and the rest of the Way is for the payments made with it later. A
 * route given with an empty way is opened while the card is added, not while it is charged.
 */
const cards: Record<string, Way & { add(page: Page): Promise<void> }> = {
  Stripe: { add: typing },
  SenangPay: { add: page => onPage(page, true), ...shows('PaymentWebViewSenangpay', {}) },
  'PayGate vault': {
    add: saving,
    ...shows('PaymentWebViewPayGatePayVault', { pay: onPage, asksPayer: true, asksCvv: true }),
  },
  'GreenPay card': { add: saving, asksCvv: true },
  'Paystack card': {
    add: verifying('Paid', 'Card Added Successfully'),
    ...shows('PaystackRecurringWebViewCardVerification', {}),
  },
  PaymentsOS: { add: typing, asksCvv: true },
  Fiserv: { add: typing, asksCvv: true },
  'Flutterwave card': { add: typing },
}

journey(
  'cards are added, refused, charged and deleted, and no secret is logged or stored',
  async ({ page, desk, routes }) => {
    const heard = overhear(page)
    // Keyed by the id of the entry, so reading the log repeatedly adds nothing twice.
    const seen = new Map<number, LogEntry>()
    /** What the application has written about itself so far. The desk keeps only its latest entries. */
    async function readLog(): Promise<string> {
      for (const entry of await desk.log()) seen.set(entry.id, entry)
      return JSON.stringify([...seen.values()].filter(({ kind }) => kind === 'log' || kind === 'report'))
    }
    await withoutCharges(desk)
    await startAtWallet(page, desk)
    await desk.do('bank', { asksPayer: 'Y' })
    await openForm(page, '')
    await addCard(page, 'FAC card')
    await typeCard(page)
    await expectTold(page, 'This card is valid, but it cannot be saved.')
    await addCard(page, 'Paystack card')
    await typeCard(page, CARD.declined)
    await expectTold(page, 'Could not able add card. Please try again after sometime.')
    // The form is still open after the declined number, so the card is typed again there, and this
    // time the gateway's page refuses it.
    await verifying('Refused', 'Could not able add card. Please try again after sometime.')(page)
    await addCard(page, 'SenangPay')
    await onPage(page, false)
    await expectTold(page, 'The card was declined!')
    // The page has taken the card, but does not lead back.
    await addCard(page, 'SenangPay')
    await (await payerOf(page))()
    await button(page, 'I HAVE FINISHED').click()
    await expect(block(page, 'SenangPay').getByRole('radio')).toBeVisible()
    // The loop below adds a card for the same gateway and expects to begin without one.
    await deleteCard(page, 'SenangPay')

    let balance = 0
    for (const [gateway, way] of Object.entries(cards)) {
      await desk.do('bank', { asksPayer: 'Y' })
      await addCard(page, gateway)
      await way.add(page)
      await expect(block(page, gateway).getByRole('radio'), gateway).toBeVisible()
      // Back to the wallet, where refuseAndPay looks for TOPUP.
      await button(page, 'Back').click()
      balance = await refuseAndPay({ page, desk, routes }, gateway, way, balance)
      await openForm(page, '')
      await deleteCard(page, gateway)
      // Has to happen in every round, or entries that the desk has dropped by the end would escape
      // the search for secrets.
      await readLog()
    }

    // The phone sends its log a little later.
    await expect.poll(readLog).toContain('fiserv/get_config')
    const written = await readLog()
    const platform = JSON.stringify([...seen.values()])
    // The keys are taken from entries of any kind, while the search below looks only at what the
    // application logged, sent or stored.
    const keys = [/"api_key":"(key_\w+)"/, /"secret_key":"(sec_\w+)"/].map(
      pattern => pattern.exec(platform)?.[1] ?? '',
    )
    const everything = decoded(heard.join('\n') + written) + (await readStorage(page))
    // The card number is looked for in groups as well, parted by spaces or by the plus signs that
    // stand for spaces in an encoded form.
    for (const secret of [...keys, CARD.number, '4242 4242 4242 4242', '4242+4242'])
      expect(everything).not.toContain(secret)
    // A CVV is so short that its digits may turn up by chance. It counts only right after "cvv" or
    // "cvc" with nothing but punctuation or spaces between, as in a JSON field.
    expect(everything).not.toMatch(new RegExp(`cv[vc]\\W+${CARD.cvv}`, 'i'))
  },
)

async function leavePage(page: Page): Promise<void> {
  await button(page, 'Back').click()
  await button(page, 'Yes').click()
}

/** The question that comes at DONE while the driver's last payment may still go through. */
const lastPayment = (page: Page) =>
  page.getByRole('dialog', { name: 'Your last payment is still on its way' })

/**
 * Ends at DONE and does not wait for the gateway's page, because the question about the last
 * payment may come instead.
 */
async function openPage(page: Page, gateway: string): Promise<void> {
  await openForm(page, String(AMOUNT))
  await choose(page, gateway)
  await button(page, 'DONE').click()
}

/**
 * Returns a function that pays without the application, as a bank's own application does. It works also after the page
 * is closed.
 */
async function payerOf(page: Page): Promise<() => Promise<unknown>> {
  // The address is read while the page is still there. The returned function needs only that, so
  // it can pay after the driver has left.
  const action = await gatewayFrame(page).locator('form').getAttribute('action')
  return () => page.request.post(String(action), { form: { outcome: 'paid' } })
}

journey(
  'payments go through despite a page that stands alone, an unseen return, a reload and a lost answer',
  async ({ page, desk, routes }) => {
    await withoutCharges(desk)
    await startAtWallet(page, desk)
    let balance = await refuseAndPay(
      { page, desk, routes },
      'PayPal',
      shows('PaymentWebViewPayPal', { pay: inWindow }),
      0,
    )
    for (const gateway of ['PayU', 'RazorPay']) {
      await openPage(page, gateway)
      await inWindow(page, true)
      await expectResult(page, 'Successfully')
      balance += AMOUNT
    }

    // A driver who leaves the page without having paid may try another gateway at once.
    await openPage(page, 'BillPlz')
    // Leaving counts as not paid only once the page has really been offered to him.
    await gatewayFrame(page).getByRole('button', { name: 'Paid' }).waitFor()
    await leavePage(page)
    await expectResult(page, 'Failed')

    // Here the application cannot see whether a driver who leaves has paid. The server may hear of it later.
    await openPage(page, 'telebirr')
    const payLate = await payerOf(page)
    await leavePage(page)
    await expectResult(page, 'It is not known yet whether you have paid')
    // The open payment makes DONE ask first. OKAY gives up the new attempt and closes the form, so
    // only the earlier payment can still raise the balance.
    await openPage(page, 'telebirr')
    await lastPayment(page).getByRole('button', { name: 'OKAY' }).click()
    await expect(amountField(page)).toBeHidden()
    await payLate()
    balance += AMOUNT
    await expectResult(page, 'Successfully')

    await openPage(page, 'PesaPal')
    await answer(gatewayFrame(page), 'Pending')
    await expectResult(page, 'Online Payment may have failed please contact Lark Driver support')
    // The question comes for another gateway, too, and names the payment that is still open.
    await openPage(page, 'DPO')
    await expect(lastPayment(page)).toContainText('Topup, USD 12.50')
    await button(page, 'OKAY').click()
    await expect(amountField(page)).toBeHidden()
    await desk.do('delayed-payments')
    balance += AMOUNT
    await expectResult(page, 'Successfully')
    // Five payments so far: PayPal, PayU, RazorPay, telebirr and the delayed one of PesaPal, which
    // makes 62.50.
    await expectBalance(page, balance)

    async function payElsewhere(): Promise<void> {
      const pay = await payerOf(page)
      await pay()
      balance += AMOUNT
    }

    await openPage(page, 'Paystack')
    await payElsewhere()
    // The window is opened and closed without an answer in it. The payment made elsewhere still
    // has to be found when the driver leaves.
    await (await openWindow(page)).close()
    await leavePage(page)
    await expectResult(page, 'Successfully')

    await openPage(page, 'PesaPal')
    await payElsewhere()
    await leavePage(page)
    await expectResult(page, 'Successfully')

    await page.route('**/fastpay/view*', route => route.abort())
    await openPage(page, 'FastPay')
    await onPage(page, true)
    balance += AMOUNT
    // The result may come before the button does.
    await button(page, 'GO ON').or(button(page, 'OKAY')).click()
    await page.unroute('**/fastpay/view*')
    await expectResult(page, 'Successfully')

    // The call reaches the server and is carried out, and only its answer is lost. Aborting at
    // once would leave nothing to be found.
    await page.route('**/c_grate/payment*', route => route.fetch().then(() => route.abort()))
    await desk.do('bank', { answer: 'paid' })
    await openPage(page, 'CGrate')
    balance += AMOUNT
    await expectResult(page, 'Successfully')

    // The driver confirms on his phone, which takes longer than the connection lasts.
    await desk.do('bank', { answer: 'silent' })
    // The call is sent on, but the application loses its connection without waiting for the
    // server. The empty catch keeps a later failure of the forwarded call from ending the journey.
    await page.route('**/pegpay_wallet_payment*', route => {
      route.fetch().catch(() => {})
      return route.abort()
    })
    await openPage(page, 'Mobile Money')
    const looks = await callsOf(desk, 'wallet/history')
    // More than five further looks at the history show that the application keeps asking. No
    // result may appear while the bank is silent.
    await expect.poll(() => callsOf(desk, 'wallet/history')).toBeGreaterThan(looks + 5)
    await expect(resultSheet(page)).toBeHidden()
    await desk.do('bank', { answer: 'paid' })
    balance += AMOUNT
    await expectResult(page, 'Successfully')

    async function followReturnPage(): Promise<void> {
      await page.goto('/returned.html')
      await expect(page.getByText('You have finished. Close this page.')).toBeVisible()
      await page.getByRole('link', { name: 'Back to the app' }).click()
    }
    // Both ways load the application anew, so it has to remember the payment. The result comes
    // when the driver opens his wallet again.
    for (const [gateway, comeBack] of [
      ['Przelewy24', followReturnPage],
      ['DPO', () => page.reload()],
    ] as const) {
      await openPage(page, gateway)
      await payElsewhere()
      await comeBack()
      await expect(home(page)).toBeVisible()
      await openWallet(page)
      await expectResult(page, 'Successfully')
      await expectBalance(page, balance)
    }
    await button(page, 'Back').click()
    await openWallet(page)
    await expectBalance(page, balance)
    // Opening the wallet once more must not confirm the payment again. The earlier attempt with
    // DPO ended at the question, so the one call belongs to this payment.
    expect(await callsOf(desk, 'dpo/view')).toBe(1)

    // Only the driver knows whether he had paid before the reload.
    await openPage(page, 'TiloPay')
    await gatewayFrame(page).getByRole('button', { name: 'Paid' }).waitFor()
    await page.reload()
    await openWallet(page)
    await openPage(page, 'TiloPay')
    await lastPayment(page).getByRole('button', { name: 'Go on' }).click()
    await onPage(page, true)
    await expectResult(page, 'Successfully')
  },
)

journey(
  'the window of a payment that the driver gave up does not end the next one',
  async ({ page, desk }) => {
    await withoutCharges(desk)
    await startAtWallet(page, desk)
    await openPage(page, 'PayPal')
    const earlier = await openWindow(page)
    await leavePage(page)
    await expectResult(page, 'It is not known yet whether you have paid')

    await openPage(page, 'PayPal')
    await lastPayment(page).getByRole('button', { name: 'Go on' }).click()
    const later = await openWindow(page)
    // The window of the first payment reports back while the second is open. The button to finish
    // has to stay, as a sign that the second payment goes on.
    await answer(earlier, 'Cancel')
    await expect(earlier.getByText('You have finished. Close this page.')).toBeVisible()
    await expect(button(page, 'I HAVE FINISHED')).toBeVisible()
    await answer(later, 'Paid')
    await expectResult(page, 'Successfully')
    // Only the second payment counts, so the balance is 12.50.
    await expectBalance(page, AMOUNT)
  },
)

journey(
  'the driver confirms charges, and a request that comes over a payment page stays open on top',
  async ({ page, desk }) => {
    await desk.do('wallet', { amount: '100' })
    await startWork(page, desk)
    await openWallet(page)
    await expectBalance(page, 100)
    await openPage(page, 'PesaPal')
    await expect(page.getByText('USD 0.25 as transaction charges will be applied')).toBeVisible()
    // The charge comes on top of the amount: 12.50 and 0.25 make 12.75. The wallet gains only the
    // 12.50, from 100 to 112.50.
    await button(page, 'Pay USD 12.75').click()

    // Set up before the payment, so that its result cannot arrive until the request is on the
    // screen.
    const release = await holdCalls(page, 'pesapal/view')
    await onPage(page, true)
    await expect(page.locator('iframe')).toHaveCount(0)
    await desk.do('request', { ...shortTrip, seconds: '600' })
    await expect(popup(page)).toBeVisible()
    release()
    // What lies beneath the request may be hidden from roles. Without includeHidden the count
    // could be zero although the page is still there.
    await expect(page.getByRole('heading', { name: 'Payments', includeHidden: true })).toHaveCount(0)
    await expect(popup(page)).toBeVisible()
    await expect(resultSheet(page)).toBeHidden()
    await button(page, 'Reject').click()
    await button(page, 'YES').click()
    // The result has waited beneath the request.
    await expectResult(page, 'Successfully')
    await expectBalance(page, 112.5)
  },
)
