import { store } from '#/core/store/store'
import { onExit } from '#/platform/application'
import { fetchReachability, whenReachable } from '#/platform/reachability'
import { isRefusal } from './request/answerOf'

export type NeedName =
  | 'clock'
  | 'device'
  | 'regions'
  | 'settings'
  | 'currency'
  | 'operator'
  | 'vehicle'
  | 'pushToken'
  | 'foodAreas'

/** Some data that a session needs and has to ask the server for. */
export type Need = {
  /**
   * Tells for whom the data is, such as the driver's id. When that changes, the question is asked again. `undefined`
   * while nobody needs the data.
   */
  whom: () => string | number | undefined
  /**
   * Removes from the store what the server has answered for the earlier `whom`. Only for data that must not be used for
   * anybody else, not even until the new answer comes.
   */
  forget?: () => void
  /**
   * Asks the server, and puts the answer into the store if `isAwaited()` is still true then. If it rejects, the server
   * is asked again later.
   */
  ask: (isAwaited: () => boolean) => Promise<unknown>
  /** The server wants this data with each other question, so the others wait for it. */
  goesFirst?: true
}

type Question = {
  whom: string | number
  state: 'asked' | 'answered' | 'refused' | 'lost'
  /** Never rejects. */
  isOver: Promise<void>
}

let needs: Partial<Record<NeedName, Need>> = {}
const questions = new Map<NeedName, Question>()

let stopWaiting: (() => void) | undefined
function giveUpWaiting(): void {
  stopWaiting?.()
  stopWaiting = undefined
}
onExit(giveUpWaiting)

const entries = () => Object.entries(needs) as [NeedName, Need][]

const untilFirstAreOver = () =>
  Promise.all(entries().map(([name, { goesFirst }]) => goesFirst && questions.get(name)?.isOver))

async function settle(name: NeedName, { ask, goesFirst }: Need, question: Question): Promise<void> {
  const isAwaited = () => questions.get(name) === question
  try {
    if (!goesFirst) await untilFirstAreOver()
    if (isAwaited()) await ask(isAwaited)
    question.state = 'answered'
  } catch (failure) {
    console.log('No answer', name, failure)
    question.state = isRefusal(failure) ? 'refused' : 'lost'
    if (isAwaited() && question.state === 'lost') stopWaiting ??= whenReachable(askAgain)
  }
}

/** Asks each question that is new or is now for somebody else. `isAgain` also repeats those that have failed. */
function look(isAgain = false): void {
  for (const [name, need] of entries()) {
    const whom = need.whom()
    const last = questions.get(name)
    const hasFailed = last?.state === 'refused' || last?.state === 'lost'
    if (whom === undefined) questions.delete(name)
    else if (last?.whom !== whom || (isAgain && hasFailed)) {
      const question: Question = { whom, state: 'asked', isOver: Promise.resolve() }
      questions.set(name, question)
      if (last && last.whom !== whom) need.forget?.()
      question.isOver = settle(name, need, question)
    }
  }
}

function askAgain(): void {
  giveUpWaiting()
  look(true)
}

/**
 * Asks for what the session needs now, and later for all that it comes to need. Returns the function that ends this.
 */
export function followNeeds(table: Record<NeedName, Need>): () => void {
  needs = table
  const unsubscribe = store.subscribe(() => look())
  look()
  return () => {
    unsubscribe()
    giveUpWaiting()
    questions.clear()
    needs = {}
  }
}

/** Call this when the result of a `whom` changes without a change of the store. */
export const lookAtNeeds = (): void => look()

/** Asks all questions again. For a start of the application in the same page. */
export function askAnew(): void {
  questions.clear()
  look()
}

/** Asks a question again, because its answer may have changed. If it is being asked just now, that is enough. */
export function askOnceMore(name: NeedName): void {
  if (questions.get(name)?.state === 'asked') return
  questions.delete(name)
  look()
}

/**
 * The driver has come back to the application: repeats the questions that have failed, because they may succeed now.
 */
export async function askOnReturn(): Promise<void> {
  if ((await fetchReachability()).isConnected) askAgain()
}

/**
 * Whether the server has answered, be it with a refusal. Until then an empty field of the store means "not yet", and
 * afterwards "none". Also true while nobody needs the data.
 */
export function isAnswered(name: NeedName): boolean {
  const state = questions.get(name)?.state
  return state !== 'asked' && state !== 'lost'
}

/** Waits for the answer, and asks again if the last try got none. Resolves with whether there is one now. */
export async function untilAnswered(name: NeedName): Promise<boolean> {
  const question = questions.get(name)
  if (question?.state === 'lost') askAgain()
  await questions.get(name)?.isOver
  return isAnswered(name)
}
