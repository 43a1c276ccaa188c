import { RunSettings } from '#/base/BuildSettings'
import {
  PAYMENT_STATUS_FAILED,
  PAYMENT_STATUS_PENDING,
  PAYMENT_STATUS_SUCCESS,
  type PaymentStatus,
} from '#/config/codes/Constants'
import { store } from '#/core/store/store'
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import type { ApiParams } from '#/net/request/ApiRequestOptions'
import { answerOf } from '#/net/request/answerOf'
import { apiCall } from '#/net/request/apiCall'
import { randomUuid } from '#/platform/randomId'
import { siteAddress } from '#/platform/siteAddress'
import { Strings } from '#/strings/Strings'

/** A method and a path of the payment service. */
export type Call = `${'get' | 'post' | 'delete'} ${string}`

export type Reply = Record<string, string | undefined>

export async function askPayments<Data = Reply>(
  call: Call,
  params: ApiParams = {},
  timeout?: number,
): Promise<Partial<Data>> {
  const [method, endPoint] = call.split(' ') as ['get' | 'post' | 'delete', string]
  const options = { baseUrl: ApiEndpoints.BASE_URL_PAYMENT, method, endPoint, params, timeout }
  const data = await answerOf<Partial<Data> | undefined>((...callbacks) => apiCall(options, ...callbacks))
  return data ?? {}
}

/**
 * The message for the driver. Servers reject with a text, which he may read; the application's own errors are not meant
 * for him.
 */
export const messageOf = (failure: unknown): string =>
  typeof failure === 'string' ? failure : Strings.something_went_wrong

/**
 * How a payment ended, as far as the phone can see. "unsettled": only the server can say how it went. "left": the
 * driver has come back from the gateway without having paid, as it seems. The wallet later finds out whether he did
 * pay.
 */
export type Outcome = PaymentStatus | 'unsettled' | 'left'

/** What a payment can do on the screen. Each of these throws if the form has closed. */
export type Visit = {
  expectForm(): void
  /** Called right before the step that may move money. */
  begin(): void
  /** Shows a page of the gateway. Resolves when it has closed: true if the gateway has led the driver back. */
  show(url: string, returnUrl: string): Promise<boolean>
}

/** Some gateways also say "paid" by a number. The field for it is spelled in one of these two ways. */
export type SuccessField = 'payment_success' | 'payment_sucess'

export function statusOf(reply: Reply, successField?: SuccessField): PaymentStatus {
  if (reply.payment_done === 'Y' || (successField && String(reply[successField]) === '1'))
    return PAYMENT_STATUS_SUCCESS
  return reply.payment_status === 'P' ? PAYMENT_STATUS_PENDING : PAYMENT_STATUS_FAILED
}

export const wait = (milliseconds: number) => new Promise<void>(resolve => setTimeout(resolve, milliseconds))

/** Throws if the build has no address for this gateway. */
export function gatewayAddress(setting: keyof typeof RunSettings, path = ''): string {
  const base = RunSettings[setting]
  if (!base) throw new Error(`${setting} is not set`)
  const site = siteAddress()
  return new URL(base.replace('{port}', site.port) + path, site).href
}

/** Reads these settings of the merchant. Throws if one is missing. */
export async function askSettings<Name extends string>(call: Call, names: Name[], params?: ApiParams) {
  const settings = await askPayments(call, params)
  if (names.some(name => !settings[name])) throw new Error('A setting of the gateway is missing')
  return settings as Record<Name, string> & Reply
}

/**
 * For gateways that have no call of their own for their passwords. A password is used for one request and stored
 * nowhere.
 */
export async function askMerchantSettings<Name extends string>(...names: Name[]) {
  if (!RunSettings.MERCHANT_SETTINGS_PATH) throw new Error('MERCHANT_SETTINGS_PATH is not set')
  return askSettings(`get ${RunSettings.MERCHANT_SETTINGS_PATH}`, names)
}

/** The driver's record, with the phone number and the currency as gateways expect them. */
export function payer() {
  const { user = {}, company } = store.getState().session
  const { dial_code = '', phone_number = '' } = user
  return {
    ...user,
    mobile: dial_code.replace('+', '') + phone_number,
    currency: company?.company_currency ?? '',
  }
}

/** A random UUID of version 4. */
export const generate_uuid = (): string => randomUuid()
