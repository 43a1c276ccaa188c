import { EditionKey } from '#/config/BuildSettings'
import { EnglishStrings } from './EnglishStrings'
import type { EditionStringMap, EditionStringSet } from './StringTable'

/** Editions with words or languages of their own. */
const editions: EditionStringMap = {}

/** The running edition's tables. */
export const StringTableSelector: EditionStringSet = editions[EditionKey] ?? { en: EnglishStrings }
