import type { ImageURISource } from 'react-native'
import { CountryFlags } from './CountryFlags'
import { countryRows } from './countryRows'

export type CountryRecord = {
  /** Two capital letters. */
  shortName: string
  fullName: string
  /** The dialling prefix with its "+". Several countries may share one. */
  code: string
  flag: ImageURISource | undefined
  currency: string
}

/** Of countries that share a dial code, those with nearly all of its numbers, unless they are the first by name. */
const LARGEST = ['US', 'RU', 'GB', 'NO', 'FI', 'RE']

/** All countries and territories, sorted by name. Each call returns new records, which the caller may change. */
export function getCountryList(): CountryRecord[] {
  return countryRows
    .map(([shortName, fullName, code, currency]) => ({
      shortName,
      fullName,
      code,
      flag: CountryFlags[`ic_flag_${shortName.toLowerCase()}`],
      currency,
    }))
    .sort((one, other) => (one.fullName < other.fullName ? -1 : 1))
}

/**
 * The country of a number that begins with "+" and its dial code. Several countries may share that: then the driver's
 * own is the likeliest.
 */
export function countryOfNumber(number: string, own?: CountryRecord): CountryRecord | undefined {
  const all = getCountryList()
  const largest = all.filter(({ shortName }) => LARGEST.includes(shortName))
  return [own, ...largest, ...all]
    .filter(country => country !== undefined)
    .filter(({ code }) => number.startsWith(code))
    .sort((one, other) => other.code.length - one.code.length)[0]
}
