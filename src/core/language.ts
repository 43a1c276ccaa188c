import { declareLanguage, layOut, notedLanguage } from '#/platform/application'
import { Strings } from '#/strings/Strings'
import type { ByLanguage } from '#/strings/StringTable'
import { StringTableSelector } from '#/strings/StringTableSelector'
import { store } from './store/store'

/** The languages with which the whole layout is mirrored. */
const RightToLeftLanguages: { readonly [keyword: string]: boolean | undefined } = {
  ps: true,
  fa: true,
  ar: true,
  he: true,
  ku: true,
  es: false,
  fr: false,
  pl: false,
  ru: false,
  lv: false,
  amh: false,
} satisfies ByLanguage<boolean>

export const isRightToLeft = (keyword: string): boolean => RightToLeftLanguages[keyword] === true

/** The keyword of the language that the driver has chosen. */
export const driversLanguage = (): string => store.getState().session.language?.keyword ?? 'en'

let spoken = 'en'

/** The keyword of the language that shows now. It is English if the driver's own has not been loaded. */
export const spokenLanguage = (): string => spoken

let isLayoutHeld = false

/** Keeps the direction of the layout until the application restarts. */
export function holdLayout(): void {
  isLayoutHeld = true
}

/**
 * Changes to the driver's language and its direction of writing, or to English if its texts have not been loaded. Call it
 * only just before all screens are drawn again, because those already drawn would show both languages.
 */
export function speak(): void {
  const keyword = driversLanguage()
  const isSpoken = Strings.setLanguage(keyword)
  spoken = isSpoken && keyword in StringTableSelector ? keyword : 'en'
  declareLanguage(spoken)
  if (!isLayoutHeld) layOut({ leftToRight: !isSpoken })
}

/** Speaks what the working page speaks. For a page that stands aside, and so has no data of the driver. */
export async function speakAsNoted(): Promise<void> {
  Strings.setContent(StringTableSelector)
  await Strings.fetchLanguage(notedLanguage())
  Strings.setLanguage(notedLanguage())
}
