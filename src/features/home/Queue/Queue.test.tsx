/*
 * Drives the queue screen in a browser, from the number that the server gives to the closing of
 * the route. Each test starts with a driver in queue 4 at number 9 and pushes the screen itself.
 * The results are read from three places: the open routes, the session in the store and the
 * requests sent. The later tests hold answers back or change the session midway, because the order
 * of events decides what the screen may do.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { NavigationService } from '#/core/navigation/NavigationService'
import { setSessionField, store } from '#/core/store/store'
import { answerByPath } from '#/testing/answerByPath'
import { button } from '#/testing/controls'
import { heldAnswers } from '#/testing/heldAnswers'
import { mountStack } from '#/testing/mount'
import { openRoutes } from '#/testing/openRoutes'
import { signIn } from '#/testing/session'
import { Queue } from './Queue'

const session = () => store.getState().session

beforeEach(async () => {
  signIn({ is_in_queue: true, queue_id: 4, queue_no: 9, queue_title: 'Station', queue_vehicle_type: -1 })
  await mountStack({ Queue })
})

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

test('the number is updated each half minute, and the screen closes once the server drops the driver', async () => {
  // Only the interval is faked, so the timeouts behind polling and rendering still run while the
  // half minute is skipped.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  // The first question gets 3, which is shown. The second gets 0, which counts as no place, so the
  // screen leaves the queue and closes.
  const numbers = [3, 0]
  const server = answerByPath({ number: () => ({ sequance_number: numbers.shift() }), leave: { done: 1 } })
  NavigationService.push('Queue')
  await expect.element(page.getByRole('status', { name: 'Queue Number' })).toHaveTextContent('3')

  vi.advanceTimersByTime(30_000)
  await expect.poll(openRoutes).toEqual(['Home'])
  expect(server.sent('leave')).toMatchObject([{ queue_id: 4, vehicle_type_id: -1 }])
  expect(session()).toMatchObject({ is_in_queue: false, queue_id: 0, queue_no: 0, queue_title: '' })
})

test('a number that arrives after the driver has left the queue is ignored', async () => {
  const number = heldAnswers<object>()
  answerByPath({ number: number.ask, leave: { done: 1 } })
  NavigationService.push('Queue')
  await button('LEAVE QUEUE').click()
  await button('Yes').click()
  await expect.poll(openRoutes).toEqual(['Home'])

  // The question was asked on opening but is answered only now. If the reply were kept, queue_no
  // would read 2.
  await number.give(0, { sequance_number: 2 })
  expect(session().queue_no).toBe(0)
})

test('a driver who leaves stays out, even if the server first says that he has lost his place', async () => {
  const [number, leaving] = [heldAnswers<object>(), heldAnswers<object>()]
  const { sent } = answerByPath({ number: number.ask, leave: leaving.ask })
  NavigationService.push('Queue')
  await button('LEAVE QUEUE').click()
  await button('Yes').click()
  await expect.poll(() => sent('leave')).toHaveLength(1)
  // The zero arrives while the leave request is unanswered. Handling it would leave a second time
  // and only forget the queue, without noting 4 as the one to stay out of.
  await number.give(0, { sequance_number: 0 })
  await leaving.give(0, { done: 1 })
  await expect.poll(openRoutes).toEqual(['Home'])
  expect(session().left_queue_id).toBe(4)
  expect(sent('leave')).toHaveLength(1)
})

test('a driver who leaves just after a request has taken him out of the queue stays out', async () => {
  const { sent } = answerByPath({ number: { sequance_number: 2 }, leave: { done: 1 } })
  NavigationService.push('Queue')
  await button('LEAVE QUEUE').click()
  // The session changes while the dialog is open. "Yes" reads it afresh, finds the driver out of
  // the queue and falls back to the id noted on opening, 4, instead of 0.
  store.dispatch(setSessionField('is_in_queue', false))
  store.dispatch(setSessionField('queue_id', 0))
  await button('Yes').click()
  await expect.poll(openRoutes).toEqual(['Home'])
  expect(session().left_queue_id).toBe(4)
  expect(sent('leave')).toMatchObject([{ queue_id: 4 }])
})
