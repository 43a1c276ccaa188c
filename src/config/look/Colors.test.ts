import edition from 'edition'
import { expect, test } from 'vitest'
import { BasePalette } from './BasePalette'
import { Colors } from './Colors'

test("the edition's colours stand over the base palette", () => {
  expect(Colors).toEqual({ ...BasePalette, ...edition.colours })
  expect(Colors.PrimaryColor700).toBe(edition.colours.PrimaryColor700)
  expect(Colors.BlackColor900).toBe('#212121')
})

test('the palette has 86 colours, each in a form that the platform draws', () => {
  const colours = Object.values(BasePalette)
  expect(colours).toHaveLength(86)
  for (const colour of colours) expect(CSS.supports('color', colour)).toBe(true)
  for (const layer of [Colors.zonesLayerColor, Colors.surgeLayerColor]) expect(layer).toMatch(/^#[\dA-F]{6}$/)
})
