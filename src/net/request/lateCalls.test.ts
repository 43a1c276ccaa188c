/*
 * Plays a driver who presses buttons while the test holds back the server's answers, and checks
 * who hears of an answer that comes after the spinner has gone. `answerLater` queues the open
 * calls and releases the oldest on demand, while `pass` moves a faked clock to the limit of 20
 * seconds. Typically a test presses, lets `waitInVain` run out, presses again and only then
 * answers. The mocks and log spies are shared by the tests, so their calls are cleared before each
 * one.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { setSessionField, store } from '#/core/store/store'
import { CargoTripApi } from '#/net/clients/CargoTripApi'
import { DriverProfileApi } from '#/net/clients/DriverProfileApi'
import { RemoteLogger } from '#/net/reports/RemoteLogger'
import { answerByPath, lost, refused } from '#/testing/answerByPath'
import { mountStack } from '#/testing/mount'
import { hidePage } from '#/testing/passTime'
import { signIn } from '#/testing/session'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import type { ApiParams } from './ApiRequestOptions'
import { awaited, data, operation, params } from './operation'

/**
 * Tests spread this and add only what matters to them, such as `isOnlyOne`. Late calls are kept
 * per operation, so a test that presses twice holds on to one operation instead of making a
 * second.
 */
const row = { ...awaited, baseUrl: '/api/', send: params<{ id: number }>, answer: data<string> }
const makeQuestion = () => operation({ ...row, method: 'get', endPoint: 'question' })
const makeChange = () => operation({ ...row, endPoint: 'change' })

/** Answers each call only when the test says so, the first call first. */
function answerLater(path: 'question' | 'change') {
  // One resolver for each call without an answer. Requests push at the end and `answer` shifts
  // from the front, so a test must answer in the order of sending.
  const open: ((answer: object | typeof lost) => void)[] = []
  const { asked, sent } = answerByPath({
    [path]: () => new Promise<object>(resolve => open.push(answer => resolve(answer as object))),
    other: {},
    v3: {},
  })
  return {
    /** How many calls were sent. */
    count: () => (path === 'question' ? asked(path) : sent(path)).length,
    /** Resolves once the phone has dealt with the answer. Then it writes it to the log. */
    async answer(given: object | typeof lost): Promise<void> {
      const written = () => logged.flatMap(log => log.mock.calls).length
      // Read before the answer is released. Otherwise its log entry could already be counted, and
      // the poll would wait for one that never comes.
      const before = written()
      // With no call open this releases nothing, and the poll below has no new log entry to find.
      open.shift()?.(given)
      await expect.poll(written).toBe(before + 1)
    },
  }
}

/**
 * The spies still call the real logger. `clearAllMocks` empties their lists but leaves them in
 * place, so they can be set up once for all tests.
 */
const logged = [vi.spyOn(RemoteLogger, 'i'), vi.spyOn(RemoteLogger, 'e')]

const spinner = page.getByRole('progressbar')
const notice = page.getByRole('alert').filter({ hasText: 'Something went wrong' })
const pass = (seconds: number) => vi.advanceTimersByTime(seconds * 1000)

/** The driver waits behind the spinner until he reads that it takes too long. */
async function waitInVain(): Promise<void> {
  await expect.element(spinner).toBeVisible()
  pass(20)
  await expect.element(spinner).not.toBeInTheDocument()
}

const [ok, failed] = [vi.fn(), vi.fn()]
const [okAgain, failedAgain] = [vi.fn(), vi.fn()]
const okLast = vi.fn()

beforeEach(async () => {
  vi.clearAllMocks()
  // A session of its own, because the last test may have left a call open.
  signIn({ isOnline: true, token: `Bearer ${crypto.randomUUID()}` })
  await mountStack({})
  // `setTimeout` stays real, so `expect.poll` can go on retrying while the faked clock stands
  // still between calls of `pass`.
  vi.useFakeTimers({ toFake: ['Date', 'performance', 'setInterval', 'clearInterval'] })
})
afterEach(() => void vi.useRealTimers())

test('a spinner covers the work of a driver for 20 seconds in all, and that of one who is offline longer', async () => {
  const question = makeQuestion()
  const first = answerLater('question')
  store.dispatch(setSessionField('isOnline', false))
  // The second call begins when the first has its answer, and a third when that has failed.
  question({ id: 1 }, () => question({ id: 2 }, ok, () => question({ id: 3 }, ok, failed)))
  await expect.element(spinner).toBeVisible()
  // Three times the limit, but offline, so none of it counts. The 20 seconds are made up of the
  // 12, 7 and 1 that pass after the phone is online again.
  pass(60)
  store.dispatch(setSessionField('isOnline', true))
  pass(12)
  await first.answer({})
  await expect.poll(first.count).toBe(2)
  await expect.element(spinner).toBeVisible()
  // That makes 19 seconds online. The second question has not started a new count, or the spinner
  // would still be there one second later.
  pass(7)
  await expect.element(spinner).toBeVisible()
  pass(1)
  await expect.element(spinner).not.toBeInTheDocument()
  await expect.element(notice).toBeVisible()
  // Running out of time fails the second question, and its failure callback asks the third. That
  // one goes out, but brings no spinner back.
  await expect.poll(first.count).toBe(3)
  expect(spinner.elements()).toEqual([])
  expect(ok).not.toHaveBeenCalled()
})

test('a question that is answered late does nothing by itself, and answers the next press at once', async () => {
  const question = makeQuestion()
  const { answer, count } = answerLater('question')
  question({ id: 1 }, ok, failed)
  await waitInVain()
  expect(failed).toHaveBeenCalledOnce()
  await answer({ text: 'late' })
  expect(ok).not.toHaveBeenCalled()
  question({ id: 2 }, okAgain)
  // The kept answer belongs to other arguments, so this question needs a call of its own.
  await expect.poll(count).toBe(2)
  question({ id: 1 }, ok, failed)
  await expect.poll(() => ok.mock.calls).toEqual([[{ text: 'late' }]])
  // Still the calls for 1 and 2: the repeated question was served from the kept answer.
  expect(count()).toBe(2)
  expect(failed).toHaveBeenCalledOnce()
  // By the press after that, an amount may have changed.
  question({ id: 1 }, ok, failed)
  await expect.poll(count).toBe(3)
})

test('a phone that sleeps behind a spinner does not fail the call', async () => {
  const { answer } = answerLater('question')
  makeQuestion()({ id: 1 }, ok, failed)
  await expect.element(spinner).toBeVisible()
  hidePage()
  // Moves the date on by a minute without running any interval, as when a phone is suspended.
  vi.setSystemTime(Date.now() + 60_000)
  hidePage(false)
  pass(1)
  await answer({ text: 'there' })
  expect([ok.mock.calls, failed.mock.calls]).toEqual([[[{ text: 'there' }]], []])
})

test('if the driver asks again, the first answer counts, and no later one or failure', async () => {
  const question = makeQuestion()
  const { answer, count } = answerLater('question')
  question({ id: 1 }, ok, failed)
  await waitInVain()
  question({ id: 1 }, okAgain, failedAgain)
  // Unlike a change, a question is sent again while the first call is open. Whichever answer comes
  // first serves the second press.
  await expect.poll(count).toBe(2)
  await answer({ text: 'first' })
  await expect.poll(() => okAgain.mock.calls).toEqual([[{ text: 'first' }]])
  await answer(lost)
  await expect.element(spinner).not.toBeInTheDocument()
  expect([ok, failedAgain].flatMap(each => each.mock.calls)).toEqual([])
  // The first answer has served a press that did not run out of time, so it is used up and a third
  // call goes out.
  question({ id: 1 }, ok, failed)
  await expect.poll(count).toBe(3)
})

test('a late answer does not count any more once the driver has changed something', async () => {
  const question = makeQuestion()
  const { answer, count } = answerLater('question')
  question({ id: 1 }, ok, failed)
  await waitInVain()
  await answer({ text: 'old' })
  // A change behind a spinner raises the count of changes. The kept answer was asked for under a
  // lower count, so the next press drops it.
  operation({ ...row, endPoint: 'other' })({ id: 1 }, okAgain)
  await expect.poll(() => okAgain.mock.calls.length).toBe(1)
  question({ id: 1 }, ok, failed)
  await expect.poll(count).toBe(2)
  await answer({ text: 'new' })
  await expect.poll(() => ok.mock.calls).toEqual([[{ text: 'new' }]])
})

test.each([
  ['the road of a job', () => CargoTripApi.addTripPath(1, [])],
  ['that a request shows', () => CargoTripApi.sendACK({ driver_id: 7, cargo_id: 1 })],
  ['where notices reach it', () => DriverProfileApi.changeInBackground({ _path: 7, device_id: 'new' })],
])('a late answer still counts if the phone has sent %s in the same moment', async (_, send) => {
  const question = makeQuestion()
  const { answer, count } = answerLater('question')
  question({ id: 1 }, ok, failed)
  // Sent while the question is open. Only a call behind a spinner raises the count of changes, so
  // the late answer stays valid.
  send()
  await waitInVain()
  await answer({ text: 'late' })
  question({ id: 1 }, ok)
  await expect.poll(() => ok.mock.calls).toEqual([[{ text: 'late' }]])
  expect(count()).toBe(1)
})

test.each([
  ['pressed again', true, {}, [[{}]]],
  ['pressed again, and the server refuses', true, refused(1), []],
  ['not pressed again', false, {}, [[{}]]],
  ['not pressed again, and the server refuses', false, refused(1), []],
])(
  'a change is sent once, though its answer is late and the driver has %s',
  async (_, isAgain, given, told) => {
    const change = makeChange()
    const { answer, count } = answerLater('change')
    change({ id: 1 }, ok, failed)
    await waitInVain()
    if (isAgain) {
      change({ id: 1 }, okAgain, failedAgain)
      await waitInVain()
      // This press takes the place of the second one as the listener, so only it hears the
      // outcome.
      change({ id: 1 }, okAgain, failedAgain)
      await expect.element(spinner).toBeVisible()
    }
    expect(count()).toBe(1)
    await answer(given)
    const [heard, other] = isAgain ? [okAgain, ok] : [ok, okAgain]
    await expect.poll(() => heard.mock.calls).toEqual(told)
    if (isAgain) await expect.element(spinner).not.toBeInTheDocument()
    expect(other).not.toHaveBeenCalled()
    expect(failed).toHaveBeenCalledOnce()
    // The second press has failed by running out of time. The third adds a failure only if the
    // server refuses: 2 - 1 = 1 after a success, 2 - 0 = 2 after a refusal.
    expect(failedAgain).toHaveBeenCalledTimes(isAgain ? 2 - told.length : 0)
    // The next press is a new change.
    change({ id: 1 })
    await expect.poll(count).toBe(2)
  },
)

test('a late answer does not take away the spinner of another press', async () => {
  const change = makeChange()
  const { answer, count } = answerLater('change')
  change({ id: 1 }, () => ProgressDialog.hide())
  await waitInVain()
  change({ id: 2 }, ok)
  // The second change was held back until now. It has overtaken the first, whose callback must
  // therefore not run, or it would hide the spinner that now belongs to the second.
  await answer({})
  await expect.poll(count).toBe(2)
  await expect.element(spinner).toBeVisible()
  await answer({})
  await expect.element(spinner).not.toBeInTheDocument()
})

test.each([
  ['has gone through', {}],
  ['is refused', refused(1)],
  ['gets no answer', lost],
])(
  'what the driver has corrected is sent when the late change %s, and he hears only of that',
  async (_, first) => {
    const change = makeChange()
    const { answer, count } = answerLater('change')
    change({ id: 1 }, ok, failed)
    await waitInVain()
    change({ id: 2 }, okAgain, failedAgain)
    await waitInVain()
    // He returns to what he has typed first. The server must do this last, too.
    change({ id: 1 }, okLast, failed)
    await expect.element(spinner).toBeVisible()
    // Neither correction has gone out. The third press equals the first call, but cannot take over
    // its answer, because that call has been overtaken. The server gets 1, 2 and 1 again, in this
    // order.
    expect(count()).toBe(1)
    await answer(first)
    await expect.poll(count).toBe(2)
    await answer({})
    await expect.poll(count).toBe(3)
    await answer({})
    await expect.poll(() => okLast.mock.calls).toEqual([[{}]])
    expect([ok, okAgain].flatMap(each => each.mock.calls)).toEqual([])
  },
)

test.each([
  ['another field', { _path: 7, language: 2 }],
  ['another record', { _path: 8, phone: '2' }],
])('a change of %s waits for no late one, and the driver hears of both', async (_, other) => {
  const change = operation({ ...row, method: 'put', endPoint: 'change', send: params<ApiParams> })
  const { answer, count } = answerLater('change')
  change({ _path: 7, phone: '1' }, ok)
  await waitInVain()
  change(other, okAgain)
  // Both calls are open at once: the changes share no field of the same record, so neither can
  // undo the other.
  await expect.poll(count).toBe(2)
  await answer({})
  await answer({})
  expect([ok, okAgain].map(each => each.mock.calls)).toEqual([[[{}]], [[{}]]])
})

test.each([
  ['is not sent if the first has gone through', {}, 1],
  ['is sent if the first is refused', refused(1), 2],
])('a second one of something of which the driver wants only one %s', async (_, first, calls) => {
  const change = operation({ ...row, endPoint: 'change', isOnlyOne: true })
  const { answer, count } = answerLater('change')
  change({ id: 1 }, ok)
  await waitInVain()
  change({ id: 2 }, okAgain)
  await answer(first)
  await expect.poll(count).toBe(calls)
  if (calls === 2) await answer({})
  await expect.element(spinner).not.toBeInTheDocument()
  // If the first goes through, `calls` is 1 and the counts are 1 and 0. If it is refused, `calls`
  // is 2 and they are 0 and 1.
  expect([ok.mock.calls.length, okAgain.mock.calls.length]).toEqual([2 - calls, calls - 1])
})

test('a question that decides about a change waits for the end of a late one', async () => {
  const { answer, count } = answerLater('change')
  makeChange()({ id: 1 }, ok)
  await waitInVain()
  operation({ ...row, method: 'get', endPoint: 'change', isBeforeChange: true })({ id: 1 }, okAgain)
  await expect.element(spinner).toBeVisible()
  // The question is held back, since an answer from before the change has ended could be wrong a
  // moment later.
  expect(count()).toBe(1)
  await answer({})
  await expect.poll(count).toBe(2)
  await answer({ text: 'changed' })
  await expect.poll(() => okAgain.mock.calls).toEqual([[{ text: 'changed' }]])
})
