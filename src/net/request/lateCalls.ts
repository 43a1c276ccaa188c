import isEqual from 'fast-deep-equal'
import type { Wait } from '#/core/navigation/asker'
import { store } from '#/core/store/store'
import { steadyTime } from '#/platform/phoneClock'
import { noteLateAnswer } from '#/platform/reachability'
import { Strings } from '#/strings/Strings'
import { failLost, type OnApiError } from './judge'

// A driver at work waits for 20 seconds behind a spinner at most. Then all calls for which he waits have failed for him,
// but they stay open, and what they answer still counts:
//
// - If he has asked for the same again, the answer is for that press. A change is not sent a second time as long as the
//   first call is open, so nothing is done or paid twice. Only the start, the steps and the end of a job are sent at each
//   press: a customer stands beside the driver, and the server refuses what it has done already.
// - If he has not, he hears of a change that has gone through after all. An answer to a question does nothing by itself,
//   because he may be doing something else by now. It is kept for a while, and whoever asks the same gets it at once. It
//   serves one press, and the next one only if that was again too long: after that, what he asks for may have changed.
// - If he has asked for another change of the same thing, as after a slip in the number of his bank account, that one waits
//   for the end of the first. Otherwise the server could do the first one last, and undo what he has corrected.

/** Milliseconds for which a late answer to a question is kept. A press may need several slow questions. */
const LONGEST_KEPT = 60_000

/** How often a change for which the driver waits has begun or ended. He may ask what has come of it. */
let changes = 0

/** Call this when the driver has changed something in another way. What was asked before does not count any more. */
export function noteChange(): void {
  changes++
}

type Caller<Result> = { succeed(result: Result): void; fail: OnApiError }

/** What a change sets: what lies at this address, or only these fields of this record there. */
export type Target = { address: string; record?: unknown; fields?: readonly string[] }

/** Whether the second change may undo what the first one does. */
const meets = (one: Target, other: Target): boolean =>
  one.address === other.address &&
  (!one.fields ||
    !other.fields ||
    (isEqual(one.record, other.record) && one.fields.some(field => other.fields?.includes(field))))

/** Whether nothing of the first change remains after the second one. */
const replaces = ({ fields }: Target, other: Target): boolean =>
  !fields || !other.fields || other.fields.every(field => fields.includes(field))

/** What changes of all operations have in common. */
type LateChange = {
  token: string | undefined
  target: Target
  /** The driver has asked for another change since, and hears only of that one. */
  isOvertaken?: true
  /** Called when it is over, with whether it has gone through. */
  onEnd: ((isDone: boolean) => void)[]
}

const lateChanges = new Set<LateChange>()

/**
 * Resolves when no earlier change of the same thing is late any more, to whether one has gone through. Nothing if there is
 * none. With `isInstead` the driver wants only what he asks for now.
 */
export function earlierChanges(target: Target, isInstead: boolean): Promise<boolean> | undefined {
  const { token } = store.getState().session
  const open = [...lateChanges].filter(change => change.token === token && meets(target, change.target))
  if (isInstead) for (const change of open) if (replaces(target, change.target)) change.isOvertaken = true
  const ends = open.map(({ onEnd }) => new Promise<boolean>(resolve => onEnd.push(resolve)))
  return ends.length > 0 ? Promise.all(ends).then(all => all.includes(true)) : undefined
}

type LateCall<Given, Result> = LateChange & {
  given: Given
  /** Whoever has asked for the same since. */
  next?: Caller<Result> & { wait: Wait | undefined }
  answer?: { result: Result; time: number; usedBy?: Wait | undefined }
  /** The count of `changes` when it was sent. A change since then may have made the answer wrong. */
  before: number
}

/** The late calls of one operation. Without `isQuestion` it changes something on the server. */
export function createLateCalls<Given extends unknown[], Result>(isQuestion: boolean) {
  let calls: LateCall<Given, Result>[] = []

  function drop(call: LateCall<Given, Result>, isDone = false): void {
    calls = calls.filter(each => each !== call)
    lateChanges.delete(call)
    for (const tell of call.onEnd) tell(isDone)
  }
  const isUpToDate = ({ before, answer }: LateCall<Given, Result>) =>
    before === changes &&
    (!answer || (steadyTime() - answer.time < LONGEST_KEPT && answer.usedBy?.isOver !== false))

  return {
    /** If the same call is late, its answer is for this caller. Returns whether no other call need be sent. */
    takeOver(given: Given, caller: Caller<Result>, wait: Wait | undefined): boolean {
      const { token } = store.getState().session
      const call = calls.findLast(
        each => each.token === token && !each.isOvertaken && isEqual(each.given, given),
      )
      if (!call) return false
      const { answer } = call
      if (!answer) {
        call.next = { ...caller, wait }
        return !isQuestion
      }
      if (!isUpToDate(call)) {
        drop(call)
        return false
      }
      answer.usedBy = wait
      Promise.resolve().then(() => caller.succeed(answer.result))
      return true
    },

    /**
     * Stands between a call and its caller, who waits until the `wait` is over, or for `patience` milliseconds. `onLate` is
     * called if a change has gone through after that.
     */
    follow(
      given: Given,
      caller: Caller<Result>,
      {
        target,
        wait,
        patience,
        onLate,
      }: { target: Target; wait?: Wait; patience?: number; onLate: (result: Result) => void },
    ) {
      const note = () => void (!isQuestion && wait?.hasSpinner && changes++)
      note()
      const before = changes
      const { token } = store.getState().session
      let late: LateCall<Given, Result> | undefined
      let isAnswered = false

      function giveUp(): void {
        stopWaiting()
        late = { given, token, target, before, onEnd: [] }
        if (!isQuestion) lateChanges.add(late)
        calls = [...calls.filter(each => !each.answer || isUpToDate(each)), late]
        failLost(caller.fail, Strings.something_went_wrong)
      }
      const limit = patience ? setTimeout(giveUp, patience) : undefined
      wait?.onOver.add(giveUp)
      function stopWaiting(): void {
        clearTimeout(limit)
        wait?.onOver.delete(giveUp)
      }

      return {
        /** Whether somebody waits for the answer. */
        isWanted: () => !late || !!late.next,

        succeed(result: Result): void {
          if (isAnswered) return
          stopWaiting()
          note()
          if (!late) caller.succeed(result)
          else if (!isQuestion) {
            drop(late, true)
            if (late.next) late.next.succeed(result)
            else if (!late.isOvertaken) onLate(result)
          } else if (isUpToDate(late)) {
            late.answer = { result, time: steadyTime(), usedBy: late.next?.wait }
            late.next?.succeed(result)
            noteLateAnswer()
          }
          // If the caller could not deal with the result, he is told of a failure, too.
          isAnswered = true
        },

        fail(...failure: Parameters<OnApiError>): void {
          if (isAnswered) return
          stopWaiting()
          note()
          isAnswered = true
          if (late) drop(late)
          const heard = late ? !isQuestion && late.next : caller
          if (heard) heard.fail(...failure)
        },
      }
    },
  }
}
