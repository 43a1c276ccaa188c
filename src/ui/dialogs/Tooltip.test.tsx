import { Text, View } from 'react-native'
import { afterEach, expect, test, vi } from 'vitest'
import { type Locator, page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { WHOLLY } from '#/testing/wholly'
import { Tooltip } from './Tooltip'

afterEach(() => document.body.removeAttribute('style'))

test.each([
  { marginTop: 300, isBelow: false, side: 'above' },
  { marginTop: 20, isBelow: false, side: 'below' },
  { marginTop: 300, isBelow: true, side: 'below' },
])(
  'the text of an element at $marginTop stands $side it, if that is to be below: $isBelow',
  async ({ marginTop, isBelow, side }) => {
    await render(
      <View style={{ marginTop }}>
        <Tooltip text="Press here" visible isBelow={isBelow} onClose={() => {}}>
          <Text>Start</Text>
        </Tooltip>
      </View>,
    )
    const text = page.getByRole('dialog').getByText('Press here')
    await expect.element(text).toBeInTheDocument()
    const topOf = (each: Locator) => each.element().getBoundingClientRect().top
    const sideOf = () => (topOf(text) < topOf(page.getByText('Start')) ? 'above' : 'below')
    await expect.poll(sideOf).toBe(side)
    await expect.element(text).toBeInViewport(WHOLLY)
  },
)

test('highlights its element, also in a wide window, and closes at any touch or press on the back button', async () => {
  document.body.style.cssText = 'margin: 0 50px; contain: layout; height: 100vh'
  const onClose = vi.fn()
  await render(
    <View style={{ marginTop: 300 }}>
      <Tooltip text="Press here" visible onClose={onClose}>
        <Text>Start</Text>
      </Tooltip>
    </View>,
  )
  await expect.element(page.getByRole('dialog')).toHaveAccessibleName('Press here')
  const placeOf = (element: Element) => {
    const { left, top, width, height } = element.getBoundingClientRect()
    return { x: Math.round(left + width / 2), y: Math.round(top + height / 2) }
  }
  const light = page.getByTestId('light')
  await expect.element(light).toBeInTheDocument()
  expect(placeOf(light.element())).toEqual(placeOf(page.getByText('Start').element()))

  await light.click()
  await page.getByRole('button', { name: 'OKAY' }).click()
  await userEvent.keyboard('{Escape}')
  expect(onClose).toHaveBeenCalledTimes(3)
})
