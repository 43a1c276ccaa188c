/*
 * Presses the counter's buttons in a browser, then checks the number shown and the calls to
 * `onChange`.
 */
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { CounterView } from './CounterView'

// In the first row the count starts at 1, so the minus does nothing, two pluses give 2 and 3, and
// the third stops at the limit.
test.for([
  { props: { value: 0, minValue: 1, maxValue: 3 }, presses: '-+++', shown: '3', heard: [2, 3] },
  { props: { value: 5, minValue: 4 }, presses: '--+', shown: '5', heard: [4, 5] },
  { props: {}, presses: '-+', shown: '1', heard: [1] },
])('$props pressed $presses shows $shown', async ({ props, presses, shown, heard }) => {
  const onChange = vi.fn()
  await render(<CounterView {...props} onChange={onChange} />)
  for (const name of presses) await page.getByRole('button', { name }).click()
  await expect.element(page.getByText(shown, { exact: true })).toBeVisible()
  expect(onChange.mock.calls.flat()).toEqual(heard)
})
