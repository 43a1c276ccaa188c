/*
 * Checks in a browser that a view with `movesOnce` drops its animation after the first run.
 */
import { View } from 'react-native'
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-react'
import { motion, movesOnce } from './motion'

test('the opening animation plays only once, not each time that the screen shows again', async () => {
  const { container } = await render(<View ref={movesOnce} style={motion.fromBottom} />)
  const view = container.firstElementChild as HTMLElement
  // `movesOnce` sets this when the animation has ended.
  await expect.poll(() => view.style.animationName).toBe('none')

  // A view that leaves `display: none` restarts any CSS animation it still names, so hiding and
  // showing it would reveal a leftover one.
  container.style.display = 'none'
  expect(view.checkVisibility()).toBe(false)
  container.style.display = ''
  expect(view.getAnimations()).toHaveLength(0)
})
