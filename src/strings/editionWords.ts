import type { EditionStringSet, StringTable } from './StringTable'

/**
 * Names, addresses and numbers that differ between editions. In the tables, "{brand}" and the like stand in their
 * places. So editions can share a table, and none shows the name of another.
 */
type Words = {
  /**
   * If left out, the application's display name. The company and the other brands have the same name if left out, and
   * the coin is named after it.
   */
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
  /** The messenger by which drivers can write to the support. */
  messenger?: string
  bankName?: string
  bankAccount?: string
}

/**
 * The words by language. English has them all; another language only has those that it writes differently, such as the
 * brand in its own script.
 */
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

/** Fills the edition's words into each of its tables. A table that is loaded later is filled when it has come. */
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
