/*
 * Checks that lengths, text sizes and the application's area follow from the size of the screen,
 * and that the page's layout and fonts fit them. The sizes module reads the area once, while it
 * loads. A changed viewport therefore has no effect on the copy imported at the top, and tests for
 * other screens import the module again under a new query string. The last two tests measure real
 * layout and real text, so they need a browser.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import indexHtml from '../../../index.html?raw'
import { Fonts } from './Fonts'
import { SizeScale } from './SizeScale'
import { area, hp, wp } from './sizes'

// The first test expects 390 by 844, so a changed viewport must not stay behind, nor the faked
// screen sizes.
afterEach(() => {
  vi.restoreAllMocks()
  return page.viewport(390, 844)
})

test('`wp` and `hp` give shares of the screen in percent', () => {
  expect(area).toEqual({ width: 390, height: 844 })
  expect(wp(100)).toBe(390)
  expect(hp(50)).toBe(422)
})

test('lengths and text sizes keep their proportions to each other', () => {
  // The number in the name is the expected factor: `size200` must be 200 times `size1`, and
  // `_10px` ten times.
  for (const [name, length] of Object.entries(SizeScale))
    expect(length / SizeScale.size1, name).toBeCloseTo(Number(name.slice('size'.length)))
  for (const [name, length] of Object.entries(Fonts.size))
    expect(length / SizeScale.size1, name).toBeCloseTo(Number.parseInt(name.slice(1), 10))
  const { size200, size250, size375, size500 } = SizeScale
  const { _10px, _34px } = Fonts.size
  // The loops above check only the entries that exist, so a missing step would pass them
  // unnoticed.
  expect([size200, size250, size375, size500, _10px, _34px]).not.toContain(undefined)
  // @ts-expect-error there is no such step
  expect(SizeScale.size201).toBeUndefined()
})

// The shorter of the height and twice the width counts. At 360 by 640 that is 640, and 640 * 16 *
// 0.135 / 100 gives 13.8. At 360 by 1000 it is 720, which gives 15.6. The turned phone must get
// the same length as the upright one.
test.each([
  { phone: 'small', width: 360, height: 640, step: 13.8 },
  { phone: 'large', width: 412, height: 915, step: 17.8 },
  { phone: 'long and narrow', width: 360, height: 1000, step: 15.6 },
  { phone: 'turned', width: 915, height: 412, step: 17.8 },
])('a length of 16 steps on a $phone phone', async ({ width, height, step }) => {
  await page.viewport(width, height)
  // The query makes this a new module for the browser, which then reads the area at the present
  // viewport.
  const { scaled } = await import(/* @vite-ignore */ `/src/config/look/sizes.ts?${width}x${height}`)
  expect(scaled(16)).toBeCloseTo(step, 1)
})

test.each([
  { window: 'the half of its screen', width: 360, height: 320 },
  { window: 'what the keyboard leaves', width: 360, height: 380 },
  { window: 'the half of its turned screen', width: 400, height: 360, isTurned: true },
])('a phone whose window is $window at the start has the sizes of its whole screen', async phone => {
  // The screen itself is 360 by 800, or 800 by 360 when turned. Both must lead to the same upright
  // area, however small the window is.
  const [width, height] = phone.isTurned ? [800, 360] : [360, 800]
  vi.spyOn(Screen.prototype, 'width', 'get').mockReturnValue(width)
  vi.spyOn(Screen.prototype, 'height', 'get').mockReturnValue(height)
  await page.viewport(phone.width, phone.height)
  const sizes = await import(
    /* @vite-ignore */ `/src/config/look/sizes.ts?part-${phone.width}x${phone.height}`
  )
  expect(sizes.area).toEqual({ width: 360, height: 800 })
})

test('in a wide window the application is a column, and what fills the screen stays inside it', async () => {
  const frame = document.createElement('iframe')
  frame.width = '1200'
  frame.height = '700'
  // The dialog takes the place of the application's script. With `inset:0` it would span all 1200
  // units if the page did not confine fixed elements to the column.
  frame.srcdoc = indexHtml.replace(/<script.*<\/script>/, '<dialog open style="position:fixed;inset:0">')
  const loaded = new Promise(done => frame.addEventListener('load', done))
  document.body.append(frame)
  await loaded
  const column = frame.contentDocument?.body.getBoundingClientRect()
  // A column of 430 in the middle of 1200 leaves 385 on either side, so it ends at 815.
  expect(column).toMatchObject({ left: 385, width: 430, height: 700 })
  const dialog = frame.contentDocument?.querySelector('dialog')?.getBoundingClientRect()
  expect(dialog?.left).toBeGreaterThanOrEqual(385)
  expect(dialog?.right).toBeLessThanOrEqual(815)
  frame.remove()
})

test('each weight of the typeface is a family of its own', async () => {
  const { light, regular, medium, semibold, bold, Heavy } = Fonts.name
  const pen = document.createElement('canvas').getContext('2d')
  const widths: number[] = []
  for (const family of [light, regular, medium, semibold, bold, Heavy]) {
    // The font face for the system's own fonts fails to load if the machine has none of them.
    await Promise.allSettled(
      [...document.fonts].filter(face => face.family === family).map(face => face.load()),
    )
    if (pen) pen.font = `40px ${family}`
    widths.push(pen?.measureText('Going online').width ?? 0)
  }
  // Two weights that fell back to the same font would have equal widths. Without a canvas context
  // all widths are 0, which fails here too.
  expect(new Set(widths).size).toBe(6)
  expect(widths).toEqual([...widths].sort((one, other) => one - other))
})
