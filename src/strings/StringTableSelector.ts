import edition from 'edition'
import type { Edition } from '#/config/Edition'
import { EnglishStrings } from './EnglishStrings'
import type { EditionStringSet } from './StringTable'

const { strings }: Edition = edition

/** The running edition's tables: its own languages and words, or plain English. */
export const StringTableSelector: EditionStringSet = strings ?? { en: EnglishStrings }
