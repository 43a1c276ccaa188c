/*
 * Checks the translation tables as data. Each module gives its `own` entries and the finished
 * table exported under the file's name; the own texts are compared with the English ones for
 * placeholders, signs and script, and must all reach the finished table. Tables with `Strings` in
 * their name must also be largely translated. The last two tests run `withWords`, which puts an
 * edition's brand and contacts into the named places of a text.
 */
import { expect, test } from 'vitest'
import { EnglishStrings } from '#/strings/EnglishStrings'
import { withWords } from '#/strings/editionWords'
import type { StringTable } from '#/strings/StringTable'

/**
 * Vite resolves the patterns when it transforms this module, so a new table with a fitting file
 * name is tested without being registered. `eager` gives the loaded modules instead of functions
 * that import them.
 */
const modules = import.meta.glob<Record<string, StringTable>>(
  ['./*Strings*.ts', './*English.ts', './*Overrides.ts'],
  { eager: true },
)

const tables = Object.entries(modules).map(([path, module]) => {
  // `./SpanishStrings4.ts` becomes `SpanishStrings4`, which must also be the name of the module's
  // export: otherwise `table` is empty and the comparison with `own` fails.
  const name = path.slice(2, -3)
  return { name, own: Object.entries(module.own ?? {}), table: module[name] ?? {} }
})

const english: StringTable = EnglishStrings

/** Texts that name the edition themselves, where the English one leaves a place for its name. */
const withoutPlaceholder: Record<string, string[] | undefined> = {
  SignedUpNoticeEnglish: ['register', 'register_msg'],
  SupportNumbersNoticeEnglish: ['register_msg'],
  DepositWalletOverrides: ['register', 'register_msg'],
  TipsBankTransferOverrides: ['register_msg'],
  SpanishStrings4: ['register_msg'],
  ArabicStrings3: [
    'register',
    'register_msg',
    'WelcomeDriverApp',
    'reward_share_message',
    'refer_share_message',
  ],
}

/** Screens join these to a name, an amount or another text, with nothing between. */
const joinedEnds: Record<string, RegExp | undefined> = {
  WelcomeDriver: / $/,
  ResendCodein: / $/,
  after_ride: / $/,
  You_Will_Be_Chnaged: / $/,
  CargoTripDescription: / $/,
  Per_Ride_From_Your_Wallet_For_Every_Ride: /^ [^%]+$/,
  reward_share_message: /\n\n$/,
}

/**
 * These patterns have no `g` flag, so repeated `test` calls on the shared objects keep no position
 * between texts.
 */
const scripts: Record<string, RegExp | undefined> = {
  Russian: /\p{sc=Cyrillic}/u,
  Amharic: /\p{sc=Ethiopic}/u,
  Hebrew: /\p{sc=Hebrew}/u,
  ...Object.fromEntries(['Arabic', 'Persian', 'Pashto', 'Kurdish'].map(name => [name, /\p{sc=Arabic}/u])),
}

/**
 * Sorting lets a translation change the order: "{1} de {0}" and "{0} of {1}" both give "{0}{1}".
 * Repeats count, so using {0} twice differs from using it once.
 */
const placeholdersOf = (text = '') => (text.match(/\{\d\}/g) ?? []).sort().join('')

/** Markup, a character reference, a written-out line break, a direction mark or another invisible sign. */
const FOREIGN = /<\/?[a-z]|&#?\w+;|\\|\p{Cf}|(?!\n)\p{Cc}/u

function faultsOf(name: string, key: string, text: string): string[] {
  // Turns `ArabicStrings3` into `Arabic`. A language without an entry in `scripts` gets undefined,
  // and then any letter outside the Latin script is a fault.
  const script = scripts[name.replace(/Strings\d?$/, '')]
  const otherLetters = text.match(/(?![\p{sc=Latin}\p{sc=Common}])\p{L}/gu) ?? []
  const expected = placeholdersOf(english[key])
  const isNamed = withoutPlaceholder[name]?.includes(key)
  // For an ordinary key the placeholder fault is a difference from English. For a key in
  // `withoutPlaceholder` it is the reverse, so an exception that is no longer needed is reported.
  // Keys that English lacks skip this check. The joined end is compared with `false` because a key
  // without a rule yields undefined.
  const faults = {
    placeholders: key in english && (placeholdersOf(text) === expected) === !!isNamed,
    'joined end': joinedEnds[key]?.test(text) === false,
    'foreign sign': FOREIGN.test(text),
    'letter of another script': otherLetters.some(letter => !script?.test(letter)),
  }
  return Object.entries(faults).flatMap(([fault, isThere]) => (isThere ? `${key}: ${fault}` : []))
}

test.each(tables)('$name keeps what the screens count on', ({ name, own, table }) => {
  // Comparing the collected faults with an empty list shows every fault of a table in one failure.
  expect(own.flatMap(([key, text]) => faultsOf(name, key, text))).toEqual([])
  expect(table).toMatchObject(Object.fromEntries(own))
})

test.each(tables.filter(({ name }) => name.includes('Strings')))(
  '$name is mostly in its own language',
  ({ name, own }) => {
    const script = scripts[name.replace(/Strings\d?$/, '')]
    // With a known script, one letter of it is enough for a text to count; otherwise the text must
    // differ from English, so entries copied by `inEnglish` count against the table. A table
    // without own entries gives 0 / 0, which is NaN, and fails below.
    const translated = own.filter(([key, text]) => script?.test(text) ?? text !== english[key])
    expect(translated.length / own.length).toBeGreaterThan(0.6)
  },
)

test('every place that a table leaves is filled by the words of an edition', () => {
  const contacts = [
    'supportEmail',
    'supportPhone',
    'secondSupportPhone',
    'messenger',
    'bankName',
    'bankAccount',
  ]
  const words = { en: Object.fromEntries(contacts.map(word => [word, 'given'])) }
  const texts = tables.flatMap(({ table }) => Object.values(withWords({ en: table }, 'Wren', words).en))
  // Numbered places such as {0} are left for the screens and pass; a brace before anything else,
  // as in {supportPhone}, is a place that no word filled.
  expect(texts.filter(text => /\{(?!\d\})/.test(text))).toEqual([])
})

test("a language takes the brand in its own script, and the other words from the edition's English", async () => {
  const table = { text: '{taxiBrand}, {supportPhone}, {0}' }
  // `$&` would insert the matched text if it were handed to `replace` as a replacement string, so
  // this value shows that words go in literally. Arabic has only a brand here and must take the
  // phone number from `en`.
  const words = { en: { supportPhone: '$& 1' }, ar: { brand: 'رن' } }
  const { en, ar } = withWords({ en: table, ar: async () => table }, 'Wren', words)
  expect(en.text).toBe('Wren, $& 1, {0}')
  expect(typeof ar === 'function' && (await ar()).text).toBe('رن, $& 1, {0}')
})
