import edition from 'edition'
import { EnglishStrings } from './EnglishStrings'
import type { EditionStringSet } from './StringTable'

const { strings }: { config: unknown; strings?: EditionStringSet } = edition

/** The running edition's tables: its own languages and words, or plain English. */
export const StringTableSelector: EditionStringSet = strings ?? { en: EnglishStrings }
