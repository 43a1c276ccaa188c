import type { EnglishStrings } from './EnglishStrings'

/** Texts by key. A text may hold the placeholders "{0}" to "{3}". */
export type StringTable = Readonly<Record<string, string>>

/** Keys that translations share, and no screen reads. */
type UnreadKey =
  | 'as_meter_fare'
  | 'as_tolls_fare'
  | 'award_not_available_msg'
  | 'award_share_message'
  | 'award_subject'
  | 'ContactUS'
  | 'Executive'
  | 'vehicle_not_assigned'

/** What a language words itself: any part of the English texts. */
export type Translation = Partial<typeof EnglishStrings & Record<UnreadKey, string>>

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
