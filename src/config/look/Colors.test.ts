/*
 * Checks the palette that results from laying the running edition's colours over the base palette,
 * and the base palette itself. `CSS.supports` asks the browser's own parser, so these tests need a
 * real browser.
 */
import edition from 'edition'
import { expect, test } from 'vitest'
import { BasePalette } from './BasePalette'
import { Colors } from './Colors'

test("the edition's colours replace those of the base palette", () => {
  expect(Colors).toEqual({ ...BasePalette, ...edition.colours })
  expect(Colors.PrimaryColor700).toBe(edition.colours.PrimaryColor700)
  expect(Colors.BlackColor900).toBe('#212121')
})

test('each colour is written in a form that the browser understands', () => {
  for (const [name, colour] of Object.entries(BasePalette))
    expect(CSS.supports('color', colour), name).toBe(true)
  // Stricter than CSS: exactly six hexadecimal digits in capitals, with no short form and no
  // transparency.
  for (const layer of [Colors.zonesLayerColor, Colors.surgeLayerColor]) expect(layer).toMatch(/^#[\dA-F]{6}$/)
})

test.each(['Black', 'LightBlue', 'Orange', 'Yellow', 'Green', 'Red'])('%s has all its shades', hue => {
  const shades = [900, 800, 700, 600, 500, 400, 300, 200, 100, 50].map(shade => `${hue}Color${shade}`)
  expect(Object.keys(BasePalette)).toEqual(expect.arrayContaining(shades))
})
