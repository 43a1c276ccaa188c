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

const own = (strings?.en ? strings : { en: EnglishStrings, ...strings }) as EditionStringSet

/** The running edition's tables in its own order, with its words: plain English where it names none. */
export const StringTableSelector: EditionStringSet = strings
  ? withWords(own, config.appDisplayName, words)
  : own
