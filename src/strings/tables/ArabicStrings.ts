/*
 * Lays the Arabic texts over the complete English table, so a key without Arabic shows in English.
 * The export own holds the Arabic alone.
 */
import { EnglishStrings } from '#/strings/EnglishStrings'
import type { Translation } from '#/strings/StringTable'
import { everyTable, firstAndSecond, firstAndThird } from './arabicWording'

/** Arabic for an edition that offers taxi rides. */
export const own = {
  ...everyTable,
  ...firstAndSecond,
  ...firstAndThird,
  Pending_Status: 'ربما فشل الدفع الإلكتروني، يرجى التواصل مع دعم {0}',
} satisfies Translation

export const ArabicStrings = { ...EnglishStrings, ...own }
