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
  refusesFrames?: boolean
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

const BUTTONS: Record<Outcome, string> = {
  paid: 'Paid',
  pending: 'Pending',
  refused: 'Refused',
  cancel: 'Cancel',
}

export function showCheckout(token: unknown, { method, params }: ApiRequest): Reply {
  const checkout = checkouts.get(String(token))
  if (!checkout) return rejection('This payment is unknown, or over.')
  if (method !== (checkout.method ?? 'GET')) return rejection(`This page is not opened by ${method}.`)
  if (checkout.accepts?.(params) === false) return rejection('The form is incomplete, or its hash is wrong.')
  const buttons = Object.entries(BUTTONS).map(
    ([value, label]) => `<button name="outcome" value="${value}">${label}</button>`,
  )
  return pageOf(
    checkout.gateway,
    `<p>${asHtml(checkout.subject)}</p>
<form method="post" action="/gateways/checkout/${asHtml(String(token))}/answer">
<fieldset${checkout.asksPosition ? ' disabled' : ''}>${buttons.join('')}</fieldset></form>
${checkout.asksPosition ? ASK_POSITION : ''}`,
    checkout.refusesFrames ? { 'X-Frame-Options': 'DENY' } : undefined,
  )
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
    method: 'POST',
    path: '/gateways/checkout/:token/answer',
    answer(_, { params: { token, outcome } }) {
      const checkout = checkouts.get(String(token))
      if (!checkout || !Object.hasOwn(BUTTONS, String(outcome)))
        return rejection('This payment is unknown, or over.')
      checkouts.delete(String(token))
      return { status: 303, body: '', headers: { Location: checkout.end(outcome as Outcome) } }
    },
  },
  {
    ...anyone,
    method: 'GET',
    path: 'v3/forward/*page',
    answer: (world, request) => ({
      status: 303,
      body: '',
      headers: { Location: `${otherOrigin(world, request)}/${request.params.page}` },
    }),
  },
  ...['v3/returned/*gateway', 'v3/ambank/ambankview', '/gateways/paystack/close'].map(
    (path): Route => ({
      ...anyone,
      method: 'GET',
      path,
      answer: () => pageOf('Thank you', 'You may close this page.'),
    }),
  ),
]
