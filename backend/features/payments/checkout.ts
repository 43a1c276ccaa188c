import { type ApiRequest, asHtml, file, type Reply } from '../../core/http.ts'
import { otherOrigin, ownOrigin } from '../../core/origins.ts'
import type { Route } from '../../core/Route.ts'
import type { World } from '../../core/World.ts'
import { newId, type Outcome } from './merchant.ts'

export type Form = ApiRequest['params']

/** A payment, or the check of a card, at a gateway. */
export type Checkout = {
  gateway: string
  /** What the page asks the driver to pay for or to confirm. */
  subject: string
  /** The method with which the page must be opened. If this is missing, it is GET. */
  method?: 'POST'
  /** Whether the posted form is complete and its hash is right. */
  accepts?(form: Form): boolean
  /** The page can neither be shown in a frame nor, once it has opened in a window, be reached from the page before. */
  standsAlone?: boolean
  /**
   * The driver answers his bank: in a frame on the gateway's page, or in a window of its own. Neither leads a page back
   * that stands in a frame itself, since both expect to fill the window.
   */
  bank?: keyof typeof BANKS
  /** The page only works if the browser tells it the driver's position. */
  asksPosition?: boolean
  /** Called with the driver's answer. Gives the address to which he is sent next. */
  end(outcome: Outcome): string
}

/** One list for all worlds, because gateways know nothing of these. */
const checkouts = new Map<string, Checkout>()

const LOOK = `body{font:17px system-ui,sans-serif;margin:24px;color:#212121}fieldset{display:grid;gap:12px;border:0;padding:0}
button{font:inherit;padding:14px;border:1px solid #616161;border-radius:8px;background:#f5f5f5}`

const pageOf = (title: string, content = '', headers?: Reply['headers']): Reply =>
  file(
    'text/html',
    `<!doctype html><html lang="en"><meta name="viewport" content="width=device-width"><link rel="icon" href="data:,">
<title>${asHtml(title)}</title><style>${LOOK}</style><h1>${asHtml(title)}</h1>${content}</html>`,
    headers,
  )

const leadTo = (address: string): Reply => ({ status: 303, body: '', headers: { Location: address } })

/** Leads to the application's own page, and tells it the address that the gateway has called. */
const TELLING = file(
  'text/html',
  "<script>location.replace('/returned.html?from=' + encodeURIComponent(location.href))</script>",
)

export const rejection = (why: string): Reply => ({ ...pageOf('Rejected', asHtml(why)), status: 400 })

/** Opens a checkout, and gives the path of its page. */
export function openCheckout(checkout: Checkout, token = newId('pay')): string {
  checkouts.set(token, checkout)
  return `/gateways/checkout/${token}`
}

/** The address of a page of the platform that sends the driver on to the checkout. */
export const forwardingAddress = (request: ApiRequest, checkout: Checkout): string =>
  `${ownOrigin(request)}/api/v3/forward${openCheckout(checkout)}`

export const checkoutAddress = (world: World, request: ApiRequest, checkout: Checkout): string =>
  otherOrigin(world, request) + openCheckout(checkout)

const ASK_POSITION = `<script>
navigator.geolocation.getCurrentPosition(() => document.querySelector('fieldset').disabled = false)
</script>`

/** How a gateway's page shows that of a bank. */
const BANKS = {
  frame: (address: string) =>
    `<iframe title="Your bank" src="${address}" width="100%" height="300"></iframe>`,
  window: (address: string) => `<button onclick="window.open('${address}')">Go to your bank</button>`,
}

const BUTTONS: Record<Outcome, string> = {
  paid: 'Paid',
  pending: 'Pending',
  refused: 'Refused',
  cancel: 'Cancel',
}

const UNKNOWN = 'This payment is unknown, or over.'

const addressOf = (token: unknown, step: 'answer' | 'bank') =>
  `/gateways/checkout/${asHtml(String(token))}/${step}`

function formFor(token: unknown, { asksPosition, bank, subject }: Checkout): string {
  const buttons = Object.entries(BUTTONS).map(
    ([value, label]) => `<button name="outcome" value="${value}">${label}</button>`,
  )
  // A page in a window that belongs to a frame can ask this only if the frame's limits do not hold there.
  const question = bank === 'window' ? ` onsubmit="return confirm('${asHtml(subject)}?')"` : ''
  return `<form method="post" action="${addressOf(token, 'answer')}"${question}>
<fieldset${asksPosition ? ' disabled' : ''}>${buttons.join('')}</fieldset></form>`
}

export function showCheckout(token: unknown, { method, params }: ApiRequest): Reply {
  const checkout = checkouts.get(String(token))
  if (!checkout) return rejection(UNKNOWN)
  if (method !== (checkout.method ?? 'GET')) return rejection(`This page is not opened by ${method}.`)
  if (checkout.accepts?.(params) === false) return rejection('The form is incomplete, or its hash is wrong.')
  const { bank, subject, asksPosition, standsAlone } = checkout
  return pageOf(
    checkout.gateway,
    `<p>${asHtml(subject)}</p>
${bank ? BANKS[bank](addressOf(token, 'bank')) : formFor(token, checkout)}
${asksPosition ? ASK_POSITION : ''}`,
    standsAlone ? { 'X-Frame-Options': 'DENY', 'Cross-Origin-Opener-Policy': 'same-origin' } : undefined,
  )
}

/** The platform's pages at the end of a payment, where the application cannot see them and has to be told. */
const LEADING_BACK: Record<string, Reply | undefined> = {
  paypal: leadTo('/returned.html'),
  payu_in: TELLING,
  failure: TELLING,
  sangapay: TELLING,
}

const anyone = { for: 'anyone' } as const

export const checkoutRoutes: Route[] = [
  ...(['GET', 'POST'] as const).map(
    (method): Route => ({
      ...anyone,
      method,
      path: '/gateways/checkout/:token',
      answer: (_, request) => showCheckout(request.params.token, request),
    }),
  ),
  {
    ...anyone,
    method: 'GET',
    path: '/gateways/checkout/:token/bank',
    answer(_, { params: { token } }) {
      const checkout = checkouts.get(String(token))
      return checkout ? pageOf('Your bank', formFor(token, checkout)) : rejection(UNKNOWN)
    },
  },
  {
    ...anyone,
    method: 'POST',
    path: '/gateways/checkout/:token/answer',
    answer(_, { params: { token, outcome } }) {
      const checkout = checkouts.get(String(token))
      if (!checkout || !Object.hasOwn(BUTTONS, String(outcome))) return rejection(UNKNOWN)
      checkouts.delete(String(token))
      const next = checkout.end(outcome as Outcome)
      return checkout.bank === 'frame'
        ? pageOf(
            'Thank you',
            `<a id="next" target="_top" href="${asHtml(next)}">Go on</a><script>next.click()</script>`,
          )
        : leadTo(next)
    },
  },
  {
    ...anyone,
    method: 'GET',
    path: 'v3/forward/*page',
    answer: (world, request) => leadTo(`${otherOrigin(world, request)}/${request.params.page}`),
  },
  ...['v3/returned/*gateway', 'v3/ambank/ambankview', '/gateways/paystack/close'].map(
    (path): Route => ({
      ...anyone,
      method: 'GET',
      path,
      // At some gateways the platform does as it was asked, and leads on to the application's own page.
      answer: (_, { params }) =>
        LEADING_BACK[String(params.gateway)] ?? pageOf('Thank you', 'You may close this page.'),
    }),
  ),
]
