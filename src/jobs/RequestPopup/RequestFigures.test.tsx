/*
 * Renders the figures in a browser, because the check needs measured widths.
 */
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { RequestFigures } from './RequestFigures'

test('a long distance to the pickup can be read to its end', async () => {
  await render(
    <RequestFigures distance={1_234_560} time={1080.5} secondsLeft={30} maxTime={30} isAssigned={false} />,
  )
  const distance = page.getByText('767.12 miles').element()
  // Text that is wider than its box makes `scrollWidth` exceed `clientWidth`.
  expect(distance.scrollWidth).toBeLessThanOrEqual(distance.clientWidth)
})
