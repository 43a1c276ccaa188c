import type { EditionStringSet, StringTable } from './StringTable'

/**
 * What only an edition can know of its texts. A table writes "{brand}" and so on where such a word belongs, so that
 * editions can share a table and none shows another's name.
 */
type Words = {
  /** The application's display name where it is left out. The other names follow it where they are left out. */
  brand?: string
  company?: string
  taxiBrand?: string
  parcelBrand?: string
  rentalBrand?: string
  streetPickupBrand?: string
  coin?: string
  supportEmail?: string
  supportPhone?: string
  secondSupportPhone?: string
  /** The name of the service by which the support takes messages. */
  messenger?: string
  bankName?: string
  bankAccount?: string
}

/** By language keyword: a language names what it writes otherwise than English, as the brand in its own script. */
export type EditionWords = { readonly [keyword: string]: Words | undefined }

const WORD = /\{([a-zA-Z]+)\}/g

function filled(table: StringTable, { brand, ...given }: Words & { brand: string }): StringTable {
  const words: Record<string, string | undefined> = {
    brand,
    brandInLowerCase: brand.toLowerCase(),
    company: brand,
    taxiBrand: brand,
    parcelBrand: brand,
    rentalBrand: brand,
    streetPickupBrand: brand,
    coin: `${brand} Coin`,
    ...given,
  }
  const fill = (text: string) => text.replace(WORD, (slot, name: string) => words[name] ?? slot)
  return Object.fromEntries(Object.entries(table).map(([key, text]) => [key, fill(text)]))
}

/** The set with the edition's words put into each of its tables. A table that is fetched stays so. */
export function withWords(
  set: EditionStringSet,
  displayName: string,
  words?: EditionWords,
): EditionStringSet {
  const tables = Object.entries(set).map(([keyword, table]) => {
    const own = { brand: displayName, ...words?.en, ...words?.[keyword] }
    return [
      keyword,
      typeof table === 'function' ? async () => filled(await table(), own) : filled(table, own),
    ]
  })
  return Object.fromEntries(tables)
}
