import { StatusBar } from 'react-native'
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-react'

const color = () => document.querySelector<HTMLMetaElement>('meta[name=theme-color]')?.content

test("the phone's status bar has the colour of the latest mounted `StatusBar`", async () => {
  const before = color()
  const below = await render(<StatusBar backgroundColor="#112233" barStyle="light-content" />)
  expect(color()).toBe('#112233')
  const above = await render(<StatusBar backgroundColor="#445566" />)
  expect(color()).toBe('#445566')
  await below.rerender(<StatusBar backgroundColor="#778899" />)
  expect(color()).toBe('#445566')
  await above.unmount()
  expect(color()).toBe('#778899')
  await below.rerender(<StatusBar backgroundColor="transparent" barStyle="dark-content" translucent />)
  expect(color()).toBe('#ffffff')
  await below.unmount()
  expect(color()).toBe(before ?? '')
  expect(StatusBar.currentHeight).toBe(0)
})
