import type { Id } from '#/base/ids'
import { getErrorForCode } from '#/config/codes/Constants'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showErrorToast } from '#/ui/dialogs/toasts'
import type { ApiParams, ApiRequestOptions } from './ApiRequestOptions'
import { apiCall } from './apiCall'
import type { OnApiError } from './judge'

/** What a call does to the one spinner. The steps that a row leaves out are its caller's. */
type SpinnerStep =
  | 'shown'
  | 'hidden on success'
  /** After the success callback, which it covers. */
  | 'hidden after success'
  | 'hidden on failure'
  | 'only if asked'

export const AROUND: readonly SpinnerStep[] = ['shown', 'hidden on success', 'hidden on failure']

/** One operation of the server. */
export type Row<Given extends unknown[], Data, Result, Heard extends unknown[]> = Pick<
  ApiRequestOptions,
  'method' | 'endPoint' | 'baseUrl' | 'tokenRequired'
> & {
  /** Forms the parameters. The callbacks come after as many arguments as this function names. */
  send: (...given: Given) => ApiParams
  /** Forms what the caller gets from the reply's data, and keeps what belongs into the session. */
  answer: (data: Data) => Result
  /** Picks what the caller hears of a failure. */
  failure: (...all: Parameters<OnApiError>) => Heard
  /**
   * For what changes something at the server: a request whose reply was lost may have done so all the same. This reads
   * how things stand, and tells which of the two has happened. The caller waits until then, and hears only of that.
   */
  findOut?: (given: Given, onDone: (result: Result) => void, onNotDone: () => void) => void
  /** Tells the operators of a failure. */
  report?: (given: Given, ...all: Parameters<OnApiError>) => void
  /** Shows the failure's message, or the text of its code where there is one. */
  toast?: 'message' | 'code'
  /** The toast comes after the failure callback, and replaces what that one showed. */
  toastLast?: true
  spinner?: readonly SpinnerStep[]
}

/** For `send`: the caller's own parameters as they are. */
export const params = <Params extends ApiParams>(given: Params): Params => given

/** For `send`: an id, which goes behind the path. */
export const path = (id: Id) => ({ _path: id })

/** For `answer`: the reply's data as they are. */
export const data = <Data>(received: Data): Data => received

export const nothing = (): [] => []
export const messageOnly = (message: string): [message: string] => [message]
export const codeOnly = (_message: string, errorCode?: number): [errorCode?: number] => [errorCode]
export const messageAndCode = (
  message: string,
  errorCode?: number,
): [message: string, errorCode?: number] => [message, errorCode]
export const everything = (...all: Parameters<OnApiError>) => all

/** A piece of a row: the caller hears that it failed, and nobody sees it. */
export const silent = { failure: nothing } as const

/** A piece of a row: the driver sees why it failed. */
export const toasted = { ...silent, toast: 'message' } as const

/** A piece of a row: the driver waits for the answer. */
export const awaited = { ...toasted, spinner: AROUND } as const

/**
 * Makes a function of a row. It takes what the row sends, then the two callbacks, both optional, and last whether to
 * show the spinner where the row leaves that to the caller.
 */
export function operation<Given extends unknown[], Data, Result, Heard extends unknown[]>(
  row: Row<Given, Data, Result, Heard>,
) {
  type Callbacks = [
    onSuccess?: (result: Result) => void,
    onError?: (...heard: Heard) => void,
    showProgress?: boolean,
  ]
  const { send, answer, failure, findOut, report, toast, toastLast, spinner = [], ...request } = row

  return (...args: [...Given, ...Callbacks]) => {
    const given = args.slice(0, send.length) as Given
    const [onSuccess, onError, showProgress] = args.slice(send.length) as Callbacks
    const touches = (step: SpinnerStep) =>
      spinner.includes(step) && (showProgress || !spinner.includes('only if asked'))

    function succeed(result: Result): void {
      if (touches('hidden on success')) ProgressDialog.hide()
      onSuccess?.(result)
      if (touches('hidden after success')) ProgressDialog.hide()
    }
    function fail(...all: Parameters<OnApiError>): void {
      const [message, errorCode] = all
      const text = (toast === 'code' && getErrorForCode(errorCode)) || message
      report?.(given, ...all)
      if (touches('hidden on failure')) ProgressDialog.hide()
      if (toast && !toastLast) showErrorToast(text)
      onError?.(...failure(...all))
      if (toast && toastLast) showErrorToast(text)
    }

    if (touches('shown')) ProgressDialog.show()
    return apiCall<Data>(
      { ...request, params: send(...given) },
      received => succeed(answer(received)),
      (...all) => {
        const [message, errorCode] = all
        // Without a network nothing was sent, and with a code the server has refused.
        if (!findOut || !message || errorCode !== undefined) return fail(...all)
        findOut(given, succeed, () => fail(...all))
      },
    )
  }
}

/**
 * Makes a function of a row that returns a promise instead of taking callbacks. A failure rejects it with the message;
 * when the session ends meanwhile it stays pending.
 */
export function promised<Given extends unknown[], Data, Result>(
  row: Omit<Row<Given, Data, Result, [message: string]>, 'failure'>,
) {
  const ask = operation({ ...row, failure: messageOnly })
  return (...given: Given) =>
    new Promise<Result>((resolve, reject) => {
      ask(...given, resolve, reject)
    })
}
