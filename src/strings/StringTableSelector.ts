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

/**
 * The string tables of the running edition, in its own order and with its own words filled in. An edition without
 * tables has plain English.
 */
export const StringTableSelector: EditionStringSet = strings
  ? withWords(own, config.appDisplayName, words)
  : own
