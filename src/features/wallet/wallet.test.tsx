import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import * as codes from '#/config/codes/paymentCodes'
import { getDefautDriverConfig } from '#/config/company/getDefautDriverConfig'
import { NavigationService, navigationRef } from '#/core/navigation/NavigationService'
import type { RunningPayment } from '#/core/store/SessionRecord'
import { store } from '#/core/store/store'
import { sendNotification } from '#/live/notifications/PushNotificationHandler'
import { openScreen } from '#/testing/accountScreens'
import { answerByPath, lost, refused } from '#/testing/answerByPath'
import { changeEdition } from '#/testing/changeEdition'
import { button } from '#/testing/controls'
import { heldAnswers } from '#/testing/heldAnswers'
import { closeRequest, openRoutes } from '#/testing/openRoutes'
import { setOnline } from '#/testing/setOnline'
import { shortenWait } from '#/testing/shortWait'
import { AlertDialog } from '#/ui/dialogs/AlertDialog'

vi.mock('#/live/notifications/PushNotificationHandler', { spy: true })

afterEach(() => vi.restoreAllMocks())

/** Makes this the edition's only way to pay. */
const offerGateway = (type: number, id: number, name: string) =>
  changeEdition({ payment_gateway_type: [type], payment_gateway_id: [id], payment_gateway_names: [name] })

const amountField = page.getByRole('textbox', { name: /Amount/ })
const sheet = page.getByRole('dialog').filter({ hasText: 'Date :' })

test('a food request on top of a payment page stays there, and the result appears once it is answered', async () => {
  offerGateway(codes.PAYMENT_GATEWAY_TYPE_WEB_VIEW_BASED, codes.PAYMENT_GATEWAY_PESA_PAL, 'PesaPal')
  const returned = `${location.origin}/phone/package.json`
  answerByPath({
    driver_wallet: {},
    get_url: { payment_url: 'http://localhost:1/pay', return_url: returned },
    view() {
      navigationRef.navigate('FoodNewRequest')
      return { payment_done: 'Y' }
    },
  })
  await openScreen('TopUpWallet', { type: codes.WalletPaymentType.TopUpCash })
  await amountField.fill('12')
  await button('DONE').click()
  const frame = page.getByTitle('Payments')
  await expect.element(frame).toBeInTheDocument()
  frame.element().setAttribute('src', returned)
  await expect.poll(openRoutes).toEqual(['Home', 'TopUpWallet', 'FoodNewRequest'])
  expect(sheet.elements()).toEqual([])
  closeRequest()
  await expect.element(sheet).toHaveTextContent('Successfully')
  await button('OKAY').click()
  await expect.poll(openRoutes).toEqual(['Home'])
})

test('a driver who waits long for a result can go on, and the payment is kept for his wallet', async () => {
  offerGateway(codes.PAYMENT_GATEWAY_TYPE_WEB_VIEW_BASED, codes.PAYMENT_GATEWAY_PESA_PAL, 'PesaPal')
  shortenWait()
  const returned = `${location.origin}/phone/package.json`
  answerByPath({
    driver_wallet: {},
    get_url: { payment_url: 'http://localhost:1/pay', return_url: returned },
    view: () => new Promise<object>(() => {}),
  })
  await openScreen('TopUpWallet', { type: codes.WalletPaymentType.TopUpCash }, { running_payments: [] })
  await amountField.fill('12')
  await button('DONE').click()
  const frame = page.getByTitle('Payments')
  await expect.element(frame).toBeInTheDocument()
  expect(button('GO ON').query()).toBeNull()
  frame.element().setAttribute('src', returned)
  await button('GO ON').click()
  await expect.poll(openRoutes).toEqual(['Home'])
  const [payment] = store.getState().session.running_payments ?? []
  expect(payment).toMatchObject({ amount: '12', route: 'PaymentWebViewPesaPal', knows: 'nothing' })
})

test.each([
  ['earlier payments are looked up', 'history', 'nothing has been paid yet', []],
  ['his payment is on its way', 'pegpay_wallet', 'your wallet will tell you', [{ amount: 12 }]],
])('a driver who goes on while %s reads first what will happen', async (_, path, message, paid) => {
  offerGateway(codes.PAYMENT_GATEWAY_TYPE_OTHER, codes.PAYMENT_GATEWAY_MOBILE_MONEY, 'Mobile money')
  shortenWait()
  const late = heldAnswers<object>()
  const server = answerByPath({
    validatephone: { verified: 'Y' },
    history: {},
    driver_wallet: {},
    pegpay_wallet: {},
    [path]: late.ask,
  })
  await openScreen('TopUpWallet', { type: codes.WalletPaymentType.TopUpCash }, { running_payments: [] })
  await amountField.fill('12')
  await page.getByRole('radio', { name: 'Mobile money' }).click()
  await button('DONE').click()
  await expect.element(page.getByText(message)).toBeVisible()
  await button('GO ON').click()
  await expect.poll(openRoutes).toEqual(['Home'])
  await late.give(0, { payment_done: 'Y' })
  await expect.poll(() => store.getState().session.running_payments).toMatchObject(paid)
  expect(server.sent('pegpay_wallet')).toHaveLength(paid.length)
})

const MOBILE_MONEY = [codes.PAYMENT_GATEWAY_TYPE_OTHER, codes.PAYMENT_GATEWAY_MOBILE_MONEY] as const
const PAGE = [codes.PAYMENT_GATEWAY_TYPE_WEB_VIEW_BASED, codes.PAYMENT_GATEWAY_PESA_PAL] as const

test.each([
  ['before his payment has begun', MOBILE_MONEY, 'history', ['Failed'], 3],
  ['while his bank is asked', MOBILE_MONEY, 'pegpay_wallet', ['still on its way', 'Successfully'], 1],
  ['while a gateway has no page yet', PAGE, 'get_url', ['Failed'], 3],
  ["over a gateway's page", PAGE, 'frame', ['Successfully'], 1],
] as const)(
  'a driver who accepts a job %s gets the result as a notification, and in his wallet',
  async (_, [type, id], path, words, result) => {
    offerGateway(type, id, 'Gateway')
    vi.mocked(sendNotification).mockClear()
    const late = heldAnswers<object>()
    const server = answerByPath({
      validatephone: { verified: 'Y' },
      history: {},
      driver_wallet: {},
      pegpay_wallet: {},
      get_url: { payment_url: 'http://localhost:1/pay', return_url: location.origin },
      view: { payment_done: 'Y' },
      [path]: late.ask,
    })
    await openScreen('TopUpWallet', { type: codes.WalletPaymentType.TopUpCash }, { running_payments: [] })
    await amountField.fill('12')
    await page.getByRole('radio', { name: 'Gateway' }).click()
    await button('DONE').click()
    if (path === 'frame') await expect.element(page.getByTitle('Payments')).toBeInTheDocument()
    else await expect.poll(() => server.asked(path).length + server.sent(path).length).toBeGreaterThan(0)
    NavigationService.reset('Home')
    await expect.poll(openRoutes).toEqual(['Home'])
    if (path !== 'frame') await late.give(0, { payment_done: 'Y' })
    await expect
      .poll(() => vi.mocked(sendNotification).mock.calls)
      .toMatchObject(words.map(text => [{ title: 'Topup', message: expect.stringMatching(text) }]))
    expect(store.getState().session.running_payments).toMatchObject([{ result }])
    NavigationService.navigate('WalletList')
    await expect.element(sheet).toHaveTextContent(words.at(-1) ?? '')
  },
)

test("a driver who accepts a job over a gateway's page hears of his payment only when it is paid", async () => {
  offerGateway(...PAGE, 'Gateway')
  shortenWait(10_000)
  vi.mocked(sendNotification).mockClear()
  const answers: Parameters<typeof answerByPath>[0] = {
    history: {},
    driver_wallet: {},
    get_url: { payment_url: 'http://localhost:1/pay', return_url: location.origin },
    view: { payment_status: 'P' },
  }
  const server = answerByPath(answers)
  await openScreen('TopUpWallet', { type: codes.WalletPaymentType.TopUpCash }, { running_payments: [] })
  await amountField.fill('12')
  await button('DONE').click()
  await expect.element(page.getByTitle('Payments')).toBeInTheDocument()
  NavigationService.reset('Home')
  await expect.poll(() => server.sent('view')).toHaveLength(1)
  NavigationService.navigate('WalletList')
  await expect.poll(() => server.sent('view').length).toBeGreaterThan(3)
  expect(sheet.query()).toBeNull()
  expect(sendNotification).not.toHaveBeenCalled()
  answers.view = { payment_done: 'Y' }
  await expect.element(sheet).toHaveTextContent('Successfully')
})

test("a driver who goes on before his bank's page opens can begin anew, and the old payment is gone", async () => {
  offerGateway(codes.PAYMENT_GATEWAY_TYPE_OTHER, codes.PAYMENT_GATEWAY_STRIPE_P24, 'Bank transfer')
  shortenWait()
  const late = heldAnswers<object>()
  const server = answerByPath({
    history: {},
    driver_wallet: {},
    'stripe/config': { stripe_key: 'pk' },
    p24token: late.ask,
    payment_intents: () =>
      Response.json({ bankPage: `${location.origin}/bank`, paymentIntent: { status: 'requires_action' } }),
  })
  const topUp = { type: codes.WalletPaymentType.TopUpCash }
  const pressDone = async (amount: string) => {
    await amountField.fill(amount)
    await button('DONE').click()
    await expect.element(page.getByText('nothing has been paid yet')).toBeVisible()
  }
  await openScreen('TopUpWallet', topUp, { running_payments: [] })
  await pressDone('12')
  await expect.poll(() => server.sent('p24token')).toHaveLength(1)
  await button('GO ON').click()
  await expect.poll(openRoutes).toEqual(['Home'])
  NavigationService.navigate('TopUpWallet', topUp)
  await expect.element(amountField).toHaveValue('')
  await pressDone('15')
  await late.give(0, { client_secret: 'first' })
  await late.give(1, { client_secret: 'second' })
  await expect.poll(openRoutes).toEqual(['Home', 'TopUpWallet', 'GatewayPage'])
  expect(store.getState().session.running_payments).toMatchObject([{ amount: 15 }])
})

test("a driver who goes on before a gateway's page is ready does not see it open over his next form", async () => {
  offerGateway(codes.PAYMENT_GATEWAY_TYPE_WEB_VIEW_BASED, codes.PAYMENT_GATEWAY_FAC_3DS, 'Card')
  shortenWait()
  const late = heldAnswers<object>()
  answerByPath({ get_config: late.ask })
  const topUp = { type: codes.WalletPaymentType.TopUpCash }
  await openScreen('TopUpWallet', topUp, { running_payments: [] })
  await amountField.fill('12')
  await button('DONE').click()
  await button('GO ON').click()
  await expect.poll(openRoutes).toEqual(['Home'])
  navigationRef.navigate('TopUpWallet', topUp)
  await expect.element(amountField).toBeVisible()
  await late.give(0, { sale_url: 'https://gateway.example/sale' })
  expect(openRoutes()).toEqual(['Home', 'TopUpWallet'])
})

test("a request that comes while the gateway is asked is not hidden by the gateway's screen", async () => {
  offerGateway(codes.PAYMENT_GATEWAY_TYPE_WEB_VIEW_BASED, codes.PAYMENT_GATEWAY_FAC_3DS, 'Card')
  answerByPath({
    get_config() {
      navigationRef.navigate('NewRequestScreen')
      return { sale_url: 'https://gateway.example/sale' }
    },
  })
  await openScreen('TopUpWallet', { type: codes.WalletPaymentType.TopUpCash })
  const replies = vi.spyOn(Response.prototype, 'text')
  await amountField.fill('12')
  await button('DONE').click()
  await expect.poll(() => replies.mock.settledResults.some(({ value }) => /sale_url/.test(value))).toBe(true)
  await expect.poll(openRoutes).toEqual(['Home', 'TopUpWallet', 'AddCard', 'NewRequestScreen'])
})

async function askForCharges(charges: () => object | Promise<object>) {
  offerGateway(codes.PAYMENT_GATEWAY_TYPE_WEB_VIEW_BASED, codes.PAYMENT_GATEWAY_PESA_PAL, 'PesaPal')
  answerByPath({ other_charges: charges, driver_wallet: {}, get_url: { payment_url: 'about:blank' } })
  const config = getDefautDriverConfig()
  const trip_config = { ...config.trip_config, other_charges_enabled: 'Y' } as const
  await openScreen(
    'TopUpWallet',
    { type: codes.WalletPaymentType.TopUpCash },
    { company_config: { ...config, trip_config } },
  )
  await amountField.fill('12')
  await button('DONE').click()
}

test('the question about the charges waits until a request is answered', async () => {
  await askForCharges(() => [{ value: 1 }])
  await expect.element(button(/^Pay/)).toBeVisible()
  navigationRef.navigate('NewRequestScreen')
  await expect.element(button(/^Pay/)).not.toBeInTheDocument()
  closeRequest()
  await button(/^Pay/).click()
  await expect.poll(openRoutes).toEqual(['Home', 'TopUpWallet', 'PaymentWebViewPesaPal'])
})

test('if the form has closed, the question about the charges does not appear', async () => {
  const dialog = vi.spyOn(AlertDialog, 'show')
  let answer = (_: object) => {}
  await askForCharges(() => new Promise(resolve => (answer = resolve)))
  navigationRef.reset({ routes: [{ name: 'Home' }] })
  await expect.poll(openRoutes).toEqual(['Home'])
  answer([{ value: 1 }])
  await expect.poll(() => dialog).toHaveBeenCalledOnce()
  await expect.element(button(/^Pay/)).not.toBeInTheDocument()
})

test('a late result of the last payment reaches a driver who is about to pay again', async () => {
  let tell = (_: object) => {}
  const verdict = new Promise<object>(resolve => {
    tell = resolve
  })
  answerByPath({ driver_wallet: {}, history: {}, 'pesapal/view': () => verdict })
  const payment: RunningPayment = {
    route: 'PaymentWebViewPesaPal',
    transaction_id: 'd',
    type: codes.WalletPaymentType.TopUpCash,
    amount: '12',
    driver_id: 7,
    place: 'back',
    knows: 'nothing',
    startedAt: Date.now(),
    openUntil: Date.now(),
  }
  await openScreen('WalletList', undefined, { running_payments: [payment] })
  await button('TOPUP').click()
  await amountField.fill('12')
  tell({ payment_done: 'Y' })
  ;(amountField.element() as HTMLElement).blur()
  await expect.element(sheet).toHaveTextContent('Successfully')
})

test('if only the reply to a transfer was lost, the form closes', async () => {
  const wallet_activities: object[] = []
  answerByPath({
    driver_wallet: { wallet: { wallet_balance: 50 } },
    history: () => ({ wallet_activities }),
    transfer_credit() {
      wallet_activities.push({ txn_number: 1, amount: 12, topup_date: Date.now(), status: 'D' })
      throw new TypeError('Failed to fetch')
    },
  })
  await openScreen('TopUpWallet', { type: codes.WalletPaymentType.TopUpCredit })
  await amountField.fill('12')
  await button('DONE').click()
  await expect.poll(openRoutes).toEqual(['Home'])
})

test('a balance that could not be loaded can be retried, and then money can be taken out', async () => {
  const answers: Parameters<typeof answerByPath>[0] = { driver_wallet: refused(1) }
  answerByPath(answers)
  await openScreen('TopUpWallet', { type: codes.WalletPaymentType.TopUpCredit })
  await amountField.fill('12')
  await expect.element(button('DONE')).toBeDisabled()
  answers.driver_wallet = { wallet: { wallet_balance: 50 } }
  await button('RETRY').click()
  await expect.element(button('DONE')).toBeEnabled()
})

const { TopUpCash } = codes.WalletPaymentType

test.each([
  [codes.PAYMENT_GATEWAY_STRIPE, 'cardlist', { Card: [{ id: 1, last4: '4242' }] }, /4242/, 'ADD CARD'],
  [codes.PAYMENT_GATEWAY_GREENPAY, 'paygate_vault', { token_added: 'Y', cardNumber: '42' }, /42/, 'ADD CARD'],
  [codes.PAYMENT_GATEWAY_MOBILE_MONEY, 'validatephone', { verified: 'Y' }, 'Gateway', undefined],
])(
  'gateway %i: after a lost reply to %s the cards load again when the network is back',
  async (id, path, reply, row, add) => {
    offerGateway(codes.PAYMENT_GATEWAY_TYPE_OTHER, id, 'Gateway')
    const answers: Parameters<typeof answerByPath>[0] = { [path]: lost }
    answerByPath(answers)
    await openScreen('TopUpWallet', { type: TopUpCash })
    await expect.element(button('RETRY')).toBeVisible()
    if (add) expect(button(add).query()).toBeNull()
    expect(page.getByRole('radio').elements()).toEqual([])

    answers[path] = reply
    setOnline(false)
    setOnline(true)
    await page.getByRole('radio', { name: row }).click()
    await expect.element(page.getByRole('radio', { name: row })).toBeChecked()
    await expect.element(button('RETRY')).not.toBeInTheDocument()
  },
)

test.each([
  [codes.PAYMENT_GATEWAY_SENANGPAY, 'sangapay/token'],
  [codes.PAYMENT_GATEWAY_PAY_GATE_VAULT, 'paygate_vault'],
])('at gateway %i a driver whose list of cards is refused can add one', async (id, path) => {
  offerGateway(codes.PAYMENT_GATEWAY_TYPE_OTHER, id, 'Gateway')
  answerByPath({ [path]: refused(4001) })
  await openScreen('TopUpWallet', { type: TopUpCash })
  await expect.element(button('ADD CARD')).toBeVisible()
})

async function typeCard(): Promise<void> {
  const typed = { 'Card Number': '4242424242424242', Expiry: '12/2099', cvv: '123' }
  for (const [name, text] of Object.entries(typed))
    await page.getByRole('textbox', { name, exact: true }).fill(text)
}

test('a card that was saved as the connection broke is chosen once the list has loaded', async () => {
  changeEdition({
    payment_gateway_type: [codes.PAYMENT_CASH, codes.PAYMENT_GATEWAY_TYPE_OTHER],
    payment_gateway_id: [codes.PAYMENT_CASH, codes.PAYMENT_GATEWAY_FISERV],
    payment_gateway_names: ['Cash', 'Gateway'],
  })
  const payment_methods = ['earlier']
  const answers: Parameters<typeof answerByPath>[0] = {
    config: { api_key: 'k', secret_key: 's' },
    'gateways/fiserv': () => Response.json({ paymentToken: { value: 't' } }),
    addcard() {
      payment_methods.push('t')
      answers.cardlist = lost
      return lost()
    },
    cardlist: { payment_methods },
  }
  const server = answerByPath(answers)
  await openScreen('TopUpWallet', { type: TopUpCash })
  const options = page.getByRole('radio')
  await expect.element(options.first()).toBeChecked()
  await button('ADD CARD').click()
  await typeCard()
  await button('ADD CARD').click()
  await expect.poll(() => server.sent('addcard')).toHaveLength(1)
  await expect.element(button('Back')).toBeEnabled()
  await button('Back').click()
  // If the driver presses DONE now, he must not pay in cash.
  await expect.element(options.first()).not.toBeChecked()
  answers.cardlist = { payment_methods }
  setOnline(false)
  setOnline(true)
  await expect.element(options.nth(2)).toBeChecked()
})

test('a refused card does not change the chosen option, and picking a network chooses its option', async () => {
  changeEdition({
    payment_gateway_type: [
      codes.PAYMENT_CASH,
      codes.PAYMENT_GATEWAY_TYPE_OTHER,
      codes.PAYMENT_GATEWAY_TYPE_WEB_VIEW_BASED,
    ],
    payment_gateway_id: [
      codes.PAYMENT_CASH,
      codes.PAYMENT_GATEWAY_FISERV,
      codes.PAYMENT_GATEWAY_MOBILE_MONEY_GHANA,
    ],
    payment_gateway_names: ['Cash', 'Cards', 'Mobile money'],
  })
  const server = answerByPath({ config: refused(1), cardlist: { payment_methods: [] } })
  await openScreen('TopUpWallet', { type: TopUpCash })
  await button('ADD CARD').click()
  await typeCard()
  await button('ADD CARD').click()
  await expect.poll(() => server.asked('cardlist').length).toBeGreaterThan(2)
  await button('Back').click()
  await expect.element(page.getByRole('radio').first()).toBeChecked()

  await page.getByRole('radio', { name: 'MTN' }).click()
  await expect.element(page.getByRole('radio', { name: 'Mobile money' })).toBeChecked()
})

test('a new entry that comes while the wallet is open does not make another one show twice', async () => {
  const pageFrom = (first: number) =>
    Array.from({ length: 10 }, (_, n) => ({ txn_number: first - n, description: 'Trip', amount: 5 }))
  const pages = [pageFrom(30), pageFrom(21)]
  answerByPath({ driver_wallet: {}, 'wallet/history': () => ({ wallet_activities: pages.shift() ?? [] }) })
  await openScreen('WalletList')
  const entry = (number: number) => page.getByText(`#${number}`, { exact: true })
  await expect.element(entry(30)).toBeInTheDocument()
  entry(21).element().scrollIntoView()
  await expect.element(entry(12)).toBeInTheDocument()
  expect(entry(21).elements()).toHaveLength(1)
})

test('the form for a bank account shows three accounts, and DONE only closes it', async () => {
  await openScreen('AddMoneyWallet')
  await amountField.fill('5')
  expect(page.getByText('Card Number').elements()).toHaveLength(3)
  await button('DONE').click()
  await expect.poll(openRoutes).toEqual(['Home'])
})
