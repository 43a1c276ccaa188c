/*
 * Checks in tables how typed text is accepted, refused, cut or read as an amount. `filterInput`
 * decides what stays in a field, `readFigure` turns an accepted amount into a plain number, and
 * `cutNumber` shortens a text instead of refusing it.
 */
import { expect, test, vi } from 'vitest'
import { cutNumber, filterInput, readFigure } from './inputFilters'

/**
 * Differs from an empty text, which is accepted and clears the field.
 */
const refused = undefined

// Punctuation is removed after the keyboard's own check. So "1.5" first passes as a number and
// then becomes "15", while "x" has already been refused.
test.for([
  [{ inputType: 'email-address' }, 'ada@home.org', 'ada@home.org'],
  [{ inputType: 'email-address' }, 'ada @home.org', refused],
  [{ inputType: 'email-address' }, 'ada@home.org\t', refused],
  [{ inputType: 'default' }, 'a@da@', 'ada'],
  [{ inputType: 'default', password: true }, 'p@ss', 'p@ss'],
  [{}, 'a@b c', 'a@b c'],
  [{ inputType: 'phone-pad' }, '+44 (20) 79-46.0', '44207946.0'],
  [{ inputType: 'phone-pad', hasCountry: true }, '\u202a+91 98765.43210\u202c', '+919876543210'],
  [{ inputType: 'phone-pad', hasCountry: true }, '+44 (0)20 7946 0018', '+442079460018'],
  [{ inputType: 'phone-pad', hasCountry: true }, '٠٠91 98765 43210', '+919876543210'],
  [{ inputType: 'phone-pad', hasCountry: true }, '098765-43210', '09876543210'],
  [{ inputType: 'numeric' }, '12.50', '12.50'],
  [{ inputType: 'phone-pad' }, '۰۷۹ ٤٦', '07946'],
  [{ inputType: 'numeric' }, '١٢٫٥', '12.5'],
  [{ autoCapitalize: 'characters' }, 'SA٤٤ ۱۲', 'SA44 12'],
  [{}, 'Street ٤', 'Street ٤'],
  [{ inputType: 'numeric' }, '', ''],
  [{ inputType: 'numeric' }, '.', '.'],
  [{ inputType: 'numeric' }, '5.', '5.'],
  [{ inputType: 'numeric' }, '1.2.3', refused],
  [{ inputType: 'numeric', password: true }, '12a', refused],
  [{ blockSpecialChars: true }, 'KA-01 é `~', 'KA01 é `~'],
  [{ blockSpecialChars: true }, '!"#$%&\'()*+,-./:;<=>?@[\\]^_{|}', ''],
  [{ blockSpecialChars: true, inputType: 'numeric' }, '1.5', '15'],
  [{ blockSpecialChars: true, inputType: 'numeric' }, 'x', refused],
] as const)('a field with %j accepts "%s" as "%s"', ([field, typed, taken]) => {
  expect(filterInput(typed, field)).toBe(taken)
})

// With a decimal comma, "2.5," turns into "2.5." and is refused for its two points. Elsewhere the
// comma stays, but it may not follow a point.
test.for([
  ['fr-FR', '2,50', '2.50'],
  ['fr-FR', '2.50', '2.50'],
  ['pl-PL', '2.5,', refused],
  ['en-GB', '3,55', '3,55'],
  ['en-GB', '1.5,', refused],
  ['ar', '٣،٥٥', '3,55'],
] as const)('on a phone set to %s, the amount "%s" is accepted as "%s"', ([language, typed, taken]) => {
  // Must come before the call, because the filter looks up the language each time it runs.
  const phone = vi.spyOn(navigator, 'language', 'get').mockReturnValue(language)
  expect(filterInput(typed, { inputType: 'numeric' })).toBe(taken)
  phone.mockRestore()
})

// In "1,234,56" two digits follow the last comma, so they are decimals. In "1,00,000" three follow
// and the part before is not zero, so all commas go.
test.for([
  ['3,5', '3.5'],
  ['3,55', '3.55'],
  ['3,55.', '3.55'],
  ['3,', '3'],
  ['3,555', '3555'],
  ['1,234.50', '1234.50'],
  ['1,234,56', '1234.56'],
  ['1,00,000', '100000'],
  ['0,500', '0.500'],
  [',5', '.5'],
  ['12.', '12.'],
] as const)('the amount "%s" is read as %s', ([typed, meant]) => {
  expect(readFigure(typed)).toBe(meant)
})

// Both texts are longer than four characters, but only digits and the point count: four in the
// first, five in the second.
test.for([
  ['1,234', '1,234'],
  ['12,345', refused],
] as const)('in a field for at most four digits, "%s" is accepted as "%s"', ([typed, taken]) => {
  expect(filterInput(typed, { inputType: 'numeric', maxLength: 4 })).toBe(taken)
})

// Everything after the first wrong character is lost, so "98.7x6" gives "98.7" and not "98.76".
test.for([
  ['phone-pad', true, '98.7', '98'],
  ['phone-pad', false, '98.7x6', '98.7'],
  ['numeric', true, '12a3', '12'],
  ['phone-pad', true, '٩٨٧', '987'],
  ['default', true, 'a1.', 'a1.'],
] as const)('%s, beside a dial code %s: "%s" is cut to "%s"', ([inputType, hasCountry, typed, taken]) => {
  expect(cutNumber(typed, inputType, hasCountry)).toBe(taken)
})
