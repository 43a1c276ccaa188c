import edition from 'edition'
import { EnglishStrings } from './EnglishStrings'
import { type EditionWords, withWords } from './editionWords'
import type { EditionStringSet } from './StringTable'

type Wording = {
  config: { appDisplayName: string }
  strings?: Partial<EditionStringSet>
  words?: EditionWords
}

const { config, strings, words }: Wording = edition

/** The running edition's tables: its own languages and words, or plain English. */
export const StringTableSelector: EditionStringSet = strings
  ? withWords({ en: EnglishStrings, ...strings } as EditionStringSet, config.appDisplayName, words)
  : { en: EnglishStrings }
