/*
 * Renders the screen frame in a browser and measures the outcome: which content a header option
 * picks, how a header picture is turned, and how the scrolling body fills its space. The header
 * tests go through MainContainer to the options that the toolbar draws, and the last test puts a
 * ScrollContainer in the body. The spy on the layout direction is undone after each test, so that
 * right-to-left does not leak into the next one.
 */
import { createRef } from 'react'
import { I18nManager, Text, View } from 'react-native'
import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { MainContainer } from './MainContainer'
import { ScrollContainer, type ScrollContainerInstance } from './ScrollContainer'

const picture = { uri: 'data:image/gif;base64,R0lGODlhAQABAAAAACw=', width: 24, height: 24 }

afterEach(() => {
  vi.restoreAllMocks()
})

test('a header option shows its icon, picture, text or view, whichever it has first', async () => {
  const goBack = vi.fn()
  await render(
    <MainContainer
      header={{
        title: 'Wallet',
        image: picture,
        left: { image: picture, onPress: goBack },
        right: [
          { icon: 'add', text: 'Hidden', label: 'Information' },
          { text: 'HELP' },
          { view: { render: () => <Text>Drawn</Text> } },
          {},
        ],
      }}
    />,
  )
  await expect.element(page.getByRole('heading', { name: 'Wallet' })).toBeVisible()
  await expect.element(page.getByText('Drawn')).toBeVisible()
  expect(page.getByText('Hidden').elements()).toHaveLength(0)
  // A button without a label is known by its text, as HELP is.
  const names = page
    .getByRole('button')
    .elements()
    .map(button => button.getAttribute('aria-label') ?? button.textContent)
  // The left option has no label, so it gets the default "Back". Of the four options on the right
  // only two are buttons: the view is drawn bare, and the empty option draws nothing.
  expect(names).toEqual(['Back', 'Information', 'HELP'])
  await page.getByRole('button', { name: 'Back' }).click()
  expect(goBack).toHaveBeenCalledTimes(1)
})

// The last case shows that a given transform replaces the mirroring. Both together would give
// matrix(1, 0, 0, -1, 0, 0).
test.for([
  { isRTL: false, imageStyle: undefined, turned: 'none' },
  { isRTL: true, imageStyle: undefined, turned: 'matrix(-1, 0, 0, 1, 0, 0)' },
  { isRTL: true, imageStyle: { transform: [{ rotate: '180deg' }] }, turned: 'matrix(-1, 0, 0, -1, 0, 0)' },
])('a picture in the header, right to left $isRTL: $turned', async ({ isRTL, imageStyle, turned }) => {
  // Must come before the render, during which the header works out the image's style.
  vi.spyOn(I18nManager, 'getConstants').mockReturnValue({ isRTL, doLeftAndRightSwapInRTL: true })
  await render(<MainContainer header={{ left: { image: picture, imageStyle } }} />)
  const drawn = page.getByRole('button', { name: 'Back' }).element().firstElementChild
  expect(drawn && getComputedStyle(drawn).transform).toBe(turned)
})

test('short content fills the screen to the bottom, and code can scroll long content', async () => {
  const scroll = createRef<ScrollContainerInstance>()
  const screen = (height: number) => (
    <View style={{ height: 400 }}>
      <MainContainer>
        <ScrollContainer ref={scroll}>
          <View style={{ height }} />
          <Text style={{ marginTop: 'auto' }}>Foot</Text>
        </ScrollContainer>
      </MainContainer>
    </View>
  )
  const { rerender } = await render(screen(50))
  const foot = page.getByText('Foot')
  expect(foot.element().getBoundingClientRect().bottom).toBe(400)

  await rerender(screen(1000))
  // The 1000 high view alone reaches 600 below the frame of 400, and the text adds its own height.
  const hidden = foot.element().getBoundingClientRect().bottom - 400
  expect(hidden).toBeGreaterThan(600)
  // 2000 is past the end, so the browser stops at the last possible offset, where the foot meets
  // the lower edge. Without animation the position can be read at once.
  scroll.current?.contentRef?.scrollTo({ x: 0, y: 2000, animated: false })
  expect(foot.element().getBoundingClientRect().bottom).toBe(400)
})
