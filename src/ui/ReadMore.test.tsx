/*
 * Checks in a real browser when a text gets cut, by comparing its drawn height with a fixed line
 * height. The cases cover a text over the limit, texts that stay whole, and footers supplied by
 * the caller. The ready callback serves as the sign that measuring has ended.
 */
import { Text } from 'react-native'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { ReadMore } from './ReadMore'

const LINE = 20
const style = { lineHeight: LINE }
const lines = (count: number) => Array.from({ length: count }, (_, index) => `Line ${index + 1}`).join('\n')
/**
 * All lines sit in one text element, so this finds the whole block and gives the height of what is
 * drawn, not of the first line.
 */
const height = () => page.getByText('Line 1').element().getBoundingClientRect().height
const link = (name: string) => page.getByRole('button', { name })

test('a long text is cut, and can be opened and closed again', async () => {
  const onReady = vi.fn()
  await render(
    <ReadMore numberOfLines={2} style={style} onReady={onReady}>
      {lines(5)}
    </ReadMore>,
  )
  await link('Read more').click()
  await expect.element(link('Hide')).toBeVisible()
  expect(height()).toBe(5 * LINE)
  await link('Hide').click()
  await expect.element(link('Read more')).toBeVisible()
  expect(height()).toBe(2 * LINE)
  // Opening and closing redraw the text but do not measure it again, so the callback stays at one
  // call.
  expect(onReady).toHaveBeenCalledTimes(1)
})

test.for([
  { count: 1, numberOfLines: 2 },
  { count: 2, numberOfLines: 2 },
  { count: 5, numberOfLines: undefined },
])('$count lines with a limit of $numberOfLines stay whole', async ({ count, numberOfLines }) => {
  const onReady = vi.fn()
  await render(
    <ReadMore numberOfLines={numberOfLines} style={style} onReady={onReady}>
      {lines(count)}
    </ReadMore>,
  )
  // Measuring takes two animation frames. Before it ends there is no link for a long text either,
  // so looking earlier would prove nothing.
  await expect.poll(() => onReady).toHaveBeenCalledTimes(1)
  expect(height()).toBe(count * LINE)
  expect(page.getByRole('button').elements()).toHaveLength(0)
})

test('a caller can replace the "Read more" and "Hide" links', async () => {
  await render(
    <ReadMore
      numberOfLines={1}
      renderTruncatedFooter={expand => (
        <Text role="link" onPress={expand}>
          More
        </Text>
      )}
      renderRevealedFooter={() => <Text>All read</Text>}
    >
      {lines(3)}
    </ReadMore>,
  )
  await page.getByRole('link', { name: 'More' }).click()
  await expect.element(page.getByText('All read')).toBeVisible()
  expect(page.getByRole('link').elements()).toHaveLength(0)
})
