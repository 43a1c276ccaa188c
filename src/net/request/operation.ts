import isEqual from 'fast-deep-equal'
import type { Id } from '#/base/ids'
import { getErrorForCode } from '#/config/codes/Constants'
import { store } from '#/core/store/store'
import { steadyTime } from '#/platform/phoneClock'
import { pauseBefore, tryLater } from '#/platform/reachability'
import { rememberAsker } from '#/ui/dialogs/createLayer'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { Snackbar } from '#/ui/dialogs/Snackbar'
import { showErrorToast } from '#/ui/dialogs/toasts'
import type { ApiParams, ApiRequestOptions } from './ApiRequestOptions'
import { answerOf } from './answerOf'
import { apiCall, REQUEST_TIMEOUT } from './apiCall'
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

/** Milliseconds in which a broken connection may come back, and between two questions meanwhile. */
const LONGEST_BREAK = 10_000
const PAUSE = 2000

/** Tells through one of the last three what a request has done whose reply was lost. */
export type FindOut<Given extends unknown[], Result> = (
  given: Given,
  onDone: (result: Result) => void,
  onNotDone: () => void,
  onNoAnswer: () => void,
) => void

/** Asks whether a request has gone through whose reply is late. Only a yes counts. */
export type LookWhenLate<Given extends unknown[], Result> = (
  given: Given,
  onDone: (result: Result) => void,
) => void

/**
 * Ends the waiting of a caller who knows by now that his call has gone through: he hears no more of it, and the driver
 * sees no more, not even that something went wrong where the reply was lost.
 */
export type GiveUp = () => void

/** One operation of the server. */
export type Row<Given extends unknown[], Data, Result, Heard extends unknown[]> = Pick<
  ApiRequestOptions,
  'method' | 'endPoint' | 'baseUrl' | 'timeout' | 'tokenRequired' | 'isAside'
> & {
  /** Forms the parameters, from anything but functions: the first of these among the arguments is the callback. */
  send: (...given: Given) => ApiParams
  /** Forms what the caller gets from the reply's data, and keeps what belongs into the session. */
  answer: (data: Data) => Result
  /** Picks what the caller hears of a failure. */
  failure: (...all: Parameters<OnApiError>) => Heard
  /**
   * For what changes something at the server: a request whose reply was lost may have done so all the same. This asks
   * the server, by a function of `findOut.ts`; the caller waits until it has told, and hears only of that.
   */
  findOut?: FindOut<Given, Result>
  /** For what the driver waits for: as soon as this tells that it is done, the caller hears so in place of the reply. */
  lookWhenLate?: LookWhenLate<Given, Result>
  /**
   * The server refuses it once it is done. So a refusal is looked into as well: it may come of an earlier request that
   * went through unheard, even before the page was loaded.
   */
  refusesRepeats?: true
  /** Tells the operators of a failure. */
  report?: (given: Given, ...all: Parameters<OnApiError>) => void
  /** Shows the failure's message, or the text of its code where there is one. */
  toast?: 'message' | 'code'
  /** Whether the phone has acted by itself: then the driver, who is about something else by now, reads of no failure. */
  isByPhone?: (...given: Given) => boolean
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

/** Looks ever less often for what has become of a request, up to the time at which it is given up. */
function repeatWhile(isWanted: () => boolean, look: () => void): void {
  const end = steadyTime() + REQUEST_TIMEOUT
  function lookLater(looks: number): void {
    tryLater(() => {
      if (!isWanted() || steadyTime() > end) return
      lookLater(looks + 1)
      look()
    }, pauseBefore(looks))
  }
  lookLater(0)
}

/**
 * Makes a function of a row. It takes what the row sends, then the two callbacks, of which the second or both may
 * be left out, and last whether to show the spinner where the row leaves that to the caller.
 */
export function operation<Given extends unknown[], Data, Result, Heard extends unknown[]>(
  row: Row<Given, Data, Result, Heard>,
) {
  type Callbacks =
    [] | [onSuccess: (result: Result) => void, onError?: (...heard: Heard) => void, showProgress?: boolean]
  const {
    send: form,
    answer,
    failure,
    findOut,
    lookWhenLate,
    refusesRepeats,
    report,
    toast,
    isByPhone,
    toastLast,
    spinner = [],
    ...request
  } = row
  /** What the last call asked for, and its failure, if that was none by the server's word. */
  let unheard: { given: Given; failure: Parameters<OnApiError> } | undefined

  return (...args: [...Given, ...Callbacks]): GiveUp | undefined => {
    const firstCallback = args.findIndex(arg => typeof arg === 'function')
    const given = (firstCallback < 0 ? args : args.slice(0, firstCallback)) as Given
    const [onSuccess, onError, showProgress] = args.slice(given.length) as Callbacks
    const { token } = store.getState().session
    const forAsker = rememberAsker()
    /** Whether the caller has heard of the success. Should he stumble over it, he must not hear of it again. */
    let isTold = false
    const touches = (step: SpinnerStep) =>
      spinner.includes(step) && (showProgress || !spinner.includes('only if asked'))

    function succeed(result: Result): void {
      isTold = true
      unheard = undefined
      forAsker(() => {
        if (touches('hidden on success')) ProgressDialog.hide()
        onSuccess?.(result)
      })
      if (touches('hidden after success')) forAsker(ProgressDialog.hide)
    }
    function fail(...all: Parameters<OnApiError>): void {
      const [message, errorCode] = all
      const text = (toast === 'code' && getErrorForCode(errorCode)) || message
      const isToasted = toast && !isByPhone?.(...given)
      report?.(given, ...all)
      forAsker(() => {
        if (touches('hidden on failure')) ProgressDialog.hide()
        if (isToasted && !toastLast) showErrorToast(text)
        onError?.(...failure(...all))
        if (isToasted && toastLast) showErrorToast(text)
      })
    }

    /** Asks for some seconds, in which a connection that broke may come back. */
    function settle(onNotDone: () => void, end = steadyTime() + LONGEST_BREAK): void {
      const isOver = isTold || steadyTime() > end || store.getState().session.token !== token
      if (isOver) onNotDone()
      else findOut?.(given, succeed, onNotDone, () => setTimeout(settle, PAUSE, onNotDone, end))
    }
    const send = (): GiveUp => {
      let state: 'waiting' | 'answered' | 'given up' = 'waiting'
      /** What the driver has read of a reply that was lost. */
      let complaint: string | undefined
      /** From now on no reply reaches the caller. */
      function giveUp(tell: () => void): void {
        if (state !== 'waiting') return
        state = 'given up'
        tell()
      }
      const isWanted = () => state === 'waiting' && store.getState().session.token === token
      if (lookWhenLate)
        repeatWhile(isWanted, () => lookWhenLate(given, result => giveUp(() => succeed(result))))

      apiCall<Data>(
        { ...request, params: form(...given) },
        received => {
          if (state === 'given up') return
          state = 'answered'
          succeed(answer(received))
        },
        (...all) => {
          if (state === 'given up') return
          state = 'answered'
          const [message, errorCode] = all
          if (toast && errorCode === undefined) complaint = message
          // Without a network there is no message, and nothing was sent.
          if (!findOut || !message) return fail(...all)
          const isRefusal = errorCode !== undefined
          unheard = isRefusal ? undefined : { given, failure: all }
          if (isRefusal && !refusesRepeats) fail(...all)
          else settle(() => fail(...all))
        },
      )
      return () => {
        if (complaint) Snackbar.hide(complaint)
        giveUp(() => touches('hidden on success') && forAsker(ProgressDialog.hide))
      }
    }

    if (touches('shown')) ProgressDialog.show()
    if (!findOut || !unheard || !isEqual(unheard.given, given)) return send()
    // It may have reached the server after all, and must not be done twice.
    const { failure: before } = unheard
    findOut(given, succeed, send, () => fail(...before))
    return undefined
  }
}

/**
 * Makes a function of a row that returns a promise instead of taking callbacks, as `answerOf` does. When the session ends
 * meanwhile it stays pending.
 */
export function promised<Given extends unknown[], Data, Result>(
  row: Omit<Row<Given, Data, Result, Parameters<OnApiError>>, 'failure'>,
) {
  const ask = operation({ ...row, failure: everything })
  return (...given: Given) => answerOf<Result>((...callbacks) => ask(...given, ...callbacks))
}
