import type { Id } from '#/base/ids'
import { within } from '#/base/within'
import { PAYMENT_STATUS_SUCCESS, type PaymentStatus } from '#/config/codes/Constants'
import * as codes from '#/config/codes/paymentCodes'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { PageParams } from '#/core/navigation/params/payments'
import { StripeCardApi } from '#/net/clients/StripeCardApi'
import { answerOf, isRefusal, orNothing } from '#/net/request/answerOf'
import { Strings } from '#/strings/Strings'
import * as registration from './cardRegistration'
import { recordTopUp } from './PaymentEntry'
import { askPayments, type Call, payer, type Reply, statusOf, type Visit } from './paymentService'

export type SavedCard = { title: string; paymentToken?: string }

/** A top-up that is paid with the chosen card. */
type Charge = PageParams & { paymentToken?: string; cvvValue?: string; knownEntries?: string[] }

export type CardGateway = {
  /** Returns nothing if the gateway takes no cards at present. */
  list(): Promise<SavedCard[] | undefined>
  /** "Add Card" is offered as long as the driver has fewer cards than this. */
  mostCards: number
  /** If the list is refused and no card shows yet, it counts as empty, so that a card can still be added. */
  isEmptyOnFailure?: true
  /** The driver must type the card's security code for each payment. */
  asksCvv?: true
  /** Missing if the card is typed on the gateway's own page. */
  register?: registration.Registration
  remove?(paymentToken?: string): Promise<unknown>
  /**
   * For gateways that may take cards without the vault: reads the merchant's settings, and charges a card by them.
   * Nothing calls these two.
   */
  getConfig?(): Promise<Reply>
  makPayment?(charge: Pick<Charge, 'amount' | 'cvvValue'> & { transaction_id: string }): Promise<Reply>
  /** Returns nothing if a gateway's page has opened. That page reports the result itself. */
  pay?(charge: Charge, visit: Visit): Promise<PaymentStatus | undefined>
}

const me = () => ({ user_id: payer().id })
const currency = () => payer().currency.toLowerCase()

/** The last four digits may come as a number, without their leading zeros. These are put back. */
const masked = (digits: Id | undefined) =>
  digits === undefined ? Strings.card : `**** **** **** ${String(digits).padStart(4, '0')}`

/** For gateways that refuse the call if the card is declined. Any answer is then a success. */
const paid = (call: Promise<unknown>) => call.then((): PaymentStatus => PAYMENT_STATUS_SUCCESS)

/** The gateways that store several cards have the same calls, each under its own path. */
const cardsUnder = <Card>(
  service: string,
  read: (card: Card) => SavedCard,
  extras: (charge: Charge) => object,
) => ({
  async list() {
    const reply = await askPayments<{ payment_methods: Card[] }>(`get v3/${service}/cardlist`, {
      _path: payer().id,
    })
    return reply.payment_methods?.map(read)
  },
  remove: (card_id?: string) => askPayments(`delete v3/${service}/deletecard`, { ...me(), card_id }),
  pay: (charge: Charge) =>
    paid(
      askPayments(`post v3/${service}/wallet_payment`, {
        ...me(),
        amount: charge.amount,
        card_id: charge.paymentToken,
        ...extras(charge),
      }),
    ),
})

const oneCardAt = (call: Call, titleOf: (reply: Reply) => string | undefined = () => undefined) => ({
  mostCards: 1,
  isEmptyOnFailure: true as const,
  async list() {
    const reply = await askPayments(call, me())
    return reply.token_added === 'Y'
      ? [{ title: titleOf(reply) ?? Strings.card, paymentToken: reply.id }]
      : []
  },
})

const vault = {
  ...oneCardAt('get v3/paygate/paygate_vault', reply => reply.cardNumber),
  asksCvv: true,
  remove: (id?: string) => askPayments('delete v3/paygate/paygate_vault', { id, ...me() }),
} as const

async function addMoneyPaygateVault(
  { amount, cvvValue: cvv, title, onPaymentDone, knownEntries }: Charge,
  { expectForm }: Visit,
) {
  const recorded = await recordTopUp(amount)
  const reply = await askPayments('post v3/paygate/paygate_make_payment', {
    ...me(),
    amount,
    cvv,
    transaction_id: recorded,
  })
  const { url, post_data, callback_url, pay_request_id, transaction_id = recorded } = reply
  if (!url) return statusOf(reply, 'payment_success')
  const page = { url, post_data, callback_url, pay_request_id, transaction_id, knownEntries }
  expectForm()
  NavigationService.push('PaymentWebViewPayGatePayVault', { title, amount, onPaymentDone, ...page })
  return undefined
}

/** The gateways that store cards, by their ids. */
export const cardGateways: { readonly [id: number]: CardGateway | undefined } = {
  [codes.PAYMENT_GATEWAY_STRIPE]: {
    mostCards: 3,
    async list() {
      const cards = (await StripeCardApi.getCardLists())?.Card ?? []
      return cards.map(({ id, last4 }) => ({ title: masked(last4), paymentToken: id }))
    },
    register: registration.addStripeCard,
    remove: StripeCardApi.deleteCard,
    pay({ amount, paymentToken: card_id }) {
      const charge = { ...me(), amount, currency: currency(), card_id }
      return paid(answerOf((...callbacks) => StripeCardApi.makeWalletPayment(charge, ...callbacks)))
    },
  },
  [codes.PAYMENT_GATEWAY_SENANGPAY]: {
    ...oneCardAt('get v3/sangapay/token'),
    remove: id => askPayments('delete v3/sangapay/token', { _path: payer().id, id }),
    async pay({ amount }) {
      const reply = await askPayments('post v3/sangapay/wallet_payment', { ...me(), amount: Number(amount) })
      return statusOf(reply, 'payment_sucess')
    },
  },
  [codes.PAYMENT_GATEWAY_PAY_GATE_VAULT]: {
    ...vault,
    register: registration.addPayGateVaultCard,
    pay: addMoneyPaygateVault,
  },
  [codes.PAYMENT_GATEWAY_GREENPAY]: {
    ...vault,
    register: registration.addGreenPayCard,
    getConfig: () => askPayments('get v3/paygate/paygate_vault'),
    makPayment: ({ amount, cvvValue: cvv, transaction_id }) =>
      askPayments('post v3/paygate/paygate_vault', { ...me(), amount, cvv, transaction_id }),
    async pay({ amount }) {
      const reply = await askPayments('post v3/paygate/paygate_make_payment', { ...me(), amount })
      return reply.payment_success === 'Y' ? PAYMENT_STATUS_SUCCESS : statusOf(reply, 'payment_success')
    },
  },
  [codes.PAYMENT_GATEWAY_PAYSTACK_RECURRING]: {
    ...oneCardAt('get v3/paystack/get_token'),
    register: registration.addPaystackRecurringCard,
    remove: () => askPayments('delete v3/paystack/delete_token', me()),
    pay: ({ amount }) => paid(askPayments('post v3/paystack/wallet_payment', { ...me(), amount })),
  },
  [codes.PAYMENT_GATEWAY_FAC]: { mostCards: 1, list: async () => [], register: registration.addFacCard },
  [codes.PAYMENT_GATEWAY_PAYMENTS_OS]: {
    ...cardsUnder<Reply>(
      'paymentsos',
      card => ({ title: masked(card.last_4_digits), paymentToken: card.token }),
      // The platform's account at this gateway only takes this currency.
      ({ cvvValue }) => ({ currency: 'KES', cvv: cvvValue }),
    ),
    mostCards: 3,
    asksCvv: true,
    register: registration.addPaymentsOsCard,
  },
  [codes.PAYMENT_GATEWAY_FLUTTER_WAVE_TOKENIZED]: {
    ...cardsUnder<Reply>(
      'flutter_wave',
      card => ({ title: Strings.card, paymentToken: card.token }),
      () => ({ currency: currency(), email: payer().email }),
    ),
    mostCards: 1,
    register: registration.addFlutterwaveCard,
  },
  [codes.PAYMENT_GATEWAY_FISERV]: {
    ...cardsUnder<string>(
      'fiserv',
      token => ({ title: Strings.CreditorDebitcard, paymentToken: token }),
      ({ cvvValue }) => ({ cvv: cvvValue }),
    ),
    mostCards: 3,
    asksCvv: true,
    register: registration.addFiservCard,
  },
}

/**
 * In milliseconds. A registration may never end, such as when the platform goes into maintenance meanwhile. After this
 * time a card can be added again.
 */
const LONGEST_SAVING = 180_000

const saving = new Map<number, Promise<unknown>>()

/** The registration that is running at a gateway, even if the driver has left its form. Resolves when it has ended. */
export const savingAt = (gatewayId: number) => saving.get(gatewayId)

/**
 * Registers the cards of one form. If a reply is lost, the server may have saved the card all the same; sent again, the
 * card would be refused or saved twice. So the list of cards is read first, before the driver is told of a failure and
 * before the next try.
 */
export function createCardRegistration(gatewayId: number): registration.Registration {
  const gateway = cardGateways[gatewayId]
  /** The number of saved cards. `undefined` if the list cannot be read: a 0 would make an older card look new. */
  const count = async () => gateway && (await orNothing(gateway.list()))?.length
  let before: number | undefined
  const hasGrown = (now = 0) => before !== undefined && now > before
  const save: registration.Registration = async (card, form) => {
    const now = await count()
    if (hasGrown(now)) return registration.added()
    before ??= now
    try {
      return await gateway?.register?.(card, form)
    } catch (failure) {
      if (isRefusal(failure) || !hasGrown(await count())) throw failure
      return registration.added()
    }
  }
  return (card, form) => {
    let end = () => {}
    function handOver(): void {
      form.handOver()
      end = () => saving.delete(gatewayId)
      saving.set(gatewayId, within(LONGEST_SAVING, ending).then(end))
    }
    const ending = save(card, { ...form, handOver }).finally(() => end())
    return ending
  }
}
