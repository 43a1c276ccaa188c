import type { BasePalette } from '#/config/look/BasePalette'
import type { EditionWords } from '#/strings/editionWords'
import type { EditionStringSet, LanguageKeyword } from '#/strings/StringTable'
import type { EditionRow } from './EditionRecord'

/** The default export of `editions/KEY/edition.ts`. */
export type Edition = {
  readonly config: EditionRow
  /** Only the colours that differ from the base palette. */
  readonly colours: Readonly<
    Partial<Record<keyof typeof BasePalette | 'splashBg' | 'splashIndicator', string>>
  >
  /** The edition's languages by keyword, with tables from `strings/tables/`. Plain English need not be listed. */
  readonly strings?: { readonly [Each in 'en' | LanguageKeyword]?: EditionStringSet[Each] }
  /** The names, addresses and numbers to fill into the placeholders of those tables. */
  readonly words?: EditionWords
}
