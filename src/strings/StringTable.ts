/** Texts by key. A text may hold the placeholders "{0}" to "{3}". */
export type StringTable = Readonly<Record<string, string>>

/** One edition's tables by language keyword, in the order in which the edition lists them. */
export interface EditionStringSet {
  readonly en: StringTable
  /** A function fetches its table when a driver chooses the language, so that the first page stays small. */
  readonly [keyword: string]: StringTable | (() => Promise<StringTable>)
}

/** A language as the server lists it and the session keeps it. The server writes ids as numbers or as texts. */
export interface LanguageRecord {
  readonly id: number | string
  readonly name: string
  readonly keyword: string
}
