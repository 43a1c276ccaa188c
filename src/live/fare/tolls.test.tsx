import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import '#/core/store/jobClock'
import { dropNotes, note, notesOf } from '#/core/store/jobNotes'
import { pStore, setSessionField, store } from '#/core/store/store'
import type { SentTolls } from '#/core/store/TripSlice'
import { dropJob, holdJob } from '#/live/inHand/heldJobs'
import { answerByPath, lost, refused } from '#/testing/answerByPath'
import { mountStack } from '#/testing/mount'
import { signIn } from '#/testing/session'
import { addToll, settleTolls } from './tolls'

/** Each test has a job of its own: the phone looks after the tolls of the last one for two more seconds. */
let job = { type: 1 as const, id: 50 }
const MINUTE = 60_000

/** The server has this many tolls of one amount. It answers a new one as the test says. */
function serve(listed: number, answer: () => unknown = () => ({})) {
  const isPost = () => vi.mocked(window.fetch).mock.lastCall?.[1]?.method?.toUpperCase() === 'POST'
  const tolls = Array.from({ length: listed }, () => ({ trip_tolls_amount: '4' }))
  const { sent } = answerByPath({ tolls: () => (isPost() ? (answer() as object) : { tolls }) })
  const posts = () => sent('tolls').filter(Boolean).length
  return { posts, looks: () => sent('tolls').length - posts() }
}

const known = () => notesOf(job).sentTolls?.['4.00']
const keep = (sent: SentTolls) => note(job, { sentTolls: { '4.00': sent } })
const region = { latitude: 1, longitude: 2 }
const toll = { driver_id: 7, amount: '4', ...region }
const enter = () => addToll({ ...job, driverId: 7 }, '4')

const told = (text: string | RegExp) => page.getByRole('alert').filter({ hasText: text })
const spinner = page.getByRole('progressbar')
/** Enters a toll that gets no answer, and waits until the driver may go on. */
async function enterInVain(): Promise<void> {
  vi.useFakeTimers({ toFake: ['performance', 'setInterval', 'clearInterval'] })
  enter()
  await expect.element(spinner).toBeVisible()
  vi.advanceTimersByTime(20_000)
  await expect.element(spinner).not.toBeInTheDocument()
}
const answerWith = (name: string) => page.getByRole('button', { name }).click()

beforeEach(async () => {
  signIn({ isOnline: true })
  store.dispatch(setSessionField('current_location', { region }))
  job = { ...job, id: job.id + 1 }
  holdJob({ ...job, status: 5 })
  await mountStack({})
})
afterEach(() => {
  dropJob(job)
  vi.useRealTimers()
  vi.restoreAllMocks()
})

test('the driver is told if a toll cannot be sent because his position is unknown', async () => {
  const { posts } = serve(0)
  store.dispatch(setSessionField('current_location', undefined))
  enter()
  await expect.element(told(/^Can't locate you/)).toBeVisible()
  expect(posts()).toBe(0)
})

test('two tolls of one amount count twice, and nobody asks', async () => {
  const { posts } = serve(0)
  for (const count of [1, 2]) {
    await enter()
    expect([posts(), known()]).toEqual([count, { booked: count }])
  }
})

const unseen = { booked: 1, isUnseen: true }
const inDoubt = { booked: 0, isInDoubt: true, toll }

test.each<[string, string, SentTolls, number, SentTolls]>([
  ['has been added', 'No', unseen, 0, { booked: 1, isUnseen: undefined }],
  ['has been added', 'Yes', unseen, 1, { booked: 2 }],
  ['is still being added', 'No', inDoubt, 0, inDoubt],
  ['is still being added', 'Yes', inDoubt, 0, { ...inDoubt, waiting: [toll] }],
])(
  'a driver who enters a toll again reads that the earlier one %s, and says "%s"',
  async (question, answer, before, count, after) => {
    const { posts } = serve(0)
    keep({ ...before, time: Date.now() })
    enter()
    await expect.element(page.getByText(question)).toBeVisible()
    await answerWith(answer)
    await expect.poll(() => ({ ...known(), time: undefined })).toEqual(after)
    expect(posts()).toBe(count)
  },
)

test('a toll that was booked after the driver had stopped waiting counts as unseen', async () => {
  let answer = () => {}
  const { posts } = serve(0, () => new Promise(resolve => (answer = () => resolve({}))))
  await enterInVain()
  expect(posts()).toBe(1)
  await expect.element(told('Something went wrong')).toBeVisible()
  answer()
  await expect.element(told('Tolls added')).toBeVisible()
  expect(known()).toEqual({ booked: 1, isUnseen: true })
})

test('a second toll of the amount is sent when the first one is settled', async () => {
  let answer = () => {}
  const { posts } = serve(0, () => new Promise(resolve => (answer = () => resolve({}))))
  await enterInVain()
  enter()
  await answerWith('Yes')
  expect(posts()).toBe(1)
  answer()
  await expect.poll(posts).toBe(2)
  answer()
  await expect.poll(known).toMatchObject({ booked: 2 })
})

test('a toll whose call has ended the session is sent again, though no answer tells that the call is over', async () => {
  const answers = [new Response('', { status: 401 }), {}]
  const { posts } = serve(0, () => answers.shift())
  vi.useFakeTimers({ toFake: ['Date', 'performance'] })
  enter()
  await expect.poll(posts).toBe(1)
  vi.advanceTimersByTime(2 * MINUTE)
  settleTolls(job)
  await expect.poll(known).toMatchObject({ booked: 1 })
  expect(posts()).toBe(2)
})

test('if the page closes while a toll is being sent, the next page knows that the toll is in doubt', async () => {
  const saved: unknown[] = []
  vi.spyOn(pStore, 'flush').mockImplementation(async () => void saved.push(known()))
  const { posts } = serve(0, () => new Promise(() => {}))
  enter()
  expect(saved).toMatchObject([{ booked: 0, isInDoubt: true }])
  await expect.poll(posts).toBe(1)
})

const end = {
  time: Date.now(),
  place: { latitude: 1, longitude: 2 },
  stops: [],
  distance: 1,
  pickUpDistance: 0,
  waited: 0,
}

type Doubt = { listed: number; age: number; end?: typeof end; answer?: () => unknown }
type Outcome = { looks: number; posts: number; booked: number; isInDoubt?: boolean }

test.each<[string, Doubt, Outcome]>([
  ['is not sent again if the server has it', { listed: 2, age: MINUTE }, { looks: 1, posts: 0, booked: 2 }],
  ['is sent again if it was lost', { listed: 1, age: MINUTE }, { looks: 1, posts: 1, booked: 2 }],
  [
    'is not sent again while a slow server may still book it',
    { listed: 1, age: 15_000 },
    { looks: 2, posts: 0, booked: 1, isInDoubt: true },
  ],
  [
    'is not sent again then either if the driver has ended the job',
    { listed: 1, age: 15_000, end },
    { looks: 2, posts: 0, booked: 1, isInDoubt: true },
  ],
  [
    'is given up if the server refuses it',
    { listed: 1, age: MINUTE, answer: () => refused(1234) },
    { looks: 1, posts: 1, booked: 1 },
  ],
  [
    'stays in doubt if it is lost once more',
    { listed: 1, age: MINUTE, answer: lost },
    { looks: 1, posts: 1, booked: 1, isInDoubt: true },
  ],
])('a toll of an earlier page %s', async (_what, { listed, age, answer, ...ended }, outcome) => {
  const { looks, posts } = serve(listed, answer)
  note(job, ended)
  keep({ booked: 1, isInDoubt: true, toll, time: Date.now() - age })
  settleTolls(job)
  // What is under way already is not done twice.
  settleTolls(job)
  const found = () => {
    const { booked = 0, isInDoubt } = known() ?? {}
    return { looks: looks(), posts: posts(), booked, isInDoubt }
  }
  await expect.poll(found).toEqual(outcome)
})

test.each([10, -10])(
  'a toll that the server may still book is not sent again, though the clock is set by %i minutes',
  async minutes => {
    const { looks, posts } = serve(0)
    keep({ ...inDoubt, time: Date.now() })
    vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + minutes * MINUTE })
    settleTolls(job)
    await expect.poll(looks).toBe(2)
    expect(posts()).toBe(0)
  },
)

test('a toll that is booked after the end of its job is not announced', async () => {
  let answer = () => {}
  const { posts } = serve(0, () => new Promise(resolve => (answer = () => resolve({}))))
  const added = enter()
  await expect.poll(posts).toBe(1)
  dropNotes(job)
  answer()
  await added
  expect(told('Tolls added').query()).toBeNull()
  expect(notesOf(job)).toEqual({})
})
