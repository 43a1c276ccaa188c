/*
 * Drives the pager by real scrolling in a browser. Both a swipe and a press on a dot only move the
 * scroll view; the scroll event then sets the page, marks the dot and calls the listener.
 */
import { Text } from 'react-native'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { WHOLLY } from '#/testing/wholly'
import { MyIndicatorViewPager } from './MyIndicatorViewPager'

const size = { width: 300, height: 200 }
const dot = (name: string) => page.getByRole('tab', { name })

test('a swipe shows the next page and marks its dot', async () => {
  const onPageSelected = vi.fn()
  await render(
    <MyIndicatorViewPager showDots containerStyle={size} onPageSelected={onPageSelected}>
      <Text>First</Text>
      <Text>Second</Text>
      <Text>Third</Text>
    </MyIndicatorViewPager>,
  )
  await expect.element(dot('1 / 3')).toHaveAttribute('aria-selected', 'true')

  // Stands in for a swipe. The offset becomes 300, and 300 / 300 gives position 1, which is the
  // dot named 2.
  page.getByText('Second').element().scrollIntoView()
  await expect.element(dot('2 / 3')).toHaveAttribute('aria-selected', 'true')
  await expect.element(dot('1 / 3')).toHaveAttribute('aria-selected', 'false')

  await dot('3 / 3').click()
  await expect.element(page.getByText('Third')).toBeInViewport(WHOLLY)
  // Positions count from 0 but dot names from 1, so the third dot reports 2.
  await expect.poll(() => onPageSelected).toHaveBeenLastCalledWith({ position: 2 })
})

test('one page has no dots', async () => {
  await render(
    <MyIndicatorViewPager showDots containerStyle={size}>
      <Text>Only</Text>
    </MyIndicatorViewPager>,
  )
  await expect.element(page.getByText('Only')).toBeVisible()
  expect(page.getByRole('tab').elements()).toHaveLength(0)
})
