import { EnglishStrings } from '#/strings/EnglishStrings'

/** For an edition that keeps a table of its own and words nothing differently. */
export const own = {}

export const UnchangedCopyEnglish = { ...EnglishStrings, ...own }
