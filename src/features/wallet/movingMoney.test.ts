// Tries each way to move money with everything that can go wrong on the way. The driver must read the true result, only
// once, and never pay twice.

import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import {
  PAYMENT_STATUS_FAILED as FAILED,
  type PaymentStatus,
  PAYMENT_STATUS_PENDING as PENDING,
  PAYMENT_STATUS_SUCCESS as SUCCESS,
} from '#/config/codes/Constants'
import * as codes from '#/config/codes/paymentCodes'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { PaymentsParams } from '#/core/navigation/params/payments'
import { setSessionField, store } from '#/core/store/store'
import { noteRead } from '#/features/payments/keptPayments'
import { flowOf, type PageRoute } from '#/features/payments/PaymentPage/pageFlows'
import { wait } from '#/features/payments/paymentService'
import { followPayments, type PaymentResult } from '#/features/payments/runningPayments'
import { AwsUtils } from '#/platform/AwsUtils'
import type { NativePayment } from '#/platform/nativePayments'
import { answerByPath, lost } from '#/testing/answerByPath'
import { readRepliesAtOnce } from '#/testing/readRepliesAtOnce'
// Loaded ahead, because the fake clock does not wait for it.
import '#/platform/cardSdk/localClient'
import { type Form, walletFlows } from './TopUpWallet/walletFlows'

const { TopUpCash, TopUpCredit, Withdraw } = codes.WalletPaymentType
const SECOND = 1000
const BACK = 'https://platform.example/back'
const AT_GATEWAY = 'what the driver does at the gateway'

type Way = {
  type?: codes.WalletPaymentType
  option?: { id: number; type: number }
  /** The route of the gateway's page, if it has one. */
  page?: string
  /** The call that moves the money. */
  call: string
  /** What the driver reads in the end if the money was moved, and if it was not. */
  moved?: PaymentStatus
  unmoved?: PaymentStatus
  /** No bank is involved, so the result is there at once. */
  isQuick?: true
}

const by = (id: number, call: string, way: Partial<Way> = {}): [string, Way] => [
  call,
  { option: { id, type: codes.PAYMENT_GATEWAY_TYPE_OTHER }, call, ...way },
]

const cash = { id: codes.PAYMENT_CASH, type: codes.PAYMENT_CASH }

const ways: [string, Way][] = [
  ['a page', { page: 'PaymentWebViewPesaPal', call: AT_GATEWAY }],
  ['a page whose result reaches the platform late', { page: 'PaymentWebViewDPO', call: AT_GATEWAY }],
  [
    "a gateway's own screens",
    {
      option: { id: codes.PAYMENT_GATEWAY_MOL_PAY, type: codes.PAYMENT_GATEWAY_TYPE_NATIVE },
      call: AT_GATEWAY,
      unmoved: PENDING,
    },
  ],
  [
    "a bank's page outside the application",
    {
      option: { id: codes.PAYMENT_GATEWAY_STRIPE_P24, type: codes.PAYMENT_GATEWAY_TYPE_OTHER },
      call: AT_GATEWAY,
      unmoved: PENDING,
    },
  ],
  by(codes.PAYMENT_GATEWAY_FISERV, 'fiserv/wallet_payment'),
  by(codes.PAYMENT_GATEWAY_MOBILE_MONEY, 'pegpay_wallet_payment'),
  by(codes.PAYMENT_GATEWAY_SAFARICOM, 'safari/payment'),
  // The wallet has an entry for this payment, but no result yet.
  by(codes.PAYMENT_GATEWAY_CGRATE, 'c_grate/payment', { unmoved: PENDING }),
  ['a request for cash', { option: cash, call: 'driver_wallet', moved: PENDING, isQuick: true }],
  [
    'a withdrawal in cash',
    { type: Withdraw, option: cash, call: 'wallet/withdraw', moved: PENDING, isQuick: true },
  ],
  ['a transfer', { type: TopUpCredit, call: 'transfer_credit', isQuick: true }],
  by(codes.PAYMENT_GATEWAY_SAFARICOM, 'wallet/withdraw', { type: Withdraw }),
  // The money has left the driver's wallet already, so he must never read "Failed".
  by(codes.PAYMENT_GATEWAY_SAFARICOM, 'safari/withdraw', { type: Withdraw, unmoved: PENDING }),
]

type Act = () => void

/**
 * A server with a wallet for each driver. `meetTrouble` decides what happens to the first call that moves money; all
 * later ones go through.
 */
function startPlatform({ call }: Way, meetTrouble: (act: Act) => Promise<unknown>) {
  const wallets: Record<string, { status: string; [field: string]: unknown }[]> = { 8: [], 9: [] }
  const moved: unknown[] = []
  let isTroubled = false
  const driver = () => String(store.getState().session.user?.id)
  const walletNow = () => wallets[driver()] ?? []
  function enter(wallet: ReturnType<typeof walletNow>, status: string): void {
    const txn_number = wallets[8]?.length ?? 0
    wallet.unshift({ txn_number, status, amount: 12, topup_date: Math.floor(Date.now() / SECOND) })
  }
  /** Notes in the wallet that money was moved: in the entry that was announced for it, or in a new one. */
  const book = (status: string) => (wallet: ReturnType<typeof walletNow>) => {
    const open = wallet.find(entry => entry.status === 'P')
    if (open) open.status = status
    else enter(wallet, status)
  }
  const announce = (wallet: ReturnType<typeof walletNow>) => enter(wallet, 'P')
  const handle = (path: string, change: (wallet: ReturnType<typeof walletNow>) => void) => async () => {
    const [wallet, whose] = [walletNow(), driver()]
    const act = () => {
      if (path === call) moved.push(whose)
      change(wallet)
    }
    if (path !== call || isTroubled) act()
    else {
      isTroubled = true
      await meetTrouble(act)
    }
    return { payment_done: 'Y' }
  }
  const payAtGateway = handle(AT_GATEWAY, book('C'))
  const platform = { payAtGateway, moved, isHistoryLost: false }
  answerByPath({
    history: () => (platform.isHistoryLost ? lost() : { wallet_activities: walletNow() }),
    driver_wallet: handle('driver_wallet', announce),
    'wallet/withdraw': handle('wallet/withdraw', announce),
    'safari/withdraw': handle('safari/withdraw', book('W')),
    transfer_credit: handle('transfer_credit', book('D')),
    get_url: { payment_url: BACK, return_url: BACK },
    view: () => (['C', 'W'].includes(walletNow()[0]?.status ?? '') ? { payment_done: 'Y' } : {}),
    'stripe/config': { stripe_key: 'pk' },
    p24token: { client_secret: 's' },
    payment_intents: () =>
      new Response(JSON.stringify({ bankPage: BACK, paymentIntent: { status: 'requires_action' } })),
    wallet_payment: handle(call, book('C')),
    payment: handle(call, book('C')),
  })
  // Stands for the gateways' own screens, and for the bank's page outside the application.
  let isPaid = false
  vi.spyOn(NavigationService, 'push').mockImplementation(async (_, params) => {
    await payAtGateway().then(
      () => (isPaid = true),
      () => {},
    )
    ;(params as PaymentsParams['GatewayPage']).onBack?.('returned')
  })
  vi.spyOn(AwsUtils, 'openNativePaymentGateway').mockImplementation(async (payment, showPage) => {
    await showPage(BACK, BACK)
    return { ...(payment as NativePayment), paymentStatus: isPaid ? SUCCESS : PENDING }
  })
  return platform
}

const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * SECOND)

const signInAs = (id: number) => store.dispatch(setSessionField('user', { id, first_name: 'Ada' }))

/** Collects the results that a driver reads, on the form's sheet and in his wallet. */
function createReader() {
  const heard: PaymentStatus[] = []
  return {
    heard,
    read(news: Pick<PaymentResult, 'transaction_id' | 'paymentStatus'>) {
      noteRead(news)
      heard.push(news.paymentStatus)
    },
  }
}

type Reader = ReturnType<typeof createReader>

/** Presses DONE. If the gateway has a page, the driver goes through it to its end. */
async function press(
  { page, option, type = TopUpCash }: Way,
  reader: Reader,
  pay: () => Promise<unknown>,
  { isOpen = () => true, wantsAnother = () => false }: { isOpen?(): boolean; wantsAnother?(): boolean } = {},
) {
  let isReported = false
  const report: Form['report'] = (paymentStatus, details) => {
    isReported = true
    if (isOpen()) reader.read({ ...details, paymentStatus })
  }
  if (page) {
    const onPaymentDone = (paymentStatus: PaymentStatus, transaction_id?: string) =>
      reader.read({ paymentStatus, transaction_id })
    const route = { key: 'page', name: page, params: { amount: '12', onPaymentDone } } as unknown as PageRoute
    const flow = flowOf(route, { isOpen: () => true, finish: end => end() })
    await flow.open()
    await pay().catch(() => {})
    return flow.returned(BACK)
  }
  let isClosed = false
  const chosen = { ...option, cvvValue: '123' }
  walletFlows[type]?.({
    amount: '12',
    walletBalance: 100,
    cashBalance: 100,
    options: { chosen, checkChosen: () => chosen },
    isOpen,
    report,
    expectForm() {},
    begin() {},
    async askForAnother() {
      const isWanted = wantsAnother()
      // The driver leaves the form and looks into his wallet.
      if (!isWanted) isReported = true
      return isWanted
    },
    close() {
      isClosed = true
    },
    // A transfer has no result sheet: the form closes after a success, or stays with a toast.
    run: async (step: () => Promise<unknown>) => {
      await step().catch(() => report(FAILED))
      if (type === TopUpCredit && !isReported && isOpen() && store.getState().session.user?.id === 8)
        reader.heard.push(isClosed ? SUCCESS : FAILED)
    },
  } as unknown as Form)
}

async function openWallet({ read }: Reader, seconds: number) {
  const close = followPayments(async news => read(news))
  await pass(seconds)
  close()
}

/** The driver must read the true result once, and before it "pending" at most once. */
function expectHeard({ heard }: Reader, last: PaymentStatus): void {
  expect(heard.at(-1)).toBe(last)
  expect(heard.slice(0, -1).filter(status => status !== PENDING)).toEqual([])
  expect(heard.length).toBeLessThan(3)
}

beforeEach(() => {
  readRepliesAtOnce()
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] })
  signInAs(8)
  store.dispatch(setSessionField('running_payments', []))
})

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

/**
 * Ends the page, so that none of its timers runs on. The clock keeps its time, which would begin anew together with the
 * timers.
 */
function endPage(): void {
  const now = Date.now()
  vi.clearAllTimers()
  vi.setSystemTime(now)
}

const troubles: Record<string, { isMoved: boolean; meet(act: Act): Promise<unknown> }> = {
  'loses the call': { isMoved: false, meet: lost },
  'loses the reply': {
    isMoved: true,
    meet(act) {
      act()
      return lost()
    },
  },
  'loses the reply, and the bank needs three minutes': {
    isMoved: true,
    meet(act) {
      wait(170 * SECOND).then(act)
      return wait(2 * SECOND).then(lost)
    },
  },
  'hears of it before the platform does, from a bank': {
    isMoved: true,
    async meet(act) {
      wait(100 * SECOND).then(act)
    },
  },
  'ends the page': {
    isMoved: true,
    meet(act) {
      act()
      endPage()
      return new Promise(() => {})
    },
  },
}

const table = ways.flatMap(([name, way]) =>
  Object.entries(troubles)
    .filter(([trouble]) => !way.isQuick || !trouble.includes('bank'))
    .map(([trouble, row]) => [name, trouble, way, row] as const),
)

test.each(table)('%s: the phone %s', async (_, __, way, { isMoved, meet }) => {
  const { payAtGateway, moved } = startPlatform(way, meet)
  const reader = createReader()
  press(way, reader, payAtGateway)
  await pass(100)
  await openWallet(reader, 300)
  // Hours later the driver opens his wallet once more.
  await pass(10_000)
  await openWallet(reader, 300)
  const last = isMoved ? (way.moved ?? SUCCESS) : (way.unmoved ?? FAILED)
  expectHeard(reader, last)
  expect(moved).toEqual(isMoved ? ['8'] : [])
})

test.each(ways)(
  '%s: another driver pays the same amount on this phone, and each reads only his own result',
  async (_, way) => {
    const { payAtGateway, moved } = startPlatform(way, act => {
      act()
      return wait(2 * SECOND).then(lost)
    })
    const [first, second] = [createReader(), createReader()]
    press(way, first, payAtGateway)
    await pass(0.1)
    signInAs(9)
    press(way, second, payAtGateway)
    await pass(100)
    await openWallet(second, 300)
    signInAs(8)
    await openWallet(first, 300)
    const truth = way.moved ?? SUCCESS
    if (way.type !== TopUpCredit) expect(second.heard).toEqual([truth])
    expect(first.heard.filter(status => status !== PENDING || status === truth)).toEqual([truth])
    expect(moved).toEqual(['8', '9'])
  },
)

const pressedAgain = ways
  .filter(([, { page }]) => !page)
  .flatMap(([name, way]) => [[name, 'stays', true, way] as const, [name, 'closes too', false, way] as const])

test.each(pressedAgain)(
  '%s: the form closes for a request, DONE in a new form, which %s, makes no second payment',
  async (_, __, isOpen, way) => {
    const { payAtGateway, moved } = startPlatform(way, act => wait(31.5 * SECOND).then(act))
    const reader = createReader()
    press(way, reader, payAtGateway, { isOpen: () => false })
    await pass(11)
    press(way, reader, payAtGateway, { isOpen: () => isOpen })
    await pass(21)
    if (!isOpen) await openWallet(reader, 1)
    await pass(100)
    await openWallet(reader, 300)
    expectHeard(reader, way.moved ?? SUCCESS)
    expect(moved).toEqual(['8'])
  },
)

const atGateways = ways.filter(([, { call }]) => call === AT_GATEWAY)

/** The driver stays at the gateway for six minutes, and his bank needs three more. */
const stayLong = async (act: Act) => {
  wait(530 * SECOND).then(act)
  await wait(360 * SECOND)
}

test.each(atGateways)('%s: the wait for the bank begins when the driver is back', async (_, way) => {
  const { payAtGateway, moved } = startPlatform(way, stayLong)
  const reader = createReader()
  press(way, reader, payAtGateway)
  await pass(365)
  expect(reader.heard).toEqual([])
  await pass(30)
  expect(reader.heard).toEqual([PENDING])
  const wantsAnother = vi.fn(() => false)
  if (!way.page) {
    press(way, reader, payAtGateway, { wantsAnother })
    await pass(10)
    expect(wantsAnother).toHaveBeenCalledOnce()
  }
  await openWallet(reader, 300)
  expectHeard(reader, SUCCESS)
  expect(moved).toEqual(['8'])
})

test.each(atGateways)('%s: so it does if his page ends at the gateway', async (_, way) => {
  let pay = () => {}
  const { payAtGateway } = startPlatform(way, act => {
    pay = act
    return new Promise(() => {})
  })
  const reader = createReader()
  // An open form asks for the results of payments, too.
  const leaveForm = followPayments(async () => {})
  await pass(1)
  press(way, reader, payAtGateway)
  await pass(12)
  leaveForm()
  await pass(348)
  endPage()
  await openWallet(reader, 170)
  expect(reader.heard).toEqual([])
  pay()
  await openWallet(reader, 30)
  expect(reader.heard).toEqual([SUCCESS])
})

const onlyInHistory = ways.filter(([, { page, call }]) => !page && !call.startsWith('safari'))

test.each(onlyInHistory.filter(([, { unmoved }]) => !unmoved))(
  '%s: if the page ends before the call, the driver can pay again, and reads only that result',
  async (_, way) => {
    const { payAtGateway, moved } = startPlatform(way, async () => {
      endPage()
      return new Promise(() => {})
    })
    const reader = createReader()
    press(way, reader, payAtGateway)
    await pass(200)
    press(way, reader, payAtGateway)
    await pass(30)
    await openWallet(reader, 300)
    expect(reader.heard).toEqual([way.moved ?? SUCCESS])
    expect(moved).toEqual(['8'])
  },
)

test.each(onlyInHistory)(
  '%s: if no result can be had, the driver is asked once before he pays again',
  async (_, way) => {
    const platform = startPlatform(way, act => {
      act()
      return lost()
    })
    const [reader, wantsAnother] = [createReader(), vi.fn(() => true)]
    const pressDone = async () => {
      press(way, reader, platform.payAtGateway, { wantsAnother })
      await pass(200)
    }
    platform.isHistoryLost = true
    await pressDone()
    expect(platform.moved).toEqual(['8'])
    platform.isHistoryLost = false
    wantsAnother.mockReturnValueOnce(false)
    await pressDone()
    expect(wantsAnother).toHaveBeenCalledOnce()
    expect(platform.moved).toEqual(['8'])
    await pressDone()
    expect(wantsAnother).toHaveBeenCalledOnce()
    expect(platform.moved).toEqual(['8', '8'])
  },
)
