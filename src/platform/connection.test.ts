import { expect, test } from 'vitest'
import { cdp } from 'vitest/browser'
import { createConnection } from './connection'

const { send } = cdp() as unknown as { send(method: string): Promise<void> }

test('a connection that lasts keeps nothing of what was done through it', async () => {
  const { use } = createConnection(async () => ({ close() {} }))
  const result = new WeakRef(await use(async () => ({})))
  await send('HeapProfiler.collectGarbage')
  expect(result.deref()).toBeUndefined()
})
