import { type Id, isSameId } from '#/base/ids'
import { EventBus } from '#/core/EventBus'
import { pause } from '#/platform/reachability'
import { Strings } from '#/strings/Strings'
import type { ApiRequestOptions } from './ApiRequestOptions'
import { failLost, type OnApiError } from './judge'

/** One entry for each call that changes something on the server and is not over yet. */
const open = new Set<symbol>()

/**
 * Whether the driver may be waiting for a change that he has asked for: a step of his job, an accept, a payment. If the
 * page ended now, he would not learn what has become of it.
 */
export const hasOpenCall = (): boolean => open.size > 0

/** Notes that such a call begins. Returns the function to call when it is over. */
export function openCall(): () => void {
  const call = Symbol('call')
  open.add(call)
  return () => void open.delete(call)
}

/** The calls that are open though the driver has stopped waiting for them: when each ends, and the id in its path. */
const late = new Map<Promise<void>, unknown>()

/**
 * The ends of all calls about this job that outlast the driver's patience. Until then the server may still do what he has
 * asked for.
 */
export const outlastingCalls = (id: Id): Promise<void>[] =>
  [...late].flatMap(([end, about]) => (isSameId(about as Id, id) ? [end] : []))

/** Milliseconds after which even a slow server should have acted on a call. */
export const LONGEST_DELAY = 40_000

/**
 * A call has ended without an answer, but the server may be about to act on it. So this has the phone ask after a while how
 * things stand, unless `isWanted` says that it knows.
 */
export async function askAgainLater(isWanted = () => true): Promise<void> {
  await pause(LONGEST_DELAY)
  if (isWanted()) EventBus.post('late_answer', {})
}

/**
 * The driver stops waiting for a call after its `patience`, but the phone does not stop listening: the server may
 * still act on it. What it answers late is neither shown nor handed to the caller, because the driver may have pressed
 * again. The phone only asks how things stand.
 *
 * Returns the callbacks for the whole call, and `end`, which is to be called when it is over.
 */
export function outlast<Data>(
  { patience, params }: ApiRequestOptions,
  onSuccess: (data: Data) => void,
  onError: OnApiError,
  isWanted: () => boolean,
) {
  let isLate = false
  let finish = () => {}
  const end = new Promise<void>(resolve => {
    finish = resolve
  })
  const limit = setTimeout(() => {
    isLate = true
    late.set(end, params && '_path' in params ? params._path : undefined)
    failLost(onError, Strings.something_went_wrong)
  }, patience)
  const ask = () => void (isWanted() && EventBus.post('late_answer', {}))
  return {
    end(): void {
      clearTimeout(limit)
      late.delete(end)
      finish()
    },
    onSuccess(data: Data): void {
      if (isLate) ask()
      else onSuccess(data)
    },
    onError(...failure: Parameters<OnApiError>): void {
      const [, errorCode] = failure
      if (errorCode === undefined) askAgainLater(isWanted)
      if (isLate) ask()
      else onError(...failure)
    },
  }
}
