import { store } from '#/core/store/store'
import { RemoteLogger } from '#/net/reports/RemoteLogger'
import { toMaskedJson } from '#/net/reports/secrets'
import { sendRequest } from '#/platform/http'
import { steadyTime } from '#/platform/phoneClock'
import { fetchReachability } from '#/platform/reachability'
import { Strings } from '#/strings/Strings'
import { showErrorToast } from '#/ui/dialogs/toasts'
import type { ApiRequestOptions } from './ApiRequestOptions'
import { buildRequest, hasSoundPath } from './buildRequest'
import { type ApiCallLogRecord, failLost, judge, type OnApiError, sessionHandlers } from './judge'
import { openCall, outlast } from './openCalls'

/** Cancels a request. None of its callbacks is called then. */
export type CancelHandle = { cancel(): void }

/** Milliseconds that a request may take, if its caller sets no other time. */
export const REQUEST_TIMEOUT = 60_000

/**
 * Sends a request, and calls one of the callbacks at most once. Only if `onSuccess` throws, `onError` is called too.
 * Neither is called if the server no longer knows the driver (401), so do not let anything important wait for them. Any
 * other late reply still calls back, also when the session has ended meanwhile and another driver has signed in.
 */
export async function apiCall<Data>(
  options: ApiRequestOptions,
  onSuccess: (data: Data) => void,
  onError: OnApiError,
): Promise<CancelHandle | undefined> {
  const started = steadyTime()
  const { session } = store.getState()
  const abandoned = new AbortController()
  const handle = { cancel: () => abandoned.abort() }
  const { isConnected, type } = await fetchReachability()
  if (!isConnected) {
    showErrorToast(Strings.please_check_internet)
    failLost(onError, '')
    return handle
  }
  if (options.tokenRequired && !session.token) {
    sessionHandlers.expired()
    return undefined
  }
  if (!hasSoundPath(options)) {
    RemoteLogger.e('A call without a sound id was not sent', { endpoint: options.endPoint })
    onError(Strings.something_went_wrong)
    return handle
  }

  const repeat = (onAnswered = () => {}) => {
    const heard =
      <Given extends unknown[]>(callback: (...given: Given) => void) =>
      (...given: Given) => {
        onAnswered()
        callback(...given)
      }
    apiCall(options, heard(onSuccess), heard(onError))
  }
  const { path, url, address, screen, params, ...request } = buildRequest(options, session, type)
  const timeout = options.timeout || REQUEST_TIMEOUT
  // A late reply to an earlier driver's request must not end the session of the driver who has signed in since.
  const isOfThisSession = () => store.getState().session.token === session.token
  const isWanted = () => !abandoned.signal.aborted && isOfThisSession()
  const patient = options.patience ? outlast(options, onSuccess, onError, isWanted) : undefined
  const close = options.method === 'get' || options.isAside ? undefined : openCall()
  sendRequest(address, { ...request, timeout, signal: abandoned.signal }).then(result => {
    close?.()
    patient?.end()
    const record: ApiCallLogRecord = {
      url,
      screen_name: screen,
      params: toMaskedJson(params),
      headers: toMaskedJson(request.headers),
      duration: `${steadyTime() - started}ms`,
    }
    judge(result, {
      path,
      timeout,
      onSuccess: data => (patient?.onSuccess ?? onSuccess)(data as Data),
      onError: patient?.onError ?? onError,
      isOfThisSession,
      repeat: session.is_logged_in ? undefined : repeat,
      isForStrangers: options.tokenRequired === false,
      isAside: options.isAside,
      log: (level, tag, outcome) => RemoteLogger[level](tag, { ...record, ...outcome }),
    })
  })
  return handle
}
