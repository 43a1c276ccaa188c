/*
 * Runs the swipe button in a browser and feeds it hand-made mouse events, counting the calls of
 * its callback. One mounted button goes through the whole test, so the counts add up from step to
 * step and the order of the drags matters.
 */
import { View } from 'react-native'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { SwipeButton } from './SwipeButton'

const control = page.getByRole('button', { name: 'SWIPE TO ARRIVED' })

/** Drags the thumb over a share of the width. */
function drag(share: number): void {
  const { x, y, width } = control.element().getBoundingClientRect()
  // Offsets count from a point 10 px inside the top left corner. On a control 390 px wide, a share
  // of 0.8 moves to 62.4, 187.2 and then 312 px.
  const at = (dx: number) => ({ button: 0, buttons: 1, clientX: x + 10 + dx, clientY: y + 10, bubbles: true })
  control.element().dispatchEvent(new MouseEvent('mousedown', at(0)))
  for (const step of [0.2, 0.6, 1])
    control.element().dispatchEvent(new MouseEvent('mousemove', at(width * share * step)))
  // No button is held at the release, so `buttons` is overridden with 0.
  control.element().dispatchEvent(new MouseEvent('mouseup', { ...at(width * share), buttons: 0 }))
}

test('takes a swipe over most of its width, and no other touch', async () => {
  const onSwipe = vi.fn()
  const draw = (disabled: boolean) => (
    <View style={{ width: 390 }}>
      <SwipeButton title="SWIPE TO ARRIVED" color="green" disabled={disabled} onSwipe={onSwipe} />
    </View>
  )
  const screen = await render(draw(false))
  await new Promise(resolve => setTimeout(resolve, 50))
  await control.click()
  drag(0.5)
  expect(onSwipe).not.toHaveBeenCalled()
  drag(0.8)
  expect(onSwipe).toHaveBeenCalledOnce()
  // A second full drag on the same button must count again, without a new render between.
  drag(0.8)
  expect(onSwipe).toHaveBeenCalledTimes(2)
  // The total stays at 2, which shows that the disabled button added nothing.
  await screen.rerender(draw(true))
  drag(0.8)
  expect(onSwipe).toHaveBeenCalledTimes(2)
})
