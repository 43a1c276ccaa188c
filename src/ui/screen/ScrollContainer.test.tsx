/*
 * Takes a picture of the scroll container and reads one pixel near its lower edge, to learn
 * whether the shadow that hints at more content is drawn. The styling leaves no trace in the
 * element tree, so only the drawn result can tell.
 */
import { View } from 'react-native'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { ScrollContainer } from './ScrollContainer'

const HEIGHT = 200

const scroller = page.getByTestId('scroller')

/** How light the lower edge of the container is drawn: 255 is white. */
async function lightnessOfEdge(): Promise<number> {
  const base64 = await page.screenshot({ element: scroller, save: false })
  const picture = await createImageBitmap(await (await fetch(`data:image/png;base64,${base64}`)).blob())
  const { width, height } = picture
  const canvas = new OffscreenCanvas(width, height).getContext('2d')
  canvas?.drawImage(picture, 0, 0)
  // The pixel is in the middle, just above the last row. Its red value is enough to tell white
  // from a shadow.
  return canvas?.getImageData(Math.floor(width / 2), height - 2, 1, 1).data[0] ?? 0
}

const Screen = ({ content }: { content: number }) => (
  <View style={{ width: HEIGHT, height: HEIGHT }}>
    <ScrollContainer testID="scroller">
      <View style={{ height: content }} />
    </ScrollContainer>
  </View>
)

test('the lower edge is dark only as long as there is more beneath it', async () => {
  const { rerender } = await render(<Screen content={2 * HEIGHT} />)
  expect(await lightnessOfEdge()).toBeLessThan(240)
  // Content of 400 in a container of 200 can scroll by 200 at most, so this is the end.
  scroller.element().scrollTop = HEIGHT
  expect(await lightnessOfEdge()).toBe(255)
  // Content of 100 leaves the container half empty, so nothing is beneath.
  await rerender(<Screen content={HEIGHT / 2} />)
  expect(await lightnessOfEdge()).toBe(255)
})
