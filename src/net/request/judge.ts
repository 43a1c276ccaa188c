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
  /** Sends it once more. `onAnswered` hears first of the answer. */
  repeat(onAnswered?: () => void): void
  /** Tells the caller that nothing was done, and shows why, if that is still to be said. */
  fail(message?: string): void
}

/**
 * What the application does when the server no longer knows the driver, and when it is out of service. Both happen
 * above this folder, so the application puts its own functions here when it starts; the registration adds how a newcomer
 * proves who he is.
 */
export const sessionHandlers = {
  expired(): void {},
  unavailable(): void {},
  /** The server has answered a driver with 503. `isLasting` tells whether it has said nothing else for half a minute. */
  outage(_isLasting: boolean): void {},
  unknown: (call: UnknownCall): void => call.fail(Strings.something_went_wrong),
}

/** The code and the flag come only with a refusal by the server itself. */
export type OnApiError = (message: string, errorCode?: number, isUnderMaintenance?: boolean) => void

/** What the remote log keeps of a call. No secret is in it. */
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
  /** Only where nobody is signed in. */
  repeat?: UnknownCall['repeat']
  /** The server answers it to strangers: no proof of who he is would help. */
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

/** The reply's record; an empty one for anything else, such as a proxy's page or a record behind a server's warning. */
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

/** Without any of these nobody can tell whether the server has done what it was asked. */
const isAnswer = ({ status, success, message, error, error_code, under_maintainance }: ApiResponseEnvelope) =>
  under_maintainance === 'Y' ||
  [status, success, message, error, error_code].some(field => field !== undefined)

/** For a request to which the server itself has said nothing. */
export function giveUp(onError: OnApiError, message: string): void {
  noteLostCall()
  onError(message)
}

/** With a status from 201 to 299 something on the way answered in the server's place. */
function failOnTheWay({ onError, log }: Call, { status, text }: HttpReply): void {
  const envelope = readEnvelope(text)
  const message = Array.isArray(envelope.error) ? asMessage(envelope.error[0]) : Strings.something_went_wrong
  if (message) log('e', 'Error', { status_code: status, response: maskedCopy(envelope), errorMsg: message })
  const { hostname } = new URL(baseUrls.live, siteAddress())
  const foundNoServer = message?.includes('Unable') && message.includes(hostname)
  giveUp(onError, foundNoServer ? Strings.please_check_internet : (message ?? Strings.something_went_wrong))
}

/**
 * Whoever has not signed in has no session that could end: his token is but the proof of his number, for the steps of his
 * registration. Without one that counts the call goes out as a stranger's, and only then he is asked who he is.
 */
function goOnUnknown(call: Call, repeat: UnknownCall['repeat']): void {
  const { isOfThisSession, isForStrangers, onError } = call
  const wentWithoutToken = isOfThisSession() && !store.getState().session.token
  if (isOfThisSession()) store.dispatch(setSessionField('token', ''))
  if (!wentWithoutToken) repeat()
  else if (isForStrangers) onError(Strings.something_went_wrong, -1)
  else sessionHandlers.unknown({ repeat, fail: (message = '') => onError(message, -1) })
}

/** Milliseconds for which the server has to answer with nothing but 503. Two that lie further apart belong to two outages. */
const LASTING = 30_000

/** The `steadyTime` of the first and the last 503 that came with no other answer between them. */
let outage: { first: number; last: number } | undefined

/** A balancer answers with 503 also for a moment, as when a server restarts. */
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
  if (status > 200 && status < 300) return failOnTheWay(call, reply)
  const concernsAll = !call.isAside
  if (status === 503 && concernsAll && call.repeat) return sessionHandlers.unavailable()
  if (status === 401 && concernsAll) {
    if (call.repeat) goOnUnknown(call, call.repeat)
    else if (call.isOfThisSession()) sessionHandlers.expired()
    return call.log('w', 'SessionExpired', { status_code: status, errorMsg: maskText(text) })
  }
  const errorMsg = status === 200 ? 'The reply cannot be read' : `The server answered with status ${status}`
  call.log('e', 'Error', { status_code: status, errorData: maskText(text), errorMsg })
  giveUp(call.onError, Strings.something_went_wrong)
  if (status === 503 && concernsAll) noteOutage()
}

/** Tells the caller how his request ended, and writes it down. */
export function judge(result: HttpResult, call: Call) {
  if (result.outcome === 'cancelled') return
  if (result.outcome === 'reply') return judgeReply(call, result)
  const { path, timeout, onError, log } = call
  const { outcome, message } = result
  if (outcome === 'timeout') Slack.post({ event: 'Timeout in Api', endpoint: path, message, timeout })
  log('e', 'Error', { errorMsg: message })
  giveUp(onError, Strings.something_went_wrong)
}
