import { EnglishStrings } from './EnglishStrings'
import type { EditionStringSet, StringTable } from './StringTable'

/** A text that every edition has in every language, if only in English. */
export type StringKey = keyof typeof EnglishStrings

/** Texts that few editions have, or none: whoever reads one brings another text in its place. */
type RareKey =
  | 'AddmoneyHeaderTitle'
  | 'bankName'
  | 'bankTransfer'
  | 'CardNumber'
  | 'ErrorSelectNetwork'
  | 'SelectNetworkType'
  | 'settingHelp'
  | 'waitingTimerNotStartedMsg'
  | 'waitingTimerNotStoppedMsg'
  | 'walletWithdrawRequest'
  | `Error_${number}`

type Texts = Readonly<Record<StringKey, string> & Partial<Record<RareKey, string>>>

let set: EditionStringSet = { en: EnglishStrings }
let chosen: EditionStringSet[string] = set.en
let texts: StringTable = set.en

const operations = {
  /** Hands over the edition's tables. A set that is already there keeps its current language. */
  setContent(content: EditionStringSet): void {
    if (content === set) return
    set = content
    chosen = texts = content.en
  },

  /**
   * Makes a language current: at once, or when its table is fetched.
   * English stands in for a language that the edition lacks or that cannot be fetched.
   */
  async setLanguage(keyword: string): Promise<void> {
    const table = set[keyword] ?? set.en
    chosen = table
    const own = typeof table === 'function' ? await table().catch(() => set.en) : table
    if (chosen === table) texts = { ...set.en, ...own }
  },

  /** Puts the values in place of "{0}" to "{3}". */
  formatString(text: string, ...values: (string | number)[]): string {
    return text.replace(/\{([0-3])\}/g, (placeholder, n) => String(values[n] ?? placeholder))
  },
}

/** The application's texts in the driver's language. Read them while drawing: they change with it. */
export const Strings = new Proxy(operations as typeof operations & Texts, {
  get: (target, name: string) => Reflect.get(target, name) ?? texts[name],
})
