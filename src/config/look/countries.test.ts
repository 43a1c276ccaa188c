/*
 * Checks the list of countries and the search for the country that a phone number belongs to. One
 * list is loaded for all tests, and the two helpers look up countries in it by their code or by
 * their exact prefix.
 */
import { expect, test } from 'vitest'
import { CountryFlags } from './CountryFlags'
import { countryOfNumber, getCountryList } from './countries'

const countries = getCountryList()
const named = (shortName: string) => countries.find(country => country.shortName === shortName)
const prefixed = (code: string) =>
  countries.filter(country => country.code === code).map(({ shortName }) => shortName)

test('lists each country once, sorted by name', () => {
  const names = countries.map(({ fullName }) => fullName)
  const codes = countries.map(({ shortName }) => shortName)
  // Comparing with a sorted copy without duplicates checks both rules at once.
  expect(names).toEqual([...new Set(names)].sort())
  expect(codes).toEqual([...new Set(codes)])
  expect(names.slice(0, 3)).toEqual(['Afghanistan', 'Aland Islands', 'Albania'])
  expect(names.slice(-2)).toEqual(['Zambia', 'Zimbabwe'])
})

test('each country has a plain name, a prefix that can be dialled, a currency and its own flag', () => {
  for (const { shortName, fullName, code, currency, flag } of countries) {
    // Only printable ASCII characters are allowed, hence "Aland" without its ring.
    expect(fullName).toMatch(/^[ -~]+$/)
    expect(code).toMatch(/^\+\d{1,4}$/)
    expect(currency).toMatch(/^[A-Z]{3}$/)
    expect(flag?.uri).toBe(`/CountryFlags/flag_${shortName.toLowerCase()}.png`)
  }
})

test('the code of a country is in capitals', () => {
  expect(named('IN')).toEqual({
    shortName: 'IN',
    fullName: 'India',
    code: '+91',
    flag: CountryFlags.ic_flag_in,
    currency: 'INR',
  })
  expect(named('XK')).toMatchObject({ fullName: 'Kosovo', code: '+383', currency: 'EUR' })
  expect(named('BO')?.fullName).toBe('Bolivia,  Plurinational State of')
  expect(named('in')).toBeUndefined()
})

// Owners stand in the order of their full names and not of their codes, so GB, the United Kingdom,
// comes after JE. Prefixes are compared whole: Bermuda has +1441 and is not among the owners of
// +1.
test.each([
  ['+1', 'AS AI AG BS BB CA KY DM DO GD GU JM MS MP PR KN VC SX TC UM US VG VI'],
  ['+7', 'KZ RU'],
  ['+44', 'GG IM JE GB'],
  ['+47', 'BV NO SJ'],
  ['+61', 'AU CX CC'],
  ['+212', 'MA EH'],
  ['+262', 'TF YT RE'],
  ['+358', 'AX FI'],
  ['+500', 'FK GS'],
  ['+590', 'GP BL MF'],
  ['+599', 'BQ CW'],
  ['+672', 'AQ NF'],
  ['+91', 'IN'],
  ['+1441', 'BM'],
  ['+000', 'HM'],
])('the prefix %s belongs to %s, in this order', (code, owners) => {
  expect(prefixed(code).join(' ')).toBe(owners)
})

// Each row has a number, the country it was entered in, and the expected owner. The country of
// entry decides only between owners of the same prefix, so Canada keeps a +1 number. The longer
// +1441 wins over +1, even when entered in the US. If the country of entry does not fit, +7 goes
// to Russia, although Kazakhstan is listed first.
test.each([
  ['+12025550188', undefined, 'US'],
  ['+12025550188', 'CA', 'CA'],
  ['+14415550188', 'US', 'BM'],
  ['+77011234567', 'IN', 'RU'],
  ['+9991234567', 'IN', undefined],
])('%s, entered in %s, is a number of %s', (number, own, owner) => {
  expect(countryOfNumber(number, named(own ?? ''))?.shortName).toBe(owner)
})

test('a caller may change its list without changing that of the next caller', () => {
  const mine = getCountryList()
  mine.length = 1
  for (const country of mine) country.fullName = 'Elsewhere'
  expect(getCountryList()).toEqual(countries)
})
