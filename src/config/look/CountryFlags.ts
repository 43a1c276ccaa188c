import type { ImageURISource } from 'react-native'
import { countryRows } from './countryRows'

const folder = `${import.meta.env.BASE_URL}CountryFlags/`

/** The flags of all countries and territories. The key is "ic_flag_" and the country's code in lower case. */
export const CountryFlags: Readonly<Record<string, ImageURISource>> = Object.fromEntries(
  countryRows.map(([shortName]) => {
    const code = shortName.toLowerCase()
    return [`ic_flag_${code}`, { uri: `${folder}flag_${code}.png`, width: 32, height: 24 }]
  }),
)
