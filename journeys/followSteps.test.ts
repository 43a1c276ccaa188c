import { setTimeout } from 'node:timers/promises'
import { afterAll, afterEach } from 'vitest'
import { expect, journey } from './journey'

journey.override('standstill', async () => 500)

const errors: Record<string, string | undefined> = {}
afterEach(({ task }) => {
  errors[task.name] = task.result?.errors?.[0]?.message
})

journey.fails('stuck', async ({ steps }) => {
  steps.phones.push({ pages: () => [{ url: () => 'http://bank/' }] as never })
  steps.logger.log('api', 'info', '=> page.close started', [], {})
  await new Promise(() => {})
})

journey('slow', async ({ steps }) => {
  for (let step = 0; step < 10; step++) {
    await setTimeout(100)
    steps.logger.log('api', 'info', '=> page.goto started', [], {})
  }
})

afterAll(() =>
  expect(errors).toEqual({
    stuck: 'Nothing has moved for 0.5 s. Last step: => page.close started. Pages: http://bank/',
    slow: undefined,
  }),
)
