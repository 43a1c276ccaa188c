/*
 * Sends events of failed imports to the page and counts how often the server is tried and a reload
 * is asked for, both mocked. The listener is added once for all tests, and failures that arrive
 * while an earlier one is being looked into are dropped.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { replaceLostScripts } from './lostScripts'
import { canReachServer } from './reachability'
import { reloadWhenFree } from './reload'

vi.mock('./reachability', () => ({ canReachServer: vi.fn(async () => true) }))
vi.mock('./reload', () => ({ reloadWhenFree: vi.fn(async () => {}) }))

replaceLostScripts()
beforeEach(() => vi.clearAllMocks())

/** Tells the page, as the build does, that an `import()` has failed. */
const fail = (message: string) =>
  window.dispatchEvent(Object.assign(new Event('vite:preloadError'), { payload: new TypeError(message) }))

const chrome = (script: string) => `Failed to fetch dynamically imported module: ${script}`
const IPHONE = 'Importing a module script failed.'
/**
 * Loads without a server. Its blanks are escaped in the message, because the pattern reads the
 * script's address only up to a blank.
 */
const GOOD = 'data:text/javascript,export default 1'

test.each([
  ['still fails', chrome('/no/such/script.js'), 1],
  ['may fail for ever, for all that the browser tells', IPHONE, 1],
  ['loads again', chrome(GOOD.replaceAll(' ', '%20')), 0],
])('the page reloads only for a script that %s', async (_, message, reloads) => {
  fail(message)
  await expect.poll(() => vi.mocked(canReachServer).mock.calls.length).toBe(1)
  // The next failure is looked into once the first has been dealt with.
  await expect
    .poll(() => {
      fail(IPHONE)
      return vi.mocked(canReachServer).mock.calls.length
    })
    .toBe(2)
  // The second failure names no script, so it adds one reload to those of the first.
  await expect.poll(() => vi.mocked(reloadWhenFree).mock.calls.length).toBe(reloads + 1)
})

test('the page does not reload for a fault within a script, nor while the server cannot be reached', async () => {
  fail('undefined is not a function')
  expect(canReachServer).not.toHaveBeenCalled()
  vi.mocked(canReachServer).mockResolvedValueOnce(false)
  fail(IPHONE)
  await vi.mocked(canReachServer).mock.results[0]?.value
  // Without a script's name, `loadsAgain` still takes a turn before a reload would be asked for.
  await Promise.resolve()
  expect(reloadWhenFree).not.toHaveBeenCalled()
})
