import dayjs from 'dayjs'
import { useSyncExternalStore } from 'react'
import type { ByLanguage, LanguageRecord } from '#/strings/StringTable'

/**
 * Loads the names of days and months in other languages than English, which is built into the date library. If that has
 * none, dates stay in the language that they had before.
 */
const loaders: { readonly [keyword: string]: (() => Promise<unknown>) | undefined } = {
  es: () => import('dayjs/locale/es'),
  fr: () => import('dayjs/locale/fr'),
  pl: () => import('dayjs/locale/pl'),
  ru: () => import('dayjs/locale/ru'),
  ar: loadArabic,
  fa: () => import('dayjs/locale/fa'),
  ku: () => import('dayjs/locale/ku'),
  he: () => import('dayjs/locale/he'),
  lv: () => import('dayjs/locale/lv'),
  ps: undefined,
  amh: undefined,
} satisfies ByLanguage<(() => Promise<unknown>) | undefined>

/**
 * Corrects an error in the library's Arabic: there the afternoon begins only at one, so half past noon would look like
 * half past midnight.
 */
async function loadArabic(): Promise<void> {
  const { default: arabic } = await import('dayjs/locale/ar')
  Object.assign(arabic, { meridiem: (hour: number) => (hour < 12 ? 'ص' : 'م') })
}

let wanted = dayjs.locale()
const listeners = new Set<() => void>()

function subscribe(listener: () => void) {
  listeners.add(listener)
  return () => listeners.delete(listener)
}

async function load(keyword: string): Promise<void> {
  try {
    await loaders[keyword]?.()
  } catch {
    // There is probably no connection. Forget the wish, so that the next screen tries again.
    if (wanted === keyword) wanted = dayjs.locale()
    return
  }
  if (wanted !== keyword) return
  dayjs.locale(keyword)
  for (const listener of listeners) listener()
}

type Language = Pick<LanguageRecord, 'id' | 'keyword'>

/** Sets the language of all dates. It works at once, or when the names have been loaded. */
export async function writeDatesIn({ id, keyword }: Language): Promise<void> {
  if (!id || !(keyword in dayjs.Ls || loaders[keyword]) || wanted === keyword) return
  wanted = keyword
  if (keyword in dayjs.Ls) dayjs.locale(keyword)
  else await load(keyword)
}

/**
 * Sets the language of all dates to the driver's. It does so during rendering, so that the screen that is just being
 * rendered already has it. The screen is rendered again once the names have been loaded.
 */
export function useDateLocale(language: Language): void {
  writeDatesIn(language)
  useSyncExternalStore(subscribe, dayjs.locale)
}
