/*
 * Checks the clock comparison of `AwsUtils` against a stubbed server answer, and that asking for
 * the time settings looks to the application like a return to it.
 */
import { AppState } from 'react-native'
import { afterEach, expect, test, vi } from 'vitest'
import { AwsUtils } from './AwsUtils'

const NOW = Date.parse('2026-03-01T12:00:00Z')

function answerWith(headers: Record<string, string>) {
  vi.useFakeTimers({ now: NOW, toFake: ['Date'] })
  vi.stubGlobal('fetch', async () => new Response(null, { headers }))
}

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

// The phone stands at 12:00:00 and may differ by two minutes: 110 seconds pass, 130 do not. In the
// cached case the 600 seconds of `Age` are added to 11:50:00, which gives 12:00:00 again.
test.each([
  ['right', { Date: 'Sun, 01 Mar 2026 12:00:00 GMT' }, true],
  ['a little late', { Date: 'Sun, 01 Mar 2026 12:01:50 GMT' }, true],
  ['late', { Date: 'Sun, 01 Mar 2026 12:02:10 GMT' }, false],
  ['an hour ahead', { Date: 'Sun, 01 Mar 2026 11:00:00 GMT' }, false],
  [
    'right, though the answer lay in a cache for ten minutes',
    { Date: 'Sun, 01 Mar 2026 11:50:00 GMT', Age: '600' },
    true,
  ],
])('compares the clock with the server: %s', async (_, headers, isRight) => {
  answerWith(headers)
  expect(await AwsUtils.checkTimeZoneAuto()).toBe(isRight)
})

test('does not call a clock wrong when the server does not tell the time', async () => {
  answerWith({})
  await expect(AwsUtils.checkTimeZoneAuto()).rejects.toThrow()
})

test('after a press for the time settings the application checks the clock again', () => {
  const states: string[] = []
  const subscription = AppState.addEventListener('change', state => states.push(state))
  AwsUtils.askForSetAutoTimeZone()
  // The event is handled synchronously, so the state has arrived before the listener goes.
  subscription.remove()
  expect(states).toEqual(['active'])
})
