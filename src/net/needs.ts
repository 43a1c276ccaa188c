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

/** Something that a session needs and only a question can tell. */
export type Need = {
  /** For whom the answer counts. Once that is another he is asked about, and nobody while there is no need. */
  whom: () => string | number | undefined
  /** Takes from the store what was answered for somebody else, where no value is better than his. */
  forget?: () => void
  /** Puts the answer into the store, if `isAwaited` then still says so. Rejects when there is none. */
  ask: (isAwaited: () => boolean) => Promise<unknown>
  /** The server wants it with each question, so those below it in the table wait for it. */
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

/** Asks each question that is new, or now concerns somebody else. `isAgain` also repeats those that have failed. */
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

/** Asks for what the session needs now, and for whatever it comes to need. Returns the function that ends it. */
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

/** To be called when something changes by which a row goes and which the store does not hold. */
export const lookAtNeeds = (): void => look()

/** For a start without a new page. */
export function askAnew(): void {
  questions.clear()
  look()
}

/** The driver is back: what was refused or lost may be had by now. */
export async function askOnReturn(): Promise<void> {
  if ((await fetchReachability()).isConnected) askAgain()
}

/** Whether the server has spoken. An empty field of the store says "none" only then, and else "not yet". */
export function isAnswered(name: NeedName): boolean {
  const state = questions.get(name)?.state
  return state !== 'asked' && state !== 'lost'
}

/** Waits for the answer, and asks again if it has not come. Tells whether it is there. */
export async function untilAnswered(name: NeedName): Promise<boolean> {
  const question = questions.get(name)
  if (question?.state === 'lost') askAgain()
  await questions.get(name)?.isOver
  return isAnswered(name)
}
