/*
 * Plays the driver's part in payments by page, phone, card and native screen against canned server
 * replies, and checks which result he reads, after how long, and what was sent. Page tests open a
 * flow by `openFlow` and end the visit; direct payments go through `pay` or straight to their
 * gateway. Several then pass the first result to `noteRead` and open the wallet, in that order, to
 * see whether later news still arrives. Payments and settings live in the shared store and
 * `RunSettings`, so hooks around each test set them up and take the fakes away.
 */
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { RunSettings } from '#/base/BuildSettings'
import {
  PAYMENT_STATUS_FAILED as FAILED,
  PAYMENT_STATUS_PENDING as PENDING,
  PAYMENT_STATUS_SUCCESS as SUCCESS,
} from '#/config/codes/Constants'
import * as codes from '#/config/codes/paymentCodes'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { PaymentsParams, WayBack } from '#/core/navigation/params/payments'
import { setSessionField, store } from '#/core/store/store'
import { NoAnswer } from '#/net/request/answerOf'
import { payNatively } from '#/platform/nativePayments'
import { answerByPath, lost, refused } from '#/testing/answerByPath'
import { readRepliesAtOnce } from '#/testing/readRepliesAtOnce'
import { cardGateways, createCardRegistration } from './cardGateways'
import { directGateways } from './directGateways'
import { noteRead } from './keptPayments'
import { flowOf, type PageRoute } from './PaymentPage/pageFlows'
import { confirmPayment, pageGateways } from './pageGateways'
import { followPayments, type PaymentResult, pay } from './runningPayments'

const BACK = 'https://platform.example/back'
const recorded = { driver_wallet: {} }
const pending = { payment_status: 'P' }
const paid = { payment_done: 'Y' }
const result = { type: codes.WalletPaymentType.TopUpCash, amount: 10.5 }

const form = { isOpen: () => true, expectForm() {}, begin() {}, askForAnother: async () => false }

/**
 * Skips each wait of at least five seconds and at most `longest`, and moves the clock on by its length. Gives the
 * lengths of the skipped waits.
 */
function skipWaits(longest = 12_500): number[] {
  const waits: number[] = []
  // The real timer and clock are taken before they are replaced. The stubs below rely on them, and
  // would call themselves without end if they looked them up later.
  const { setTimeout } = window
  const { now } = Date
  let skipped = 0
  vi.spyOn(Date, 'now').mockImplementation(() => now() + skipped)
  vi.stubGlobal('setTimeout', (then: () => void, delay = 0) => {
    // Longer timers keep their real length by default, so that a time limit such as the 35 seconds
    // of CGrate does not fire at once. A test of such a limit raises `longest`.
    const isSkipped = delay >= 5000 && delay <= longest
    if (!isSkipped) return setTimeout(then, delay)
    waits.push(delay)
    // The callback still runs later, from a real timer without delay, and the clock moves only
    // then. Overlapping waits add up: two of 5000 begun together move it on by ten seconds.
    return setTimeout(() => {
      skipped += delay
      then()
    })
  })
  return waits
}

function startClock(): void {
  readRepliesAtOnce()
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] })
}

/** Lets the clock run until the step is over, and gives the seconds that it took. */
async function secondsOf(step: Promise<unknown>): Promise<number> {
  const startedAt = Date.now()
  let isOver = false
  step.finally(() => {
    isOver = true
  })
  // A step that needs no timer ends here and counts as 0 seconds. Without this line the least
  // result would be 0.5.
  await vi.advanceTimersByTimeAsync(0)
  // The clock moves by half seconds, so the result is rounded up to the next half: a step that
  // ends after 4.3 seconds gives 4.5.
  while (!isOver) await vi.advanceTimersByTimeAsync(500)
  return (Date.now() - startedAt) / 1000
}

/**
 * `params` come last and may replace the defaults. `report` is called with the status first and
 * the payment's id second; `reported` gives the statuses alone, and tests that need the id take it
 * from `report.mock.lastCall`.
 */
function openFlow(name: string, params: object = {}) {
  const report = vi.fn()
  const route = {
    key: 'page',
    name,
    params: { amount: '10.5', onPaymentDone: report, ...params },
  } as PageRoute
  // `finish` runs its callback at once, so no closing of a screen delays what the flow does next.
  const flow = flowOf(route, { isOpen: () => true, finish: end => end() })
  return { flow, reported: () => report.mock.calls.map(([status]) => status), report }
}

/** Opens the wallet. Returns the results that the driver reads there. */
function openWallet() {
  const heard: PaymentResult['paymentStatus'][] = []
  const close = followPayments(async news => {
    // Reading comes first, as on the real screen: a final result makes `noteRead` forget the
    // payment, whereas after "pending" it stays and can bring more news.
    noteRead(news)
    heard.push(news.paymentStatus)
  })
  onTestFinished(close)
  return heard
}

beforeEach(() => {
  store.dispatch(
    setSessionField('user', { id: 8, dial_code: '+254', phone_number: '700', email: 'a@example.com' }),
  )
  // The store outlives each test. A payment left over from one would turn up as news in the wallet
  // of the next, because the driver's id is 8 in both.
  store.dispatch(setSessionField('running_payments', []))
  Object.assign(RunSettings, {
    RAZORPAY_CHECKOUT_URL: '/checkout.js',
    PAYMENTSOS_API_URL: '/gateway/',
    FISERV_API_URL: '/gateway/',
    CARD_SDK_URL: '/gateway/',
  })
})

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
  // `restoreAllMocks` takes back spies but not stubbed globals, so the `setTimeout` of `skipWaits`
  // needs this call of its own.
  vi.unstubAllGlobals()
})

// Equal fields mean different things by route. With `payment_done` "N" and `payment_success` "1",
// Paystack has been paid and DragonPay has not. For Ambank a pending status outweighs
// `payment_success`, and Asia Hawala's field is spelt `payment_sucess`.
test.each([
  ['PaymentWebViewPaystack', { payment_done: 'N', payment_success: '1' }, SUCCESS],
  ['PaymentWebViewDragonPay', { payment_done: 'N', payment_success: '1' }, FAILED],
  ['PaymentWebViewAmbank', { payment_success: 1, ...pending }, PENDING],
  ['PaymentWebViewGreenPay', { payment_success: 1 }, FAILED],
  ['PaymentWebViewAsiaHawala', { payment_sucess: 1 }, SUCCESS],
] as const)('%s reads %j as status %i', async (route, reply, status) => {
  answerByPath({ v3: reply })
  expect(await confirmPayment(route, { transaction_id: 'd_1' })).toBe(status)
})

// The first two rows do offer an address for the page, so it is the refused top-up or the status
// 429 that must keep it shut. In each row the driver reads "failed" exactly once.
test.each([
  [
    'the wallet refuses the top-up',
    'PaymentWebViewDPO',
    { driver_wallet: refused(1), get_url: { payment_url: BACK } },
  ],
  [
    'the gateway is overrun',
    'PaymentWebViewDPO',
    { ...recorded, get_url: { payment_url: BACK, status: 429 } },
  ],
  ['the bank has no account of ours', 'PaymentWebViewAmbank', recorded],
  ['there is no order', 'PaymentWebViewRazorPay', { ...recorded, razorpay: { user_info: {} } }],
])('no page opens when %s', async (_, name, answers) => {
  answerByPath(answers)
  const { flow, reported } = openFlow(name)
  expect(await flow.open()).toBeUndefined()
  expect(reported()).toEqual([FAILED])
})

const euro = { currency_code: 'EUR', currency_exchange_rate: 2 }

// The last column lists the amounts asked of the gateway. At a rate of 2, 10.5 becomes 21. No
// reply or refusal 4001 means that there is no second currency, so 10.5 stands; after refusal 1 or
// a lost reply the right amount is unknown, and BillPlz must ask for none.
test.each([
  ['PaymentWebViewPesaPal', 'refuses to tell the second currency', refused(1), ['10.5']],
  ['PaymentWebViewBillPlz', 'tells the second currency', { currency: euro }, ['21']],
  ['PaymentWebViewBillPlz', 'knows no second currency', undefined, ['10.5']],
  ['PaymentWebViewBillPlz', 'finds no second currency', refused(4001), ['10.5']],
  ['PaymentWebViewBillPlz', 'refuses to tell the second currency', refused(1), []],
  ['PaymentWebViewBillPlz', 'does not answer', lost, []],
])('%s gets the right amount or none if the server %s', async (name, _, secondary_currency, amounts) => {
  // `beforeEach` does not reset this field, so the euro of one row would otherwise still be there
  // for the next.
  onTestFinished(() => void store.dispatch(setSessionField('secondary_company_currency', undefined)))
  const server = answerByPath({
    ...recorded,
    secondary_currency,
    history: {},
    get_url: { payment_url: BACK, url: BACK },
  })
  const { flow, reported } = openFlow(name)
  const page = await flow.open()
  expect(server.asked('get_url').map(({ amount }) => amount)).toEqual(amounts)
  expect(!!page).toBe(amounts.length > 0)
  expect(reported()).toEqual(page ? [] : [FAILED])
  // A top-up that nobody can pay must not wait in the wallet.
  expect(server.sent('driver_wallet')).toHaveLength(amounts.length)
})

/**
 * Unlike `lost`, this ends only by a time limit of the caller: the same visit takes 0 seconds with
 * `lost` and 4.5 with this.
 */
const hangs = () => new Promise<object>(() => {})

// Once the listed answers are used up, each further question is answered with "paid". For 3-D
// Secure the third check brings success at 22.5 seconds, which fits a first one after 12.5 and two
// more at intervals of 5.
test.each([
  ['PaymentWebViewPesaPal', 'leaves', [], SUCCESS, 0],
  ['PaymentWebViewPesaPal', 'leaves', [{}], FAILED, 0],
  ['PaymentWebViewPesaPal', 'leaves', [lost], PENDING, 0],
  ['PaymentWebViewPesaPal', 'leaves', [hangs], PENDING, 4.5],
  ['PaymentWebViewTouchNGo', 'leaves', [pending], PENDING, 0],
  ['PaymentWebViewRazorPay', 'leaves unseen', [], SUCCESS, 2],
  ['PaymentWebViewTeleBirr', 'leaves unseen', [{}], PENDING, 1],
  ['PaymentWebViewFlutterWave', 'has finished', [], SUCCESS, 5],
  ['PaymentWebViewFAC3DS', 'has finished', [pending, pending], SUCCESS, 22.5],
  ['PaymentWebViewPesaPal', 'has finished', [hangs], PENDING, 20],
] as const)(
  '%s: the driver pays and %s; after the answers %j he reads status %i within %d seconds',
  async (...row) => {
    const [name, end, first, status, seconds] = row
    // `shift` below empties the list, so it works on a copy and leaves the row of the table as it
    // is.
    const answers: (object | typeof lost)[] = [...first]
    for (const route of ['PaymentWebViewFAC3DS', 'PaymentWebViewRazorPay'] as const)
      vi.spyOn(pageGateways[route], 'start').mockResolvedValue({ source: { html: '' } })
    const confirmation = () => answers.shift() ?? paid
    answerByPath({
      ...recorded,
      history: {},
      view: confirmation,
      get_order_info: confirmation,
      v3: { url: BACK, payment_url: BACK, checkout_url: BACK, toPayUrl: BACK },
    })
    const { flow, reported, report } = openFlow(name)
    await flow.open()
    // The clock is faked only once the page is open, so the seconds cover the end of the visit
    // alone.
    startClock()
    // "leaves" gives false and false, "leaves unseen" true and false, "has finished" true and
    // true.
    expect(await secondsOf(flow.leave(end !== 'leaves', end === 'has finished'))).toBe(seconds)
    expect(reported()).toEqual([status])
    noteRead({ ...result, paymentStatus: status, transaction_id: report.mock.lastCall?.[1] })
    const heard = openWallet()
    await vi.advanceTimersByTimeAsync(60_000)
    // A success already read is not told again. After "failed" or "pending" the later success is
    // still news, and once it is read no payment may remain in the store.
    expect(heard).toEqual(status === SUCCESS ? [] : [SUCCESS])
    expect(store.getState().session.running_payments).toEqual([])
  },
)

test.each([
  ['is paid', 'C', paid, [SUCCESS]],
  ['is refused', 'F', {}, [FAILED]],
])('a payment whose answer was lost reads as pending, until it %s', async (...row) => {
  const [, status, verdict, news] = row
  skipWaits()
  const wallet_activities: object[] = []
  let answer: Parameters<typeof answerByPath>[0][string] = lost
  const server = answerByPath({
    ...recorded,
    // A function, so that each request sees the entry that is added to the array further down.
    // `view` reads `answer` in the same way.
    history: () => ({ wallet_activities }),
    get_url: { payment_url: BACK, return_url: BACK },
    view: () => answer,
  })
  const { flow, reported, report } = openFlow('PaymentWebViewPesaPal')
  await flow.open()
  await flow.returned(BACK)
  expect(reported()).toEqual([PENDING])
  noteRead({ ...result, paymentStatus: PENDING, transaction_id: report.mock.lastCall?.[1] })
  answer = pending
  const heard = openWallet()
  await expect.poll(() => server.sent('view').length).toBeGreaterThan(2)
  // The driver has already read "pending", so another pending answer is no news to him.
  expect(heard).toEqual([])
  // The history dates its entries in seconds, hence the division. `Date.now` includes the skipped
  // waits, so the entry is not dated before the payment began.
  wallet_activities.push({ txn_number: 1, amount: 10.5, topup_date: Date.now() / 1000, status })
  answer = verdict
  await expect.poll(() => heard).toEqual(news)
})

test("Asia Hawala's page is opened by a form, and no value can add a field to it", async () => {
  store.dispatch(setSessionField('company', { company_currency: 'IQD' }))
  // If the values were joined unescaped, the "&" here would add a second `amount` of 2, and the
  // "+" in the key would be read as a space.
  const callback_url = `${BACK}?a=1&amount=2`
  const server = answerByPath({
    ...recorded,
    get_url: { url: 'https://gateway.example/pay', callback_url, merchant_key: 'k+y' },
  })
  const page = await openFlow('PaymentWebViewAsiaHawala').flow.open()
  const [{ transaction_id }] = server.sent('driver_wallet')
  expect(server.sent('asiahawala/get_url')).toEqual([
    { amount: '10.5', transaction_id, description: 'Topup' },
  ])
  expect(page).toMatchObject({
    source: { uri: 'https://gateway.example/pay', method: 'POST' },
    returnUrl: callback_url,
  })
  // Comparing the whole list of pairs, not an object made from them, also reveals a repeated or
  // additional field.
  expect([...new URLSearchParams((page?.source as { body?: string } | undefined)?.body)]).toEqual([
    ['merchantkey', 'k+y'],
    ['currency_code', 'IQD'],
    ['amount', '10.5'],
    ['transactionid', transaction_id],
    ['lc', 'en_US'],
    ['notify_url', callback_url],
  ])
})

test("a driver's name cannot end the script of the checkout, and the order's id replaces the phone's", async () => {
  const full_name = '</script><script>alert("`")</script>'
  answerByPath({
    config: { return_url: BACK },
    order: { order_id: 'o', transaction_id: 'theirs', user_info: { full_name } },
  })
  const page = await pageGateways.PaymentWebViewRazorPay.start({ amount: '1', transaction_id: 'ours' })
  const { scripts } = new DOMParser().parseFromString((page.source as { html: string }).html, 'text/html')
  // A name that closed its script element early would make the parser find a third one.
  expect(scripts).toHaveLength(2)
  // The pattern takes the text from the first "{" to the last "}" of one line. Parsing it as JSON
  // must give back the name unchanged, not a stripped one.
  expect(JSON.parse(/\{.*\}/.exec(scripts[1]?.text ?? '')?.[0] ?? '').prefill.name).toBe(full_name)
  expect(page).toMatchObject({ transaction_id: 'theirs', returnUrl: `${BACK}/theirs` })
})

// The status counts only in capitals. Even "COMPLETED" is not yet a success: the server is asked
// as well, and its answer here is pending.
test.each([
  ['COMPLETED', PENDING],
  ['completed', FAILED],
])('a card charged without a page (%s) is in no address', async (payment_status, status) => {
  skipWaits()
  const server = answerByPath({ ...recorded, get_url: { payment_status }, view: pending })
  const paymentDone = vi.fn()
  await openFlow('PaymentWebViewFiserv', {
    card_number: '4242',
    expiry: '07/2099',
    cvv: '739',
    paymentDone,
  }).flow.open()
  expect(paymentDone.mock.calls.map(([told, page]) => [told, page])).toEqual([[status, 'page']])
  expect(server.sent('get_url')).toMatchObject([{ card_no: '4242', expiry: '07/2099', cvv: '739' }])
  // The card's fields belong in what is sent, as checked above. These three names are all that the
  // address may carry.
  expect(Object.keys(server.asked('get_url')[0] ?? {})).toEqual(['amount', 'transaction_id', 'description'])
})

test('a sale with 3-D Secure reads as pending after five checks, even if one of them is lost', async () => {
  vi.spyOn(pageGateways.PaymentWebViewFAC3DS, 'start').mockResolvedValue({
    source: { html: '' },
    returnUrl: BACK,
  })
  const answers = [lost, pending]
  const server = answerByPath({ ...recorded, view: () => answers.shift() ?? pending })
  const { flow, reported } = openFlow('PaymentWebViewFAC3DS')
  await flow.open()
  startClock()
  // This fits 12.5 seconds before the first check and four intervals of 5. The lost reply uses up
  // one of the five checks but does not end them.
  expect(await secondsOf(flow.returned(BACK))).toBe(32.5)
  expect(server.sent('fac/view')).toHaveLength(5)
  expect(reported()).toEqual([PENDING])
})

test('a payment by Safaricom reads as pending after five checks, the first after five seconds', async () => {
  startClock()
  const server = answerByPath({ ...recorded, safari: pending })
  const [gateway, charge] = [codes.PAYMENT_GATEWAY_SAFARICOM, { type: result.type, amount: 10 }]
  const payment = pay(
    { ...charge, gateway },
    ({ transaction_id }, visit) => directGateways[gateway]?.pay('10', transaction_id, visit),
    form,
  )
  // The gateway waits 5 seconds before it returns "unsettled"; the first check follows then, and
  // the other four at intervals of 5, which makes 25.
  expect(await secondsOf(payment)).toBe(25)
  expect(await payment).toMatchObject({ paymentStatus: PENDING })
  expect(server.sent('safari/payment')).toMatchObject([{ amount: '10', mobile: '254700' }])
  expect(server.sent('safari/view')).toHaveLength(5)
})

/** Lets the driver end his visit to a gateway's page in this way. */
function visitGateway(way: WayBack): void {
  // No page is shown. The visit ends in the given way as soon as the application tries to open it.
  vi.spyOn(NavigationService, 'push').mockImplementation((_, params) =>
    (params as PaymentsParams['GatewayPage']).onBack?.(way),
  )
}

test.each([
  ['comes back from', 'returned', []],
  ['says that he has finished at', 'finished', []],
  ['leaves', 'broken off', [FAILED]],
  ['may have finished at', 'unseen', [PENDING]],
] as const)(
  'a driver who %s his bank before its result is known reads in the end that he has paid',
  async (...row) => {
    const [, way, before] = row
    skipWaits()
    visitGateway(way)
    const entry = { txn_number: 1, amount: 10.5, topup_date: Date.now() / 1000, status: 'P' }
    // The history is empty at first, then holds the entry as pending, and from the third request
    // on as paid. Przelewy24 has no `confirm` here, so only this history can tell the result.
    const histories = [[], [entry]]
    answerByPath({
      ...recorded,
      history: () => ({ wallet_activities: histories.shift() ?? [{ ...entry, status: 'C' }] }),
      'stripe/config': { stripe_key: 'pk' },
      p24token: { client_secret: 's' },
      // The bank page makes the gateway show a visit, and the same status after it means that the
      // bank has not decided. That becomes "unsettled" or "left", depending on how the visit
      // ended. Each request gets a new `Response`, because a body can be read only once.
      payment_intents: () => Response.json({ bankPage: BACK, paymentIntent: { status: 'requires_action' } }),
    })
    const result = await pay(
      { type: codes.WalletPaymentType.TopUpCash, amount: 10.5 },
      (_, visit) => directGateways[codes.PAYMENT_GATEWAY_STRIPE_P24]?.pay('10.5', 'd', visit),
      form,
    )
    if (result) noteRead(result)
    const heard = openWallet()
    const all = () => [result?.paymentStatus, ...heard]
    await expect.poll(all).toEqual([...before, SUCCESS])
  },
)

// Only a readable status decides: the text "1" is paid and the number 3 refused. An error page or
// an empty object says nothing about the money, so the driver reads "pending".
test.each([
  ['paid', Response.json({ paymentStatus: '1' }), SUCCESS],
  ['refused', Response.json({ paymentStatus: 3 }), FAILED],
  ['unreadable', new Response('<h1>Bad gateway</h1>', { status: 502 }), PENDING],
  ['empty', Response.json({}), PENDING],
])('a payment in native screens whose answer is %s', async (_, answer, status) => {
  Object.assign(RunSettings, { NATIVE_PAYMENT_URL: '/native' })
  answerByPath({ '/native/id': answer, '/native': Response.json({ id: 'id', url: BACK, return_url: BACK }) })
  const payment = { amount: 1, transaction_id: 'd', selectedPaymentGatewayId: codes.PAYMENT_GATEWAY_MOL_PAY }
  expect(await payNatively(payment, async () => {})).toMatchObject({ paymentStatus: status })
})

const visit = { ...form, show: async () => true }

test('without an answer CGrate is awaited for 35 seconds, and the payment does not count as failed', async () => {
  const waits = skipWaits(35_000)
  // The request to CGrate ends only when its signal is aborted, so the gateway's own limit has to
  // end it. Other requests succeed at once, among them the top-up that must be recorded first.
  vi.spyOn(window, 'fetch').mockImplementation(async (address, init) =>
    String(address).includes('c_grate')
      ? new Promise((_, reject) => init?.signal?.addEventListener('abort', reject))
      : new Response('{"status":1}'),
  )
  const payment = directGateways[codes.PAYMENT_GATEWAY_CGRATE]?.pay('10', 'd', visit)
  await expect(payment).rejects.toBeInstanceOf(NoAnswer)
  expect(waits).toContain(35_000)
})

test('the vault charges no card for a top-up that the wallet has refused', async () => {
  // The vault would accept the charge, so only the refused top-up can stop it.
  const server = answerByPath({ driver_wallet: refused(1), make_payment: { payment_success: 1 } })
  await expect(
    cardGateways[codes.PAYMENT_GATEWAY_PAY_GATE_VAULT]?.pay?.({ amount: '10' }, visit),
  ).rejects.toThrow()
  expect(server.sent('make_payment')).toEqual([])
})

const cardForm = { ...form, handOver() {} }
const typedCard = {
  cardHolder: 'Ada Marsh',
  nickname: '',
  cardNumber: '4242',
  expiry: '12/2099',
  cvc: '123',
}
const settings = ['api_key', 'secret_key', 'app-id', 'public-key', 'api-version', 'x-payments-os-env']
const config = Object.fromEntries(settings.map(name => [name, 'x']))

const cardKeepers = [codes.PAYMENT_GATEWAY_FISERV, codes.PAYMENT_GATEWAY_PAYMENTS_OS]

test.each(cardKeepers)('gateway %i saves no card without a token', async id => {
  const server = answerByPath({ config, '/gateway/': {}, addcard: {} })
  await expect(cardGateways[id]?.register?.(typedCard, cardForm)).rejects.toThrow('no token')
  expect(server.sent('addcard')).toEqual([])
})

// If the card was not saved, the second press sends it again. If it was, the list shows it and one
// press is enough. If the list fails too, the first press is rejected, but the second finds the
// card there and must not send it again.
test.each(
  cardKeepers.flatMap(
    id =>
      [
        [id, 'was not saved', false, true, 2, 2],
        [id, 'was saved', true, true, 1, 1],
        [id, 'was saved, and the list cannot be read', true, false, 2, 1],
      ] as const,
  ),
)('gateway %i: the reply is lost for a card that %s', async (id, _, isSaved, isListed, presses, calls) => {
  const payment_methods: string[] = []
  let isListLost = false
  const server = answerByPath({
    config,
    '/gateway/': () => Response.json({ token: 't', paymentToken: { value: 't' } }),
    addcard() {
      // The current request is already counted, so the first one sees a length of 1.
      const isFirst = server.sent('addcard').length === 1
      if (isSaved || !isFirst) payment_methods.push('t')
      // The list fails only for the one reading after the card was sent. The reading before it
      // succeeds, and so does the one at the next press.
      isListLost = !isListed
      return isFirst ? lost() : {}
    },
    cardlist() {
      const answer = isListLost ? lost() : { payment_methods }
      isListLost = false
      return answer
    },
  })
  // The presses share one registration, so what it knows of the first attempt is still there at
  // the second.
  const register = createCardRegistration(id)
  for (let press = 1; press < presses; press++) await expect(register(typedCard, cardForm)).rejects.toThrow()
  expect(await register(typedCard, cardForm)).toMatchObject({ reloads: true })
  expect(payment_methods).toEqual(['t'])
  expect(server.sent('addcard')).toHaveLength(calls)
})

test('if the list could not be read before, an older card is not taken for the one that was not saved', async () => {
  const answers: Parameters<typeof answerByPath>[0] = {
    config,
    '/gateway/': () => Response.json({ token: 't' }),
    cardlist: refused(1),
    addcard() {
      // The older card appears only after the lost reply. With no earlier list to compare, it
      // could pass for the new card, so the attempt has to be rejected.
      answers.cardlist = { payment_methods: ['old'] }
      return lost()
    },
  }
  answerByPath(answers)
  await expect(
    createCardRegistration(codes.PAYMENT_GATEWAY_PAYMENTS_OS)(typedCard, cardForm),
  ).rejects.toThrow()
})
