import { readJson } from '#/base/readJson'
import { NavigationService } from '#/core/navigation/NavigationService'
import { setSessionField, store } from '#/core/store/store'
import { Slack } from '#/net/reports/Slack'
import { maskedCopy, maskText } from '#/net/reports/secrets'
import type { HttpReply, HttpResult } from '#/platform/http'
import { steadyTime } from '#/platform/phoneClock'
import { noteLostCall } from '#/platform/reachability'
import { siteAddress } from '#/platform/siteAddress'
import { Strings } from '#/strings/Strings'
import { baseUrls } from './Environment'

/** A call of somebody who has not signed in, and whom the server does not know. */
export type UnknownCall = {
  /** Sends the call again. `onAnswered` is called first when the answer comes. */
  repeat(onAnswered?: () => void): void
  /** Tells the caller that nothing was done. Shows `message`, if the reason does not show yet. */
  fail(message?: string): void
}

/**
 * What the application does when the server no longer knows the driver, or is out of service. That code is in folders
 * which this one may not import, so the application puts its functions here when it starts. The registration adds how a
 * newcomer proves who he is.
 */
export const sessionHandlers = {
  expired(): void {},
  unavailable(): void {},
  /**
   * The server has answered a driver with 503. `isLasting` is true if it has given no other answer for half a minute.
   */
  outage(_isLasting: boolean): void {},
  unknown: (call: UnknownCall): void => call.fail(Strings.something_went_wrong),
}

/** The code and the flag are set only if the server itself has refused. */
export type OnApiError = (message: string, errorCode?: number, isUnderMaintenance?: boolean) => void

/** What the remote log records of a call. It contains no secrets. */
export type ApiCallLogRecord = {
  url: string
  screen_name: string
  /** JSON text. */
  params?: string
  /** JSON text. */
  headers?: string
  duration: string
  status_code?: number
  response?: unknown
  errorMsg?: string
  errorData?: string
}

type Call = {
  path: string
  timeout: number
  onSuccess: (data: unknown) => void
  onError: OnApiError
  isOfThisSession: () => boolean
  /** Sends the call again. Only set while nobody is signed in. */
  repeat?: UnknownCall['repeat']
  /** The server answers this call without a token, so it would not help if the newcomer proved who he is. */
  isForStrangers: boolean
  isAside?: boolean
  log: (level: 'i' | 'w' | 'e', tag: string, outcome: Partial<ApiCallLogRecord>) => void
}

/** What the server wraps around every answer. */
type ApiResponseEnvelope = {
  status?: unknown
  success?: unknown
  data?: unknown
  message?: unknown
  error?: unknown
  error_code?: unknown
  under_maintainance?: unknown
}

/**
 * Reads the reply's record. Empty if the reply is something else, such as the page of a proxy, or has a server's
 * warning in front.
 */
function readEnvelope(text: string): ApiResponseEnvelope {
  try {
    return Object(readJson(text))
  } catch {
    return {}
  }
}

const asMessage = (value: unknown) => (typeof value === 'string' && value ? value : undefined)

function succeed({ path, onSuccess, onError, log }: Call, envelope: ApiResponseEnvelope) {
  try {
    onSuccess(envelope.data)
  } catch (error) {
    const message = error instanceof Error ? error.message : String(error)
    const response = maskedCopy(envelope)
    Slack.post({ event: 'Error in onsuccess', endpoint: path, message, data: response })
    log('e', 'Error', { status_code: 200, response, errorMsg: message })
    return onError(Strings.something_went_wrong)
  }
  log('i', 'Success', { status_code: 200, response: maskedCopy(envelope) })
}

function refuse({ isAside, onError, log }: Call, envelope: ApiResponseEnvelope): void {
  const { message, error, error_code, under_maintainance } = envelope
  const text = asMessage(message) ?? asMessage([error].flat()[0])
  const isUnderMaintenance = under_maintainance === 'Y'
  if (text) log('i', 'Error', { status_code: 200, response: maskedCopy(envelope), errorMsg: text })
  if (isUnderMaintenance && !isAside) NavigationService.navigate('UnderMaintainance', { message: text })
  onError(text ?? Strings.something_went_wrong, Number(error_code) || -1, isUnderMaintenance)
}

/** Whether the reply tells if the server has done what it was asked. It must have one of these fields for that. */
const isAnswer = ({ status, success, message, error, error_code, under_maintainance }: ApiResponseEnvelope) =>
  under_maintainance === 'Y' ||
  [status, success, message, error, error_code].some(field => field !== undefined)

/** Tells the caller that its call has failed, because no answer came from the server itself. */
export function failLost(onError: OnApiError, message: string): void {
  noteLostCall()
  onError(message)
}

/** For a status from 201 to 299. Then not the server has answered, but something between it and the phone. */
function failBeforeServer({ onError, log }: Call, { status, text }: HttpReply): void {
  const envelope = readEnvelope(text)
  const message = Array.isArray(envelope.error) ? asMessage(envelope.error[0]) : Strings.something_went_wrong
  if (message) log('e', 'Error', { status_code: status, response: maskedCopy(envelope), errorMsg: message })
  const { hostname } = new URL(baseUrls.live, siteAddress())
  const foundNoServer = message?.includes('Unable') && message.includes(hostname)
  failLost(onError, foundNoServer ? Strings.please_check_internet : (message ?? Strings.something_went_wrong))
}

/**
 * A newcomer has no session that could end. The token that he got for his phone number only serves the steps of the
 * registration. If it has run out, the call is sent without it first; the newcomer proves his number again only if the
 * server insists.
 */
function goOnAsNewcomer(call: Call, repeat: UnknownCall['repeat']): void {
  const { isOfThisSession, isForStrangers, onError } = call
  const wentWithoutToken = isOfThisSession() && !store.getState().session.token
  if (isOfThisSession()) store.dispatch(setSessionField('token', ''))
  if (!wentWithoutToken) repeat()
  else if (isForStrangers) onError(Strings.something_went_wrong, -1)
  else sessionHandlers.unknown({ repeat, fail: (message = '') => onError(message, -1) })
}

/**
 * An outage is lasting if the server answers only with 503 for so many milliseconds. Two such answers that are further
 * apart belong to two outages.
 */
const LASTING = 30_000

/** The `steadyTime` of the first and the last 503 of the present outage. Any other answer ends it. */
let outage: { first: number; last: number } | undefined

/** Records a 503. It may be over in a moment, as when a server restarts, so only a lasting outage counts. */
function noteOutage(): void {
  const last = steadyTime()
  const first = outage && last - outage.last <= LASTING ? outage.first : last
  outage = { first, last }
  sessionHandlers.outage(last - first >= LASTING)
}

function judgeReply(call: Call, reply: HttpReply) {
  const { status, text } = reply
  if (status !== 503) outage = undefined
  const envelope = readEnvelope(text)
  if (status === 200 && isAnswer(envelope)) {
    const isSuccess = Number(envelope.status) === 1 || Number(envelope.success) === 1
    return isSuccess ? succeed(call, envelope) : refuse(call, envelope)
  }
  if (status > 200 && status < 300) return failBeforeServer(call, reply)
  const concernsAll = !call.isAside
  if (status === 503 && concernsAll && call.repeat) return sessionHandlers.unavailable()
  if (status === 401 && concernsAll) {
    if (call.repeat) goOnAsNewcomer(call, call.repeat)
    else if (call.isOfThisSession()) sessionHandlers.expired()
    return call.log('w', 'SessionExpired', { status_code: status, errorMsg: maskText(text) })
  }
  const errorMsg = status === 200 ? 'The reply cannot be read' : `The server answered with status ${status}`
  call.log('e', 'Error', { status_code: status, errorData: maskText(text), errorMsg })
  failLost(call.onError, Strings.something_went_wrong)
  if (status === 503 && concernsAll) noteOutage()
}

/** Tells the caller how its request has ended, and logs it. */
export function judge(result: HttpResult, call: Call) {
  if (result.outcome === 'cancelled') return
  if (result.outcome === 'reply') return judgeReply(call, result)
  const { path, timeout, onError, log } = call
  const { outcome, message } = result
  if (outcome === 'timeout') Slack.post({ event: 'Timeout in Api', endpoint: path, message, timeout })
  log('e', 'Error', { errorMsg: message })
  failLost(onError, Strings.something_went_wrong)
}
