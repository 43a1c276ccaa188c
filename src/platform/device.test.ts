import { expect, test, vi } from 'vitest'
import { device } from './device'

const safari = (system: string) =>
  `Mozilla/5.0 (${system}) AppleWebKit/605.1.15 (KHTML, like Gecko) Version/17.0 Safari/604.1`
const chrome = (system: string) =>
  `Mozilla/5.0 (${system}) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/120.0.0.0 Safari/537.36`

test.each([
  ['an iPhone', safari('iPhone; CPU iPhone OS 16_4 like Mac OS X'), 5, 'ios'],
  ['an iPad that calls itself one', safari('iPad; CPU OS 16_4 like Mac OS X'), 5, 'ios'],
  ['an iPad that calls itself a Macintosh', safari('Macintosh; Intel Mac OS X 10_15_7'), 5, 'ios'],
  ['a Macintosh', safari('Macintosh; Intel Mac OS X 10_15_7'), 0, 'android'],
  ['an Android phone', chrome('Linux; Android 10; K'), 5, 'android'],
  ['a desktop computer', chrome('X11; Linux x86_64'), 0, 'android'],
])('%s is told by its browser', (_, userAgent, maxTouchPoints, system) => {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(userAgent)
  vi.spyOn(navigator, 'maxTouchPoints', 'get').mockReturnValue(maxTouchPoints)
  expect(device.os).toBe(system)
})
