/*
 * Checks how Strings chooses between a language's own table and the edition's English, how it
 * loads tables late, and how it fills placeholders. Strings keeps its tables and language in
 * module variables, so state passes from one test to the next. The first test therefore has to run
 * before anything calls setContent or setLanguage.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { EnglishStrings } from './EnglishStrings'
import { Strings } from './Strings'

test('answers in English before any language is set', () => {
  expect(Strings.btnCANCEL).toBe('CANCEL')
})

describe('with the tables of an edition', () => {
  const spanish = { btnCANCEL: 'CANCELAR', bankTransfer: 'Transferencia' }
  const tables = { es: spanish, en: { ...EnglishStrings, yes: 'Yeah' } }

  // A fresh copy each time, because setContent ignores the object it already holds and would keep
  // the language of the test before.
  beforeEach(() => Strings.setContent({ ...tables }))

  test('answers in English until a language is set, also if another table comes first', () => {
    expect(Strings.btnCANCEL).toBe('CANCEL')
  })

  test('switches at once, takes a missing text from the English table, and gives nothing for an unknown key', () => {
    Strings.setLanguage('es')

    expect(Strings.btnCANCEL).toBe('CANCELAR')
    expect(Strings.bankTransfer).toBe('Transferencia')
    // "Yeah" stands only in the edition's English table, which shows that the fallback is that
    // table and not the built-in one.
    expect(Strings.yes).toBe('Yeah')
    expect(Strings.settingHelp).toBeUndefined()
    expect(Strings[`Error_${4004}`]).toBeUndefined()
    // @ts-expect-error: a misspelt key does not compile
    expect(Strings.btnCANCLE).toBeUndefined()
  })

  test('returns to English for a language that the edition lacks', () => {
    Strings.setLanguage('es')
    Strings.setLanguage('xx')

    expect(Strings.btnCANCEL).toBe('CANCEL')
    // Each change builds the texts anew from English, so nothing Spanish remains.
    expect(Strings.bankTransfer).toBeUndefined()
  })

  test('keeps the language when the same tables are handed over again', () => {
    // The setup handed over a copy, so this call does switch the tables. The second call passes
    // the same object and must change nothing.
    Strings.setContent(tables)
    Strings.setLanguage('es')
    Strings.setContent(tables)

    expect(Strings.btnCANCEL).toBe('CANCELAR')
  })
})

test('a language shows in English until its texts have been loaded', async () => {
  // The first call rejects and later ones succeed, as when the connection returns.
  const load = vi.fn(async () => ({ yes: 'Oui' })).mockRejectedValueOnce(new Error('offline'))
  Strings.setContent({ en: EnglishStrings, fr: load, es: { yes: 'Sí' } })
  Strings.setLanguage('es')

  await expect(Strings.fetchLanguage('fr')).rejects.toThrow('offline')
  expect(Strings.setLanguage('fr')).toBe(false)
  // English replaces the Spanish that was set before, although setLanguage returned false.
  expect(Strings.yes).toBe('Yes')

  await Strings.fetchLanguage('fr')
  // Fetching only stores the table; the texts change at the next setLanguage.
  expect(Strings.yes).toBe('Yes')
  expect(Strings.setLanguage('fr')).toBe(true)
  expect([Strings.yes, Strings.no]).toEqual(['Oui', 'No'])
  await Strings.fetchLanguage('fr')
  // One failed and one successful load. A failure is not remembered, so it can be tried again,
  // while the third fetch finds the stored table.
  expect(load).toHaveBeenCalledTimes(2)
})

// Zero and an empty text count as values. "$&" stays as written, and a "{1}" that comes in with a
// value is not filled again.
test.each<[string, (string | number)[], string]>([
  ['Exchange rate : {0} {1} = {2} {3}', ['$', '1.00', 'CDF', '2,800'], 'Exchange rate : $ 1.00 = CDF 2,800'],
  ['{1} before {0}', ['a', 'b'], 'b before a'],
  ['Remaining : {0}', [0], 'Remaining : 0'],
  ['Reminder. {0}', [''], 'Reminder. '],
  ["Cancel {0}'s trip?", ['$& $1'], "Cancel $& $1's trip?"],
  ['{0} and {1}', ['{1}', 'x'], '{1} and x'],
  ['No placeholder', ['x'], 'No placeholder'],
])('fills "%s" with %j', (text, values, filled) => {
  expect(Strings.formatString(text, ...values)).toBe(filled)
})
