/*
 * Tests how payments are made, kept and later settled, against a faked server and a faked clock. A
 * test either pays through `pay` or `payOrAsk`, or puts payments into the session with `remember`,
 * as if made earlier. Then it lets time pass and looks at the result, or at what `openWallet` has
 * heard. `noteRead` stands for the driver reading a result, which decides whether he is told it
 * again. The store is shared by the tests, so the driver and the kept payments are set anew before
 * each one.
 */
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import {
  PAYMENT_STATUS_FAILED as FAILED,
  type PaymentStatus,
  PAYMENT_STATUS_PENDING as PENDING,
  PAYMENT_STATUS_SUCCESS as SUCCESS,
} from '#/config/codes/Constants'
import {
  PAYMENT_GATEWAY_MOBILE_MONEY,
  PAYMENT_GATEWAY_SAFARICOM,
  WalletPaymentType,
} from '#/config/codes/paymentCodes'
import type { RunningPayment } from '#/core/store/SessionRecord'
import { setSessionField, setTripField, store } from '#/core/store/store'
import { NoAnswer } from '#/net/request/answerOf'
import { answerByPath, lost, refused } from '#/testing/answerByPath'
import { readRepliesAtOnce } from '#/testing/readRepliesAtOnce'
import { directGateways } from './directGateways'
import { noteRead } from './keptPayments'
import { wait } from './paymentService'
import { followPayments, type PaymentForm, pay as payFor, type Step } from './runningPayments'

const SECOND = 1000
/**
 * The same amount as the entry with which a history starts, so that a test fails if an old entry
 * is taken for the new payment.
 */
const charge = { type: WalletPaymentType.TopUpCash, amount: 8.2 }
/**
 * With `isCash` a missing entry means something else: the request never arrived and counts as
 * failed, while a charge may still have taken money.
 */
const cashTopUp = { ...charge, isCash: true }
const withdrawal = { ...charge, type: WalletPaymentType.Withdraw, isCash: true }

type Money = Parameters<typeof payFor>[0]

/**
 * Pays from a form that stays open and lets everything happen. Only the answer to the question
 * about another payment is left to the test.
 */
const payOrAsk = (money: Money, step: Step, askForAnother: PaymentForm['askForAnother']) =>
  payFor(money, step, { askForAnother, begin() {}, isOpen: () => true, expectForm() {} })

/** Pays. If the driver is asked, he wants another payment. */
const pay = (money: Money, step: Step) => payOrAsk(money, step, async () => true)

const succeed = async (): Promise<PaymentStatus> => SUCCESS

/**
 * Runs the timers that fall due and lets promises settle in between, so a chain of waits and
 * replies moves on as it would in real time.
 */
const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * SECOND)

/** A wallet's history that already has a top-up of the same amount, paid a moment ago. */
function startHistory() {
  // The number is the count of entries before this one, so the first entry is 0. That is the '0'
  // which tests list in `knownEntries`. The date is in whole seconds, as opposed to the phone's
  // milliseconds.
  const entry = (status: string, fields: object = {}) => ({
    txn_number: entries.length,
    amount: 8.2,
    topup_date: Math.floor(Date.now() / SECOND),
    status,
    ...fields,
  })
  const entries: object[] = []
  const history = {
    isReadable: true,
    // Puts the newest entry first and returns the very object in the list, so a test can change
    // its status later.
    enter(status: string, fields?: object) {
      const entered = entry(status, fields)
      entries.unshift(entered)
      return entered
    },
    // Gives ten entries from `start` on, as one page of the history. While `isReadable` is false,
    // it refuses.
    answer({ start = 0 } = {}) {
      return history.isReadable ? { wallet_activities: entries.slice(start, start + 10) } : refused(1)
    },
  }
  // This credit is there before any payment starts. It must never count as proof of one.
  history.enter('C')
  return history
}

/** A server that only answers questions about the history. */
function startServer() {
  const history = startHistory()
  // The answer is worked out at each request, so entries made later are seen by the next question.
  answerByPath({ history: () => history.answer() })
  return history
}

const signInAs = (id: number) => store.dispatch(setSessionField('user', { id }))

/**
 * Replaces the whole list. Called without payments, it empties it.
 */
const remember = (...payments: RunningPayment[]) =>
  store.dispatch(setSessionField('running_payments', payments))

/** A kept payment that began `age` seconds ago, after which its bank has three minutes. */
function kept({ age = 0, ...fields }: Partial<RunningPayment> & { age?: number } = {}): RunningPayment {
  // With an age of 20 the bank still has 160 seconds; with 200 its time ended 20 seconds ago.
  const startedAt = Date.now() - age * SECOND
  const times = { startedAt, openUntil: startedAt + 180 * SECOND }
  // Driver 8 is the one who is signed in before each test. The fields come last, so a test can
  // replace any of these. Unless it gives `knownEntries`, none are set.
  return {
    ...charge,
    ...times,
    transaction_id: 'last',
    driver_id: 8,
    place: 'back',
    knows: 'nothing',
    ...fields,
  }
}

/**
 * A kept payment with a route can be asked about at its gateway, here by 'dpo/view'. Without a
 * route only the history can tell.
 */
const atGateway = { route: 'PaymentWebViewDPO' } as const

/** Opens the wallet. Returns the amounts and results that the driver reads there. */
function openWallet() {
  const heard: number[][] = []
  // Notes the news as read before it is recorded, as if the driver had closed the message at once.
  // A result that appears twice in `heard` was therefore really told twice.
  const close = followPayments(async news => {
    noteRead(news)
    heard.push([news.amount, news.paymentStatus])
  })
  // Ends the questions with the test, so that they do not run on into the next one.
  onTestFinished(close)
  return { heard, close }
}

/**
 * The application's error for a reply that never came. It leaves open whether money has moved,
 * unlike a refusal.
 */
const loseReply = () => Promise.reject(new NoAnswer('No reply'))

/** Gives an object that gets the payment's result once it is there. */
function follow<Result>(payment: Promise<Result>) {
  // Stays without a result until the payment resolves. A test can look at it between two steps of
  // the clock, where awaiting the payment would block, since the clock moves only when told to.
  const state: { result?: Result } = {}
  payment.then(result => Object.assign(state, { result }))
  return state
}

beforeEach(() => {
  readRepliesAtOnce()
  // Only these three are faked. Other timers stay real, and `pass` does not move them.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] })
  signInAs(8)
  remember()
})

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

// Both times lie within the bank's three minutes. If the connection breaks, it does so after two
// seconds, long before the money arrives.
test.each([
  [20, false],
  [170, false],
  [20, true],
  [170, true],
])('a payment whose bank needs %i seconds succeeds, connection breaks: %s', async (seconds, breaks) => {
  const history = startHistory()
  const server = answerByPath({
    history: () => history.answer(),
    async pegpay() {
      // The credit comes at its own time, whether or not the request still has a connection.
      wait(seconds * SECOND).then(() => history.enter('C'))
      await wait((breaks ? 2 : seconds) * SECOND)
      return breaks ? lost() : { payment_done: 'Y' }
    },
  })
  const gateway = directGateways[PAYMENT_GATEWAY_MOBILE_MONEY]
  // The real gateway pays here with its own time limit, so the test also covers how long it is
  // willing to wait.
  const payment = follow(
    pay({ ...charge, timeLimit: gateway?.timeLimit }, (_, visit) => gateway?.pay('8.2', 'd', visit)),
  )
  // One second before the bank is done nothing may be known yet. Five seconds after it the result
  // must be there.
  await pass(seconds - 1)
  expect(payment.result).toBeUndefined()
  await pass(6)
  expect(payment.result).toMatchObject({ paymentStatus: SUCCESS })
  // After a break the charge must not be sent again, or the driver would pay twice.
  expect(server.sent('pegpay')).toHaveLength(1)
})

test('on a phone whose clock is fast, a paid charge does not read as failed', async () => {
  // Twenty minutes are far more than the payment takes, so without a correction the credit would
  // seem older than the payment itself.
  const ahead = 20 * 60 * SECOND
  store.dispatch(setTripField('clockAhead', ahead))
  const history = startServer()
  const payment = follow(
    pay(charge, () => {
      // The server dates the entry by the right time, which is twenty minutes behind this phone.
      history.enter('C', { topup_date: Math.floor((Date.now() - ahead) / SECOND) })
      return loseReply()
    }),
  )
  await pass(6)
  // `beforeEach` does not reset this field, so it has to be cleared here for the tests that
  // follow.
  store.dispatch(setTripField('clockAhead', undefined))
  expect(payment.result).toMatchObject({ paymentStatus: SUCCESS })
})

// The columns are the payment, the entry that it leaves in the history, the seconds for which the
// search goes on, and the result. With 0 the entry settles it within six seconds. With 60 nothing
// may be said at 59 seconds, and the verdict must be there at 65. An amount of 8.21 and a date of
// 5, seconds after the start of 1970, are near misses that must not match.
test.each([
  ['a charge that was credited', charge, ['C'], 0, SUCCESS],
  ['a charge that was declined', charge, ['F'], 0, FAILED],
  ['a charge that never arrived', charge, [], 60, PENDING],
  ['a charge that was only announced', charge, ['P'], 60, PENDING],
  ['a charge beside other money', charge, ['C', { amount: 8.21 }], 60, PENDING],
  ['a charge beside the same amount of another day', charge, ['C', { topup_date: 5 }], 60, PENDING],
  ['a request for cash that never arrived', cashTopUp, [], 60, FAILED],
  ['a request for cash that was taken', cashTopUp, ['P'], 0, PENDING],
  ['a withdrawal that was taken', withdrawal, ['P'], 0, PENDING],
  ['a withdrawal beside a credit', withdrawal, ['C'], 60, FAILED],
] as const)(
  'the history settles the lost reply of %s',
  async (_, money, [status, fields], seconds, paymentStatus) => {
    const history = startServer()
    const payment = follow(
      pay(money, () => {
        // The entry is made before the reply is lost, so the server did get the request. Without a
        // status nothing has arrived.
        if (status) history.enter(status, fields)
        return loseReply()
      }),
    )
    // A verdict before this moment would be a guess, since the entry might still come.
    if (seconds) {
      await pass(seconds - 1)
      expect(payment.result).toBeUndefined()
    }
    await pass(6)
    expect(payment.result).toMatchObject({ type: money.type, amount: 8.2, paymentStatus })
  },
)

test('a withdrawal without any answer reads as pending, and as requested once the history can be read', async () => {
  const history = startServer()
  const payment = follow(
    pay(withdrawal, () => {
      // The history fails at the same moment as the reply, although the withdrawal is in it.
      // Nothing can prove it for now.
      history.isReadable = false
      history.enter('P')
      return loseReply()
    }),
  )
  await pass(70)
  // `isCash` is false although the withdrawal was started with true. That marks it as unknown, not
  // as a request that has arrived.
  expect(payment.result).toMatchObject({ paymentStatus: PENDING, isCash: false })
  if (payment.result) noteRead(payment.result)
  const { heard } = openWallet()
  await pass(20)
  // The driver has read "pending" already, and without the history there is nothing new to tell
  // him.
  expect(heard).toEqual([])
  history.isReadable = true
  await pass(20)
  // The status is the same as before, yet it is told: now the entry shows that the request has
  // arrived.
  expect(heard).toEqual([[8.2, PENDING]])
})

test('the open wallet asks about several payments until each is settled, and tells each result once', async () => {
  const history = startHistory()
  // Read at each question, so the test can change what the server says while the wallet is open.
  const verdicts: Record<string, object> = {
    slow: { payment_status: 'P' },
    declined: { payment_status: 'P' },
  }
  const server = answerByPath({
    history: () => history.answer(),
    'paystack/paystack_get_order_info': () => verdicts.slow,
    'pesapal/view': () => verdicts.declined,
  })
  const startedAt = Date.now()
  // Payments a and b can be asked about at their gateways, and c can be found in the history.
  // Payment d belongs to another driver. Payment e has neither a route nor known entries, so
  // nothing can settle it.
  remember(
    kept({ route: 'PaymentWebViewPaystack', transaction_id: 'a', amount: '1', knows: 'pending' }),
    kept({ route: 'PaymentWebViewPesaPal', transaction_id: 'b', amount: '2', knows: 'failed' }),
    kept({ transaction_id: 'c', knownEntries: ['0'] }),
    kept({ transaction_id: 'd', amount: 4, driver_id: 9, knownEntries: [] }),
    kept({ transaction_id: 'e', amount: 5 }),
  )
  const { heard } = openWallet()
  await pass(20)
  expect(heard).toEqual([])
  // Fits c, the one payment of 8.2, whose list of known entries does not contain it.
  history.enter('C')
  await pass(20)
  expect(heard).toEqual([[8.2, SUCCESS]])
  // Payment a turns from pending to paid, which is news. Payment b turns to failed, which the
  // driver has read before, so it is not told.
  verdicts.slow = { payment_done: 'Y' }
  verdicts.declined = { payment_status: 'F' }
  await pass(130)
  // The amounts were kept as texts for a and b, but are told as numbers.
  expect(heard).toEqual([
    [8.2, SUCCESS],
    [1, SUCCESS],
  ])
  expect(store.getState().session.running_payments).toMatchObject([
    { transaction_id: 'b' },
    { transaction_id: 'd' },
    { transaction_id: 'e' },
  ])
  // A payment that read as failed may still be paid, but not after a day. If the server cannot be asked about a
  // payment, nothing more will ever be known of it.
  const asked = server.sent('view').length
  await pass(2 * 60 * 60)
  // Fewer than 45 questions in two hours means that, on average, more than two and a half minutes
  // lie between them.
  expect(server.sent('view').length - asked).toBeLessThan(45)
  // Moves the date without running the timers in between. The half hour after it gives the next
  // round time to drop what is too old.
  vi.setSystemTime(startedAt + 24 * 60 * 60 * SECOND)
  await pass(30 * 60)
  // The payment of the other driver is not touched while driver 8 is signed in.
  expect(store.getState().session.running_payments).toMatchObject([{ transaction_id: 'd' }])
})

test('a payment that is settled while the driver still reads "pending" is told again', async () => {
  startServer()
  // The payment is over and its result is stored, so no server has to be asked. What counts is
  // that the result differs from what was read.
  remember(kept({ ...atGateway, place: 'over', result: SUCCESS }))
  noteRead({ transaction_id: 'last', paymentStatus: PENDING })
  const { heard } = openWallet()
  await pass(1)
  expect(heard).toEqual([[8.2, SUCCESS]])
})

test('two payments of the same amount are not taken for each other, whichever is paid first', async () => {
  const history = startServer()
  remember(kept({ knownEntries: ['0'], knows: 'pending' }))
  // Lets a second pass so that the two payments do not begin at the same moment.
  await pass(1)
  const second = await pay(charge, () => {
    // This credit belongs to the second payment, which gets its result from the step. The first
    // one, older and still open, must not claim it.
    history.enter('C')
    return succeed()
  })
  if (second) noteRead(second)
  const { heard } = openWallet()
  await pass(60)
  expect(heard).toEqual([])
  // The next credit of this amount can only be that of the first payment.
  history.enter('C')
  await pass(20)
  expect(heard).toEqual([[8.2, SUCCESS]])
})

test('a payment on its way is not called failed if the next one is refused, and is told when it is paid', async () => {
  const history = startServer()
  // This is the first payment's own entry: number 1, which is not among its known entries. The
  // object is kept so that it can be credited later.
  const entry = history.enter('P')
  remember(kept({ knownEntries: ['0'], knows: 'pending' }))
  await pass(1)
  // A plain text is how a server refuses. It must end the second payment without touching the
  // first.
  const second = await pay(charge, () => Promise.reject('Refused'))
  if (second) noteRead(second)
  const { heard } = openWallet()
  // Goes well beyond the three minutes of the bank. An entry that is still pending is neither a
  // failure nor news.
  await pass(300)
  expect(heard).toEqual([])
  entry.status = 'C'
  await pass(60)
  expect(heard).toEqual([[8.2, SUCCESS]])
})

test.each(['F', 'P'])(
  'a payment that was broken off at the gateway (%s) is not taken for the next one',
  async status => {
    const history = startServer()
    const brokenOff = await pay(charge, async () => {
      // The gateway has left an entry for a payment that the driver gave up. With 'F' it is
      // declined, with 'P' it stays open for good.
      history.enter(status)
      return 'left' as const
    })
    // The form is still open and the driver came back without paying, so this reads as failed even
    // beside a pending entry.
    expect(brokenOff).toMatchObject({ paymentStatus: FAILED })
    if (brokenOff) noteRead(brokenOff)
    const paid = await pay(charge, () => {
      history.enter('C')
      return succeed()
    })
    if (paid) noteRead(paid)
    const { heard } = openWallet()
    await pass(400)
    // Both results were read. Neither may be told again, and the credit of the second must not
    // turn the first into a success.
    expect(heard).toEqual([])
  },
)

test('a payment whose page closes for a job may still succeed, and is told then', async () => {
  const history = startServer()
  // The form is gone, so a page that closes says nothing about what the driver wanted.
  const form = { askForAnother: async () => true, begin() {}, isOpen: () => false, expectForm() {} }
  const payment = follow(payFor(charge, async () => 'left' as const, form))
  await pass(30)
  // The same 'left' reads as failed while the form is open. Here it must stay pending, because the
  // payment may still go through.
  expect(payment.result).toMatchObject({ paymentStatus: PENDING })
  history.enter('C')
  const { heard } = openWallet()
  await pass(20)
  expect(heard).toEqual([[8.2, SUCCESS]])
})

/**
 * 'refused' and 'not paid' give the same empty reply. They differ in the history, where the test
 * enters a declined payment for 'refused'. 'nothing' breaks the connection, while 'nothing yet'
 * leaves the question open without end.
 */
const SAYS = {
  paid: { payment_done: 'Y' },
  refused: {},
  'not paid': {},
  pending: { payment_status: 'P' },
  nothing: lost,
  'nothing yet': () => new Promise<object>(() => {}),
}
/**
 * In the order of the table's columns, since the rows are compared with the cells one by one.
 */
const KNOWS = ['nothing', 'pending', 'failed', 'unpaid'] as const

/**
 * Each cell says what the driver reads of a payment in his wallet, and what happens when he presses DONE for the next
 * one: he reads a result, is asked whether he wants another payment, or pays. The columns are what he knows so far:
 * nothing, the result that he has read, or that he has not paid. If he was not seen to be led back from the gateway,
 * only a proof is told.
 */
// biome-ignore format: a line a word of the server
test.each([
  // the server says                  nothing              pending            failed           unpaid
  ['in the time of his bank', 'paid', 'paid, paid',        'paid, paid',      'paid, paid',    'paid, pays'],
  ['in the time of his bank', 'refused', 'failed, pays',   'failed, pays',    '-, pays',       '-, pays'],
  ['in the time of his bank', 'not paid', '-, asks',       '-, asks',         '-, pays',       '-, pays'],
  ['in the time of his bank', 'pending', '-, asks',        '-, asks',         '-, asks',       '-, pays'],
  ['in the time of his bank', 'nothing', '-, asks',        '-, asks',         '-, asks',       '-, pays'],
  ['in the time of his bank', 'nothing yet', '-, asks',    '-, asks',         '-, asks',       '-, pays'],
  ['later', 'paid',                   'paid, paid',        'paid, paid',      'paid, paid',    'paid, pays'],
  ['later', 'refused',                'failed, pays',      'failed, pays',    '-, pays',       '-, pays'],
  ['later', 'not paid',               'failed, pays',      'failed, pays',    '-, pays',       '-, pays'],
  ['later', 'pending',                'pending, pending',  '-, pays',         '-, pays',       '-, pays'],
  ['later', 'nothing',                '-, asks',           '-, pays',         '-, pays',       '-, pays'],
  ['soon after he left', 'paid',      'paid, paid',        'paid, paid',      'paid, paid',    'paid, pays'],
  ['soon after he left', 'refused',   'failed, pays',      'failed, pays',    '-, pays',       '-, pays'],
  ['soon after he left', 'not paid',  '-, asks',           '-, asks',         '-, pays',       '-, pays'],
  ['long after he left', 'refused',   'failed, pays',      'failed, pays',    '-, pays',       '-, pays'],
  ['long after he left', 'not paid',  '-, pays',           '-, pays',         '-, pays',       '-, pays'],
  ['long after he left', 'pending',   '-, asks',           '-, pays',         '-, pays',       '-, pays'],
] as const)('%s the server says "%s" of a payment', async (time, says, ...cells) => {
  const history = startHistory()
  answerByPath({ history: () => history.answer(), 'dpo/view': SAYS[says] })
  // The kept payment knows entry '0' only, so this new one can be recognised as its own.
  if (says === 'refused') history.enter('F')
  const words = { [SUCCESS]: 'paid', [PENDING]: 'pending', [FAILED]: 'failed' }
  const rows: string[] = []
  for (const knows of KNOWS) {
    // 'back' means that he was seen to be led back from the gateway, 'left' that he was not.
    const place = time.endsWith('he left') ? 'left' : 'back'
    // The bank has 180 seconds, so 200 lies after its time and 20 within it.
    const age = time === 'later' || time.startsWith('long') ? 200 : 20
    const last = kept({ ...atGateway, knownEntries: ['0'], place, knows, age })
    remember(last)
    const { heard, close } = openWallet()
    await pass(8)
    close()

    // The open wallet may have changed or removed the payment. It is put back as it was, so that
    // pressing DONE starts from the same state.
    remember(last)
    // The driver declines another payment, so `step` runs only where he is not asked at all.
    const [ask, step] = [vi.fn(async () => false), vi.fn(succeed)]
    const press = follow(payOrAsk({ ...charge, amount: 5 }, step, ask))
    await pass(5)
    const result = press.result && words[press.result.paymentStatus]
    // Whether he paid is checked first, because a payment that goes through also has a result.
    // "asks" comes before the result for the same reason.
    const end = step.mock.calls.length > 0 ? 'pays' : ask.mock.calls.length > 0 ? 'asks' : result
    // Gives a cell such as 'failed, pays': the wallet told him "failed", and DONE made the new
    // payment. A dash means that he was told nothing.
    rows.push(`${heard.map(([, status]) => words[status as PaymentStatus]).join() || '-'}, ${end}`)

    if (end !== 'pays') continue
    // The driver has paid again by now. If he read "failed" of the first payment, he would pay a third time.
    if (press.result) noteRead(press.result)
    const later = openWallet()
    await pass(200)
    later.close()
    // After 200 more seconds the first payment is past its time in any case. From now on only the
    // news that it was paid may reach him.
    expect(later.heard.filter(([, status]) => status !== SUCCESS)).toEqual([])
  }
  expect(rows).toEqual(cells)
})

// After twenty seconds the lost page may still have led to a payment, so he is asked once. After a
// day he is not asked any more.
test.each([
  ['a moment ago', 20, 1],
  ['yesterday', 24 * 60 * 60, 0],
])('the driver presses DONE after the page of a gateway was lost %s', async (_, age, questions) => {
  answerByPath({ history: {}, 'dpo/view': {} })
  remember(kept({ ...atGateway, place: 'gateway', age }))
  const ask = vi.fn(async () => false)
  // Not awaited, because the clock has to move on before anything can come of it.
  payOrAsk({ ...charge, amount: 5 }, succeed, ask)
  await pass(5)
  expect(ask).toHaveBeenCalledTimes(questions)
})

test.each([
  ['is never paid', {}, []],
  ['was paid all the same', { payment_done: 'Y' }, [[8.2, SUCCESS]]],
])('the driver is asked once about a page that a reload took; it %s', async (_, later, news) => {
  // The same object is changed further down, so that the server's answer differs after the driver
  // has paid again.
  const answers: Parameters<typeof answerByPath>[0] = { history: {}, 'dpo/view': {} }
  answerByPath(answers)
  remember(kept({ ...atGateway, place: 'gateway', age: 20 }))
  const ask = vi.fn(async () => true)
  // The first round asks and gets a yes. The second must pay without asking, since the answer
  // still holds for the lost page.
  for (const amount of [5, 6]) {
    const next = await payOrAsk({ ...charge, amount }, succeed, ask)
    expect(next).toMatchObject({ amount, paymentStatus: SUCCESS })
    if (next) noteRead(next)
  }
  expect(ask).toHaveBeenCalledOnce()
  // Keeps the build before this one from telling the driver "Failed".
  expect(store.getState().session.running_payments).toMatchObject([{ told: FAILED }])
  // The kept payment is marked as told "failed", yet a proof that it was paid must still get
  // through. Without one he hears nothing more.
  answers['dpo/view'] = later
  const { heard } = openWallet()
  await pass(20 * 60)
  expect(heard).toEqual(news)
})

test('a payment that waits for its reply is not made twice, even if the history cannot be read', async () => {
  const history = startServer()
  history.isReadable = false
  const [ask, step] = [vi.fn(async () => false), vi.fn(succeed)]
  // The reply takes sixty seconds. The two presses below come at 20 and 40 seconds, while it is
  // still awaited.
  const first = follow(pay(charge, () => wait(60 * SECOND).then(succeed)))
  for (const amount of [5, 6]) {
    await pass(20)
    // The history cannot show the first payment, so the phone's own record of it has to be enough
    // to raise the question.
    payOrAsk({ ...charge, amount }, step, ask)
  }
  await pass(30)
  expect(first.result).toMatchObject({ paymentStatus: SUCCESS })
  expect(ask).toHaveBeenCalledTimes(2)
  // He has said no both times, so neither of the other payments may have started.
  expect(step).not.toHaveBeenCalled()
  const { heard } = openWallet()
  await pass(1)
  // The result was returned to the form but never noted as read, so the wallet tells it.
  expect(heard).toEqual([[8.2, SUCCESS]])
})

test("the bank's three minutes begin when the driver pays, not while he types his card", async () => {
  const history = startServer()
  const late = follow(
    pay({ ...charge, isPaidThere: true }, async (_, visit) => {
      // Eleven minutes for the card form, far more than the bank's three. Counted from the press,
      // the time would be over before any money could move.
      await wait(11 * 60 * SECOND)
      visit.begin()
      return loseReply()
    }),
  )
  // Thirty seconds after `begin`, which is well inside the bank's time.
  await pass(11 * 60 + 30)
  expect(late.result).toMatchObject({ paymentStatus: PENDING })
  history.enter('C')
  const { heard } = openWallet()
  await pass(20)
  expect(heard).toEqual([[8.2, SUCCESS]])
})

test('a withdrawal whose debit got no reply is paid out, even after another one and two days later', async () => {
  const history = startHistory()
  const server = answerByPath({ history: () => history.answer(), 'safari/withdraw': {}, 'safari/view': {} })
  const debit = { payoutStep: 'debit', gateway: PAYMENT_GATEWAY_SAFARICOM } as const
  // The driver is debited 8.2, but 8 is to be paid out. The payout may follow only once the debit
  // is proved.
  remember(kept({ ...debit, type: WalletPaymentType.Withdraw, payout: 8, knownEntries: ['0'] }))
  // This entry proves the debit. It is hidden right away, so that the next withdrawal goes by
  // without it being seen.
  history.enter('P')
  history.isReadable = false
  await pay({ ...withdrawal, amount: 5 }, succeed)
  history.isReadable = true
  // Two days, twice as long as a charge is remembered. A debit without its payout must be kept
  // longer, since the driver's money has left his wallet.
  await pass(48 * 60 * 60)
  openWallet()
  await pass(20)
  // Exactly one payout, with the id of the first withdrawal and its amount of 8, not the 8.2 that
  // was debited.
  expect(server.sent('safari/withdraw')).toMatchObject([{ transaction_id: 'last', amount: 8 }])
})

test('the driver is asked about a payment on its way, even if a later one has failed', async () => {
  startServer()
  // The open payment stands before the failed one. Looking at the last one alone would miss it.
  remember(kept({ knownEntries: ['0'] }), kept({ transaction_id: 'later', place: 'over', result: FAILED }))
  const [ask, step] = [vi.fn(async () => false), vi.fn(succeed)]
  payOrAsk(charge, step, ask)
  await pass(5)
  expect(ask).toHaveBeenCalledOnce()
  expect(step).not.toHaveBeenCalled()
})

test('if DONE is pressed twice after a failed payment, only one press pays', async () => {
  startServer()
  remember(kept({ knownEntries: ['0'], knows: 'failed' }))
  // The step never ends, so the first press is still paying when the second one comes.
  const [ask, step] = [vi.fn(async () => false), vi.fn(() => new Promise<typeof SUCCESS>(() => {}))]
  for (const amount of [5, 6]) payOrAsk({ ...charge, amount }, step, ask)
  await pass(5)
  expect(step).toHaveBeenCalledOnce()
  // The failed payment of 8.2 raises no question. The only one asked is about the 5 of the first
  // press, which is now on its way.
  expect(ask).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ amount: 5 }))
})

test('a payment on its way holds up only payments of its kind, and may succeed while the driver is asked', async () => {
  const history = startServer()
  // A charge, so it may hold up the next top-up but not a withdrawal.
  remember(kept({ knownEntries: ['0'] }))
  // The open form asks about payments, too, but tells nothing while the driver has a question on screen.
  onTestFinished(followPayments(async () => {}))
  // He takes thirty seconds to answer and then says yes. By that time the answer no longer
  // matters.
  const [ask, step] = [vi.fn(() => wait(30 * SECOND).then(() => true)), vi.fn(succeed)]
  const withdrawn = follow(payOrAsk(withdrawal, succeed, ask))
  const next = follow(payOrAsk({ ...charge, amount: 5 }, step, ask))
  await pass(5)
  expect(withdrawn.result).toMatchObject({ paymentStatus: SUCCESS })
  expect(ask.mock.calls).toMatchObject([[{ type: charge.type, amount: 8.2 }]])
  // The credit arrives while the question is on screen.
  history.enter('C')
  await pass(30)
  // The press for 5 ends with the result of the earlier 8.2, and the new payment is not made.
  expect(next.result).toMatchObject({ amount: 8.2, paymentStatus: SUCCESS })
  expect(step).not.toHaveBeenCalled()
})

test("a payment's entry is found even if many others have come since", async () => {
  const history = startHistory()
  const fetched = answerByPath({})
  // The offset has to be read from the address here, so that each request gets its own page of the
  // history.
  vi.mocked(window.fetch).mockImplementation(async address => {
    const start = Number(new URL(String(address), location.origin).searchParams.get('start'))
    return new Response(JSON.stringify({ status: 1, data: history.answer({ start }) }))
  })
  history.enter('C')
  // The amounts are the whole numbers from 0 to 24, so none of them can be mistaken for 8.2.
  for (let job = 0; job < 25; job++) history.enter('C', { amount: job })
  remember(kept({ knownEntries: ['0'] }))
  const { heard } = openWallet()
  await pass(1)
  expect(heard).toEqual([[8.2, SUCCESS]])
  // There are 27 entries, newest first. The payment's own has 25 before it and so stands on the
  // third page of ten.
  expect(fetched.asked('history')).toHaveLength(3)
})
