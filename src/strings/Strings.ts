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
let texts: StringTable = set.en
/** The tables that were fetched, by the function that fetches them. */
const fetched = new Map<EditionStringSet[string], StringTable>()

/** English stands in for a language that the edition lacks. */
function tableOf(keyword: string): StringTable | undefined {
  const table = set[keyword] ?? set.en
  return typeof table === 'function' ? fetched.get(table) : table
}

const operations = {
  /** Hands over the edition's tables. A set that is already there keeps its current language. */
  setContent(content: EditionStringSet): void {
    if (content === set) return
    set = content
    texts = content.en
  },

  /** Resolves once the words of a language are on the phone, and rejects where they cannot be had. */
  async fetchLanguage(keyword: string): Promise<void> {
    const table = set[keyword]
    if (typeof table === 'function' && !fetched.has(table)) fetched.set(table, await table())
  },

  /** Makes a language current. False where its words are not on the phone: then English stands in. */
  setLanguage(keyword: string): boolean {
    const own = tableOf(keyword)
    texts = { ...set.en, ...own }
    return !!own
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
