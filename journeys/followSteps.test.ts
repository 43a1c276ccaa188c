/*
 * Lets the watch over a journey's steps run out on purpose and checks what it then says. Two
 * journeys are expected to fail and one to pass. Their first error messages are gathered by name
 * and compared at the end, since an expected failure passes whatever its message.
 */
import { setTimeout } from 'node:timers/promises'
import { afterAll, afterEach } from 'vitest'
import { expect, journey } from './journey'

journey.override('standstill', async () => 500)

const errors: Record<string, string | undefined> = {}
afterEach(({ task }) => {
  errors[task.name] = task.result?.errors?.[0]?.message
})

const never = () => new Promise(() => {})

/** A phone with one page, on which no answer ever comes. */
function phoneAtBank() {
  const page = {
    url: () => 'http://bank/',
    waitForRequest: never,
    waitForResponse: never,
    waitForEvent: never,
  }
  const request = { fetch: async () => {} }
  // Hands over the page at once, so its waiting functions are already wrapped when follow returns.
  const on = (_event: 'page', tell: (opened: typeof page) => void) => tell(page)
  return { page, request, phone: { pages: () => [page], request, on } as never }
}

journey.fails('stuck', async ({ steps }) => {
  steps.follow(phoneAtBank().phone)
  steps.logger.log('api', 'info', '=> page.close started', [], {})
  await never()
})

journey.fails('waits for an answer', async ({ steps }) => {
  const { phone, page, request } = phoneAtBank()
  steps.follow(phone)
  // The function is read after follow has replaced it; taken earlier, it would not be listed as
  // awaited.
  const answer = Reflect.apply(page.waitForResponse, page, [/update_hours/])
  await Reflect.apply(request.fetch, request, ['/desk/state'])
  await answer
})

journey('slow', async ({ steps }) => {
  // Ten steps of 100 ms last 1 s, twice the patience, but each one starts the 500 ms afresh.
  for (let step = 0; step < 10; step++) {
    await setTimeout(100)
    steps.logger.log('api', 'info', '=> page.goto started', [], {})
  }
})

afterAll(() =>
  expect(errors).toEqual({
    stuck: 'Nothing has moved for 0.5 s. Last step: => page.close started. Pages: http://bank/',
    'waits for an answer':
      'Nothing has moved for 0.5 s. Last step: => fetch /desk/state. Still awaited: waitForResponse /update_hours/. Pages: http://bank/',
    slow: undefined,
  }),
)
