/*
 * Drives the table of needs through `followNeeds` with made-up questions, and watches when they
 * are asked, repeated or dropped. `follow` fills the rows that a test does not name with `nobody`,
 * and catches the callback that waits for the server, so that a test can run it through `reach`.
 * The questions live in the module and outlast a test, so `stop` must end them after each one.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { setSessionField, store } from '#/core/store/store'
import { whenReachable } from '#/platform/reachability'
import { startSession } from '#/testing/session'
import {
  askAnew,
  askOnceMore,
  askOnReturn,
  followNeeds,
  isAnswered,
  type Need,
  type NeedName,
  untilAnswered,
} from './needs'
import { NoAnswer } from './request/answerOf'

// With `spy` the real functions stay in place but can be watched, and `follow` replaces just
// `whenReachable`.
vi.mock('#/platform/reachability', { spy: true })

/**
 * While `whom` gives `undefined`, `look` never calls `ask`. Such a need counts as answered.
 */
const never: Need = { whom: () => undefined, ask: () => Promise.reject('nobody needs it') }
const nobody: Record<NeedName, Need> = {
  clock: never,
  device: never,
  regions: never,
  settings: never,
  currency: never,
  operator: never,
  vehicle: never,
  pushToken: never,
  foodAreas: never,
}

let stop = () => {}
afterEach(() => stop())

/** Call this to say that the server can be reached again, or that the pause before the next try is over. */
let reach = () => {}

function follow(rows: Partial<Record<NeedName, Need>>): void {
  vi.mocked(whenReachable).mockImplementation(act => {
    reach = act
    return () => {}
  })
  stop = followNeeds({ ...nobody, ...rows })
}

test('a question without an answer is repeated until one comes, a refused one only when the driver comes back', async () => {
  const lost = vi.fn().mockRejectedValueOnce(new NoAnswer()).mockResolvedValue('regions')
  const refused = vi.fn().mockRejectedValueOnce('No such thing').mockResolvedValue('currency')
  follow({ regions: { whom: () => 1, ask: lost }, currency: { whom: () => 1, ask: refused } })
  expect(isAnswered('regions')).toBe(false)
  // Only the lost question waits for the server, so one call is expected for two failures.
  await expect.poll(() => vi.mocked(whenReachable).mock.calls.length).toBe(1)
  expect(isAnswered('regions')).toBe(false)
  expect(isAnswered('currency'), 'the server has spoken').toBe(true)

  reach()
  expect(await untilAnswered('regions')).toBe(true)
  // `reach` has already repeated both questions, because `askAgain` treats refused and lost ones
  // alike. Nothing has failed by now, so this asks nothing more and both counts stay at 2.
  await askOnReturn()
  expect([lost, refused].map(({ mock }) => mock.calls.length)).toEqual([2, 2])
})

test('a new company needs a new answer, and a late one for the company before is not used', async () => {
  const answers: (() => void)[] = []
  const taken: boolean[] = []
  const forget = vi.fn()
  startSession({ company: { company_id: 1 } })
  follow({
    currency: {
      whom: () => store.getState().session.company?.company_id,
      forget,
      // Holds back the answer until the test releases it, then notes whether it is still wanted.
      async ask(isAwaited) {
        await new Promise<void>(resolve => answers.push(resolve))
        taken.push(isAwaited())
      },
    },
  })
  await expect.poll(() => answers.length).toBe(1)
  // The store has changed but `whom` still gives 1, so the question under way is kept.
  store.dispatch(setSessionField('company', { company_id: 1, name: 'The same' }))
  expect(forget).not.toHaveBeenCalled()
  store.dispatch(setSessionField('company', { company_id: 2 }))
  expect(forget).toHaveBeenCalledOnce()
  // `settle` awaits the first needs before it calls `ask`, so the second resolver is not there
  // right after the dispatch.
  await expect.poll(() => answers.length).toBe(2)
  for (const answer of answers) answer()
  await untilAnswered('currency')
  // `isAwaited` compares the question itself with the one in the map. Company 2 has replaced the
  // question of company 1, so the earlier answer sees false.
  expect(taken).toEqual([false, true])
})

test('other questions wait until the clock has been set', async () => {
  const order: string[] = []
  const ask = (name: string) => async () => void order.push(name)
  const tellTime = Promise.withResolvers<void>()
  follow({
    settings: { whom: () => 1, ask: ask('settings') },
    clock: { whom: () => 1, goesFirst: true, ask: () => tellTime.promise.then(ask('clock')) },
  })
  // Until now the clock has no answer. Settings stand before it in the table, and would be first
  // in `order` if they did not wait.
  tellTime.resolve()
  await untilAnswered('settings')
  expect(order).toEqual(['clock', 'settings'])
  askAnew()
  await untilAnswered('settings')
  expect(order).toHaveLength(4)
})

test('an answer that may have changed is asked for again, but never twice at once', async () => {
  const ask = vi.fn().mockResolvedValue('areas')
  follow({ foodAreas: { whom: () => 1, ask } })
  // The question is still in the state `asked`, so this returns at once and the count stays at 1.
  askOnceMore('foodAreas')
  await untilAnswered('foodAreas')
  expect(ask).toHaveBeenCalledTimes(1)
  askOnceMore('foodAreas')
  await untilAnswered('foodAreas')
  expect(ask).toHaveBeenCalledTimes(2)
})
