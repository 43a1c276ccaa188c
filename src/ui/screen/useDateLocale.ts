import dayjs from 'dayjs'
import { useSyncExternalStore } from 'react'
import type { LanguageRecord } from '#/strings/StringTable'

/** English is built in; the others load when a driver's language needs them. */
const loaders: Readonly<Record<string, () => Promise<unknown>>> = {
  es: () => import('dayjs/locale/es'),
  fr: () => import('dayjs/locale/fr'),
  pl: () => import('dayjs/locale/pl'),
  ru: () => import('dayjs/locale/ru'),
  ar: loadArabic,
  fa: () => import('dayjs/locale/fa'),
  ku: () => import('dayjs/locale/ku'),
  he: () => import('dayjs/locale/he'),
  lv: () => import('dayjs/locale/lv'),
}

/** The library's own Arabic afternoon begins at one, and half past noon would read as half past midnight. */
async function loadArabic(): Promise<void> {
  const { default: arabic } = await import('dayjs/locale/ar')
  Object.assign(arabic, { meridiem: (hour: number) => (hour < 12 ? 'ص' : 'م') })
}

/** Languages for which the date library has no names. */
const WITHOUT_LOCALE = new Set(['ps', 'amh'])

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
    // Without a connection: the next screen that draws asks again.
    if (wanted === keyword) wanted = dayjs.locale()
    return
  }
  if (wanted !== keyword) return
  dayjs.locale(keyword)
  for (const listener of listeners) listener()
}

type Language = Pick<LanguageRecord, 'id' | 'keyword'>

/** Has all dates written in a language: at once, or when its names have loaded. */
export async function writeDatesIn({ id, keyword }: Language): Promise<void> {
  if (!id || WITHOUT_LOCALE.has(keyword) || wanted === keyword) return
  wanted = keyword
  if (keyword in dayjs.Ls) dayjs.locale(keyword)
  else await load(keyword)
}

/**
 * Writes all dates in the driver's language. It acts while drawing, so that the screen which draws next already has
 * it, and draws again once a locale has loaded.
 */
export function useDateLocale(language: Language): void {
  writeDatesIn(language)
  useSyncExternalStore(subscribe, dayjs.locale)
}
