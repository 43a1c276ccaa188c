/*
 * Loads the selector with a made-up edition and checks both the order of its languages and the
 * filling of "{brand}".
 */
import { expect, test, vi } from 'vitest'
import { StringTableSelector } from './StringTableSelector'

vi.mock('edition', () => ({
  default: {
    config: { appDisplayName: 'Lark' },
    strings: { lv: { yes: 'Jā' }, en: { yes: 'Yes', brand: '{brand}' } },
  },
}))

test('the languages of an edition keep their order', () => {
  // Compared as JSON text, because toEqual ignores the order of keys.
  expect(JSON.stringify(StringTableSelector)).toBe('{"lv":{"yes":"Jā"},"en":{"yes":"Yes","brand":"Lark"}}')
})
