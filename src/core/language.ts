import { declareLanguage, layOut } from '#/platform/application'
import { Strings } from '#/strings/Strings'
import { StringTableSelector } from '#/strings/StringTableSelector'
import { store } from './store/store'

const RightToLeftLanguages = ['ps', 'fa', 'ar', 'he', 'ku']

export const isRightToLeft = (keyword: string): boolean => RightToLeftLanguages.includes(keyword)

/** The keyword of the language that the driver has chosen. */
export const driversLanguage = (): string => store.getState().session.language?.keyword ?? 'en'

let spoken = 'en'

/** The keyword of the language in which all is drawn from now on. */
export const spokenLanguage = (): string => spoken

let isLayoutHeld = false

/** The layout stays as it is until the application starts anew. */
export function holdLayout(): void {
  isLayoutHeld = true
}

/**
 * Speaks the driver's language in its direction of writing, or English from left to right while the words are not on the
 * phone. Screens that are drawn already would mix the two, so this belongs before all are drawn anew.
 */
export function speak(): void {
  const keyword = driversLanguage()
  const isSpoken = Strings.setLanguage(keyword)
  spoken = isSpoken && keyword in StringTableSelector ? keyword : 'en'
  declareLanguage(spoken)
  if (!isLayoutHeld) layOut({ leftToRight: !isSpoken })
}
