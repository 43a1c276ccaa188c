import type { BasePalette } from '#/config/look/BasePalette'
import type { EditionWords } from '#/strings/editionWords'
import type { EditionStringSet } from '#/strings/StringTable'
import type { EditionRow } from './EditionRecord'

/** What `editions/KEY/edition.ts` exports. */
export type Edition = {
  readonly config: EditionRow
  /** Only what differs from the base palette. */
  readonly colours: Readonly<
    Partial<Record<keyof typeof BasePalette | 'splashBg' | 'splashIndicator', string>>
  >
  /** The edition's own languages, by keyword: tables of `strings/tables/`. Plain English is there without being named. */
  readonly strings?: Partial<EditionStringSet>
  /** The names, addresses and numbers for which those tables leave a place. */
  readonly words?: EditionWords
}
