/*
 * Gives the edition its string tables and its brand words, which edition.ts spreads into the
 * whole. English is imported statically and so is there from the start, while the other languages
 * are functions that import their table when called. Only some languages have words of their own
 * here. The check is against a partial edition because config and colours come from edition.ts.
 */
import type { Edition } from '#/config/edition/Edition'
import { NetworkPickerOverrides } from '#/strings/tables/NetworkPickerOverrides'

/** All twelve languages. The table of a language is loaded when a driver chooses it. */
export const languages = {
  strings: {
    en: NetworkPickerOverrides,
    // Each loader takes the named export out of its module, so its promise gives the table itself.
    es: async () => (await import('#/strings/tables/SpanishStrings')).SpanishStrings,
    fr: async () => (await import('#/strings/tables/FrenchStrings')).FrenchStrings,
    pl: async () => (await import('#/strings/tables/PolishStrings')).PolishStrings,
    ru: async () => (await import('#/strings/tables/RussianStrings')).RussianStrings,
    lv: async () => (await import('#/strings/tables/LatvianStrings')).LatvianStrings,
    amh: async () => (await import('#/strings/tables/AmharicStrings')).AmharicStrings,
    ar: async () => (await import('#/strings/tables/ArabicStrings3')).ArabicStrings3,
    ps: async () => (await import('#/strings/tables/PashtoStrings')).PashtoStrings,
    fa: async () => (await import('#/strings/tables/PersianStrings')).PersianStrings,
    ku: async () => (await import('#/strings/tables/KurdishStrings')).KurdishStrings,
    he: async () => (await import('#/strings/tables/HebrewStrings')).HebrewStrings,
  },
  words: {
    en: { brand: 'Lark', taxiBrand: 'Lark Taxi', supportEmail: 'help@lark.example' },
    amh: { brand: 'ላርክ', coin: 'ላርክ ኮይን' },
    ar: { brand: 'لارك' },
    ps: { brand: 'لارک' },
    fa: { brand: 'لارک' },
  },
} satisfies Partial<Edition>
