import { View } from 'react-native'
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-react'
import { motion, movesOnce } from './motion'

test('moves in once, however often its screen is covered and uncovered', async () => {
  const { container } = await render(<View ref={movesOnce} style={motion.fromBottom} />)
  const view = container.firstElementChild as HTMLElement
  // Set when the movement has been played.
  await expect.poll(() => view.style.animationName).toBe('none')

  container.style.display = 'none'
  expect(view.checkVisibility()).toBe(false)
  container.style.display = ''
  expect(view.getAnimations()).toHaveLength(0)
})
