/*
 * Blocks pictures in the browser's network and then lets them through, to see which ones `Image`
 * asks for again. It covers the plain and the animated component.
 */
import { createRef } from 'react'
import { Animated, Image, type View } from 'react-native'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { Images } from '#/config/look/Images'
import { sendToBrowser } from './testing/sendToBrowser'

/**
 * Each call replaces the whole list of blocked addresses, so a call without any lifts the block.
 */
const lose = (...urls: string[]) => sendToBrowser('Network.setBlockedURLs', { urls })

test('a lost picture of the application appears in its place later, but a photo is asked for only once', async () => {
  const { ic_Layers, ic_Share } = Images
  // The full address begins with a server's name, so the same kind of file now counts as a foreign
  // photo.
  const photo = { uri: new URL(`${ic_Share.uri}`, document.baseURI).href }
  await sendToBrowser('Network.enable', {})
  await lose('*ic_Layers*', '*ic_Share*')
  const ref = createRef<Image & View>()
  await render(
    <>
      <Image ref={ref} source={ic_Layers} aria-label="Still" />
      <Animated.Image source={ic_Layers} aria-label="Moving" />
      <Image source={photo} aria-label="Photo" />
    </>,
  )
  const place = ref.current as unknown as HTMLElement
  const pictures = () => [...document.querySelectorAll('img')].map(({ alt }) => alt)
  await expect.poll(pictures).toEqual([])
  // The lost picture still takes up its own 24 by 24 pixels.
  expect([place.clientWidth, place.clientHeight]).toEqual([24, 24])
  await lose()
  for (const name of ['Still', 'Moving'])
    await expect.element(page.getByAltText(name)).toHaveProperty('naturalWidth', expect.any(Number))
  expect(pictures()).toEqual(['Still', 'Moving'])
  expect(place.isConnected && ref.current).toBe(place)
})
