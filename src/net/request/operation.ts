import isEqual from 'fast-deep-equal'
import type { Id } from '#/base/ids'
import { getErrorForCode } from '#/config/codes/Constants'
import { presentWait, rememberAsker } from '#/core/navigation/asker'
import { store } from '#/core/store/store'
import { steadyTime } from '#/platform/phoneClock'
import { pauseBefore, tryLater } from '#/platform/reachability'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { Snackbar } from '#/ui/dialogs/Snackbar'
import { showErrorToast } from '#/ui/dialogs/toasts'
import type { ApiParams, ApiRequestOptions } from './ApiRequestOptions'
import { answerOf } from './answerOf'
import { apiCall, REQUEST_TIMEOUT } from './apiCall'
import type { OnApiError } from './judge'
import { createLateCalls, earlierChanges, type Target } from './lateCalls'

/** What a call does with the application's one spinner. The caller must do the steps that a row leaves out. */
type SpinnerStep =
  | 'shown'
  | 'hidden on success'
  /** Hidden only when the success callback has returned. */
  | 'hidden after success'
  | 'hidden on failure'
  /** Not a step: the other ones are taken only if the caller's last argument is true. */
  | 'only if asked'

export const AROUND: readonly SpinnerStep[] = ['shown', 'hidden on success', 'hidden on failure']

/**
 * Milliseconds for which the application asks what a request has done, because a broken connection may come back, and
 * the pause between two questions.
 */
const LONGEST_BREAK = 10_000
const PAUSE = 2000

/** Finds out what a request has done whose reply was lost. Calls one of the last three functions. */
export type FindOut<Given extends unknown[], Result> = (
  given: Given,
  onDone: (result: Result) => void,
  onNotDone: () => void,
  onNoAnswer: () => void,
) => void

/**
 * Asks what has become of a request while its reply is late. Calls `onDone` if it has gone through, `onRefused` if it
 * cannot go through any more, and nothing as long as neither is certain.
 */
export type LookWhenLate<Given extends unknown[], Result> = (
  given: Given,
  onDone: (result: Result) => void,
  onRefused: (errorCode: number) => void,
) => void

/**
 * For a caller that has learned elsewhere that its call has gone through. After this it gets no callback, and the
 * driver sees no error, not even the one that already shows for a lost reply. Nor does the phone listen any longer for
 * what the call may still answer.
 */
export type GiveUp = () => void

/** One operation of the server. */
export type Row<Given extends unknown[], Data, Result, Heard extends unknown[]> = Pick<
  ApiRequestOptions,
  'method' | 'endPoint' | 'baseUrl' | 'timeout' | 'patience' | 'tokenRequired' | 'isAside'
> & {
  /**
   * Turns the caller's arguments into the call's parameters. No argument may be a function, because the first function
   * among them is the success callback.
   */
  send: (...given: Given) => ApiParams
  /** Turns the reply's data into the result for the caller. Also stores what belongs into the session. */
  answer: (data: Data) => Result
  /** Chooses what the caller is told of a failure. */
  failure: (...all: Parameters<OnApiError>) => Heard
  /**
   * For an operation that changes something. If its reply is lost, the server may have made the change all the same.
   * This asks the server, with a function of `findOut.ts`. The caller waits until that is known, and is told only the
   * result.
   */
  findOut?: FindOut<Given, Result>
  /**
   * For an operation for which the driver waits. While the reply is late, this asks what has become of it, and
   * the caller is told at once. So if he presses again, that is sent at once, too, and the server refuses what it has done
   * already. "again" is for a question: it is sent anew, and the first answer counts.
   */
  lookWhenLate?: LookWhenLate<Given, Result> | 'again'
  /** Only an answer to this very call counts, none that came too late for an earlier one. */
  isFresh?: true
  /** For a question that decides about a change. It waits until no earlier change of the same thing is late any more. */
  isBeforeChange?: true
  /**
   * The driver wants only one of these. If he has stopped waiting for one and asks for another, that one is not sent if the
   * first has gone through after all. He hears of the first, and may decide anew.
   */
  isOnlyOne?: true
  /**
   * The server refuses this operation once it is done. So after a refusal the application also asks what has happened:
   * an earlier request may have gone through without an answer, perhaps even before the page was loaded.
   */
  refusesRepeats?: true
  /** Reports a failure to the operators. */
  report?: (given: Given, ...all: Parameters<OnApiError>) => void
  /** Shows the driver the failure's message, or the text for its code if there is one. */
  toast?: 'message' | 'code'
  /**
   * Whether the phone has sent this by itself. Then the driver is busy with something else: no failure is shown, and he
   * does not wait for the answer, even if a spinner shows for what he has asked in the same moment.
   */
  isByPhone?: (...given: Given) => boolean
  /** Shows the toast after the failure callback, so that it replaces one from there. */
  toastLast?: true
  spinner?: readonly SpinnerStep[]
}

/** For `send`: the caller's own parameters as they are. */
export const params = <Params extends ApiParams>(given: Params): Params => given

/** For `send`: an id to add to the path. */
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

/** A part of a row: the caller is told of a failure, and the driver sees nothing. */
export const silent = { failure: nothing } as const

/** A part of a row: the phone always sends this by itself. */
export const byPhone = { isByPhone: () => true } as const

/** A part of a row: the driver sees why it failed. */
export const toasted = { ...silent, toast: 'message' } as const

/** A part of a row: the driver waits for the answer behind the spinner. */
export const awaited = { ...toasted, spinner: AROUND } as const

/** Calls `look` after longer and longer pauses, while `isWanted` says so and the request may still be answered. */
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
 * Makes a function of a row. Its arguments are those of the row's `send`, then the two callbacks, and last whether to
 * show the spinner, if the row leaves that to the caller. The second callback or both may be left out.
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
    isFresh,
    isBeforeChange,
    isOnlyOne,
    patience,
    ...request
  } = row
  const isQuestion = request.method === 'get'
  const lateCalls = createLateCalls<Given, Result>(isQuestion)
  /** One address may serve several things: the driver's name, his number and his language are fields of one record. */
  function targetOf(given: Given): Target {
    const address = request.endPoint
    if (request.method !== 'put') return { address }
    const { _path: record, ...fields } = form(...given)
    return { address, record, fields: Object.keys(fields) }
  }
  /** Set if the last call got no answer from the server: its arguments and its failure. */
  let unanswered: { given: Given; failure: Parameters<OnApiError> } | undefined

  return (...args: [...Given, ...Callbacks]): GiveUp | undefined => {
    const firstCallback = args.findIndex(arg => typeof arg === 'function')
    const given = (firstCallback < 0 ? args : args.slice(0, firstCallback)) as Given
    const [onSuccess, onError, showProgress] = args.slice(given.length) as Callbacks
    const { token } = store.getState().session
    const touches = (step: SpinnerStep) =>
      spinner.includes(step) && (showProgress || !spinner.includes('only if asked'))
    if (touches('shown')) ProgressDialog.show()
    const isOfPhone = !!isByPhone?.(...given)
    const wait = isOfPhone ? undefined : presentWait()
    const forAsker = rememberAsker()
    /** Whether the success callback was called. If it throws, it must not be called again. */
    let isTold = false

    function tellSuccess(result: Result): void {
      isTold = true
      unanswered = undefined
      forAsker(() => {
        if (touches('hidden on success')) ProgressDialog.hide()
        onSuccess?.(result)
      })
      if (touches('hidden after success')) forAsker(ProgressDialog.hide)
    }
    function tellFailure(...all: Parameters<OnApiError>): void {
      const [message, errorCode] = all
      const text = (toast === 'code' && getErrorForCode(errorCode)) || message
      const isToasted = toast && !isOfPhone && !wait?.isQuiet?.(errorCode)
      report?.(given, ...all)
      forAsker(() => {
        if (touches('hidden on failure')) ProgressDialog.hide()
        if (isToasted && !toastLast) showErrorToast(text)
        onError?.(...failure(...all))
        if (isToasted && toastLast) showErrorToast(text)
      })
    }
    const target = targetOf(given)
    const caller = lateCalls.follow(
      given,
      { succeed: tellSuccess, fail: tellFailure },
      {
        target,
        // The steps of a job have a patience of their own, and the phone asks how things stand after it.
        wait: isQuestion || !patience ? wait : undefined,
        patience: isQuestion ? patience : undefined,
        onLate(result) {
          unanswered = undefined
          forAsker(() => onSuccess?.(result), true)
        },
      },
    )
    const { succeed, fail } = caller

    /** Asks what the request has done, for some seconds, because a broken connection may come back. */
    function settle(onNotDone: () => void, end = steadyTime() + LONGEST_BREAK): void {
      const isOver = isTold || steadyTime() > end || store.getState().session.token !== token
      if (isOver) onNotDone()
      else findOut?.(given, succeed, onNotDone, () => setTimeout(settle, PAUSE, onNotDone, end))
    }
    const send = (): GiveUp => {
      let state: 'waiting' | 'answered' | 'given up' = 'waiting'
      /** The error that the driver sees because the reply was lost. */
      let shownError: string | undefined
      /** After this no reply reaches the caller. */
      function giveUp(tell: () => void): void {
        if (state !== 'waiting') return
        state = 'given up'
        tell()
      }
      const isWanted = () => state === 'waiting' && store.getState().session.token === token
      const options = { ...request, params: form(...given) }
      const onDone = (result: Result) => giveUp(() => succeed(result))

      let stopAskingAgain = () => {}
      /** Each time takes the place of the one before: a browser opens only six connections, and all might hang. */
      function askAgain(): void {
        stopAskingAgain()
        const again = apiCall<Data>(
          options,
          received => {
            stopListening()
            onDone(answer(received))
          },
          () => {},
        )
        stopAskingAgain = () => void again.then(handle => handle?.cancel())
      }
      if (lookWhenLate)
        repeatWhile(isWanted, () => {
          if (lookWhenLate === 'again') askAgain()
          else
            lookWhenLate(given, onDone, errorCode =>
              giveUp(() => fail(getErrorForCode(errorCode) ?? '', errorCode)),
            )
        })

      const call = apiCall<Data>(
        { ...options, patience: isQuestion ? undefined : patience },
        received => {
          if (state === 'given up') return
          state = 'answered'
          stopAskingAgain()
          succeed(answer(received))
        },
        (...all) => {
          if (state === 'given up') return stopListening()
          state = 'answered'
          const [message, errorCode] = all
          if (toast && errorCode === undefined) shownError = message
          // Without a network nothing was sent, and the message is empty.
          if (!findOut || !message) return fail(...all)
          const isRefusal = errorCode !== undefined
          unanswered = isRefusal ? undefined : { given, failure: all }
          if (isRefusal && !refusesRepeats) fail(...all)
          else settle(() => fail(...all))
        },
      )
      const stopListening = () => void call.then(handle => handle?.cancel())
      return () => {
        if (shownError) Snackbar.hide(shownError)
        if (state === 'answered') stopListening()
        giveUp(() => touches('hidden on success') && forAsker(ProgressDialog.hide))
      }
    }

    function start(): GiveUp | undefined {
      if (!findOut || !unanswered || !isEqual(unanswered.given, given)) return send()
      // The last call was the same and got no answer. The server may have acted on it, so ask before it is sent again.
      const { failure: before } = unanswered
      const fallBack = () => fail(...before)
      findOut(given, succeed, () => (caller.isWanted() ? send() : fallBack()), fallBack)
      return undefined
    }

    // The start, the steps and the end of a job wait for no earlier press: a customer stands beside the driver.
    const isForJob = !isQuestion && !!(patience || lookWhenLate)
    // What the phone asks by itself, again and again, always gets an answer of its own.
    const isAwaited = (wait?.hasSpinner || !!patience) && !isFresh && !isForJob
    if (isAwaited && lateCalls.takeOver(given, caller, wait)) return undefined
    const mayWait = isAwaited && (!isQuestion || isBeforeChange)
    const earlier = mayWait ? earlierChanges(target, !isOnlyOne) : undefined
    if (!earlier) return start()
    earlier.then(isDone => {
      if (store.getState().session.token !== token) return
      forAsker(() => void (isDone && isOnlyOne ? fail('') : start()))
    })
    return undefined
  }
}

/**
 * Makes a function of a row that returns a promise instead of taking callbacks, as `answerOf` does. If the server no longer
 * knows the driver (401), the promise never settles.
 */
export function promised<Given extends unknown[], Data, Result>(
  row: Omit<Row<Given, Data, Result, Parameters<OnApiError>>, 'failure'>,
) {
  const ask = operation({ ...row, failure: everything })
  return (...given: Given) => answerOf<Result>((...callbacks) => ask(...given, ...callbacks))
}
