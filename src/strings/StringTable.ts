/** Texts by key. A text may hold the placeholders "{0}" to "{3}". */
export type StringTable = Readonly<Record<string, string>>

/** A translation that is part of the page, or one that is fetched when a driver chooses its language. */
export type LanguageTable = StringTable | (() => Promise<StringTable>)

/** The tables of one edition by language keyword, in the edition's own order. */
export interface EditionStringSet {
  readonly en: StringTable
  readonly [keyword: string]: LanguageTable
}

/** The sets by edition key. */
export type EditionStringMap = Readonly<Record<string, EditionStringSet>>

/** The driver's language as the session keeps it. */
export interface LanguageRecord {
  id: number
  name: string
  keyword: string
}
