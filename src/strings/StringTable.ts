import type { browser, EnglishStrings } from './EnglishStrings'

/** Texts by key. A text may hold the placeholders "{0}" to "{3}". */
export type StringTable = Readonly<Record<string, string>>

/** Keys that several translations have, but that no screen reads. */
type UnreadKey =
  | 'as_meter_fare'
  | 'as_tolls_fare'
  | 'award_not_available_msg'
  | 'award_share_message'
  | 'award_subject'
  | 'ContactUS'
  | 'Executive'
  | 'vehicle_not_assigned'

/** The texts that a language has of its own. All other texts show in English. */
export type Translation = Partial<typeof EnglishStrings & Record<UnreadKey, string>>

/** What every language says itself, because it is about the driver's money, his job or his phone. */
export type BrowserTexts = Readonly<Record<keyof typeof browser, string>>

/** The languages that an edition can have beside English, under the keywords by which the platform lists them. */
export type LanguageKeyword = 'es' | 'fr' | 'pl' | 'ru' | 'lv' | 'amh' | 'ps' | 'fa' | 'ar' | 'he' | 'ku'

/** A table with a row for each language. If one is added, the compiler reports each table that lacks its row. */
export type ByLanguage<Row> = { readonly [Each in LanguageKeyword]: Row }

/** One edition's tables by language keyword, in the order in which the edition lists them. */
export interface EditionStringSet {
  readonly en: StringTable
  /** A table, or a function that loads it when the driver chooses the language. That keeps the first page small. */
  readonly [keyword: string]: StringTable | (() => Promise<StringTable>)
}

/** A language as the server lists it and the session keeps it. The server writes ids as numbers or as texts. */
export interface LanguageRecord {
  readonly id: number | string
  readonly name: string
  readonly keyword: string
}
