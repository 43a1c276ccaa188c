/*
 * Sends each of three kinds of request twice, first with `isSidelined` answering false and then
 * true, and counts the calls of `fetch`, to show that a sidelined page keeps silent.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { RunSettings } from '#/base/BuildSettings'
import { mapService } from '#/platform/mapService'
import { isSidelined } from '#/platform/pageLock'
import { stubServer } from '#/testing/stubServer'
import { Slack } from './reports/Slack'
import { lookUp } from './request/lookUp'

vi.mock('#/platform/pageLock', { spy: true })

afterEach(() => {
  vi.restoreAllMocks()
})

test.each<[string, () => Promise<unknown>]>([
  ['an error report', () => Slack.post({ event: 'Timeout in Api' })],
  ['a question about the map', () => mapService.getAddress(48, 11)],
  ["a look-up of the phone's address", () => lookUp('/echo', '')],
])('%s is sent only by the page that works, not by another open one', async (_what, send) => {
  Object.assign(RunSettings, { ERROR_REPORT_URL: '/reports', MAP_URL: '/map' })
  vi.spyOn(Slack, 'postTryLater').mockReturnValue()
  stubServer()
  // The order matters: the working page must bring the count to one, and the sidelined page must
  // leave it there.
  for (const isElsewhere of [false, true]) {
    vi.mocked(isSidelined).mockReturnValue(isElsewhere)
    await send().catch(() => {})
    expect(fetch).toHaveBeenCalledOnce()
  }
})
