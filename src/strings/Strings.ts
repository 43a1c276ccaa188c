import { EnglishStrings } from './EnglishStrings'
import type { EditionStringSet, LanguageTable, StringTable } from './StringTable'

/** The texts that every table of every edition answers, its own or the English one. */
export type StringKey = keyof typeof EnglishStrings

/** Texts that only some editions have, or none yet: readers bring a fallback. */
type EditionOnlyKey =
  | 'settingHelp'
  | 'waitingTimerNotStoppedMsg'
  | 'waitingTimerNotStartedMsg'
  | 'walletWithdrawRequest'
  | 'bankTransfer'
  | 'SelectNetworkType'
  | 'ErrorSelectNetwork'
  | 'AddmoneyHeaderTitle'
  | 'CardNumber'
  | 'bankName'

type Texts = Readonly<Record<StringKey, string> & Partial<Record<EditionOnlyKey | `Error_${number}`, string>>>

let set: EditionStringSet = { en: EnglishStrings }
let chosen: LanguageTable = set.en
let texts: StringTable = set.en

const operations = {
  /** Hands over the edition's tables. English until a language is set. */
  setContent(content: EditionStringSet): void {
    if (content === set) return
    set = content
    chosen = texts = set.en
  },

  /**
   * Makes a language current: at once when its table is part of the page, else as soon as it is fetched.
   * English stands in for a language that the edition lacks or that cannot be fetched.
   */
  async setLanguage(keyword: string): Promise<void> {
    const table = set[keyword] ?? set.en
    chosen = table
    const own = typeof table === 'function' ? await table().catch(() => set.en) : table
    if (chosen === table) texts = { ...set.en, ...own }
  },

  /** Puts the values in place of "{0}", "{1}" and so on. */
  formatString(text: string, ...values: (string | number)[]): string {
    return text.replace(/\{(\d)\}/g, (placeholder, n) => String(values[Number(n)] ?? placeholder))
  },
}

/** The application's texts in the driver's language. Read them while drawing, so that they follow it. */
export const Strings = new Proxy(operations as typeof operations & Texts, {
  get: (target, name: string) => Reflect.get(target, name) ?? texts[name],
})
