import { EnglishStrings } from './EnglishStrings'
import type { EditionStringSet, StringTable } from './StringTable'

/** A text that every edition has in every language, if only in English. */
export type StringKey = keyof typeof EnglishStrings

/** Texts that few editions have, or none. The code that reads one must have another text ready in its place. */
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
/** The tables loaded so far. The keys are the functions that loaded them. */
const fetched = new Map<EditionStringSet[string], StringTable>()

/**
 * The table of a language, or the English one if the edition lacks the language. `undefined` if it has not been loaded
 * yet.
 */
function tableOf(keyword: string): StringTable | undefined {
  const table = set[keyword] ?? set.en
  return typeof table === 'function' ? fetched.get(table) : table
}

const operations = {
  /** Sets the edition's tables. If they are the same as before, the current language stays. */
  setContent(content: EditionStringSet): void {
    if (content === set) return
    set = content
    texts = content.en
  },

  /** Loads the texts of a language. Rejects if they cannot be loaded. */
  async fetchLanguage(keyword: string): Promise<void> {
    const table = set[keyword]
    if (typeof table === 'function' && !fetched.has(table)) fetched.set(table, await table())
  },

  /** Changes to a language. Returns false if its texts have not been loaded yet; then English shows in the meantime. */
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

/** The application's texts in the driver's language. Read them while drawing, because the language may change. */
export const Strings = new Proxy(operations as typeof operations & Texts, {
  get: (target, name: string) => Reflect.get(target, name) ?? texts[name],
})
