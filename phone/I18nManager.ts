import './siteData'

import { useSyncExternalStore } from 'react'
import type { I18nManagerStatic } from 'react-native'

const FORCE = 'layout-force-rtl'
const ALLOW = 'layout-allow-rtl'

const isOn = (setting: string) => localStorage.getItem(setting) === 'on'

const set = (setting: string) => (on: boolean) => {
  localStorage.removeItem(setting)
  try {
    if (on) localStorage.setItem(setting, 'on')
  } catch (error) {
    // On a phone without room he reads his language from left to right, but he goes on.
    console.warn('The layout cannot be turned', error)
  }
}

function isPhoneRTL(): boolean {
  const locale = new Intl.Locale(navigator.language) as Intl.Locale & {
    getTextInfo?(): { direction: 'ltr' | 'rtl' }
  }
  return locale.getTextInfo?.().direction === 'rtl'
}

const isChosen = () => isOn(FORCE) || (isOn(ALLOW) && isPhoneRTL())

/** The running direction: the settings hold from the next start on, or from the next `layOut`. */
let isRTL = isChosen()
const listeners = new Set<() => void>()

/**
 * Lays the running application out as the settings say, or from left to right where the words are of such a language.
 * What is already drawn may read the direction only when it draws again, so this belongs before all is drawn anew.
 */
export function layOut({ leftToRight }: { leftToRight: boolean }): void {
  const next = !leftToRight && isChosen()
  if (next === isRTL) return
  isRTL = next
  for (const listener of [...listeners]) listener()
}

function subscribe(listener: () => void) {
  listeners.add(listener)
  return () => listeners.delete(listener)
}

/** The running direction, for what must turn with it. */
export const useDirection = (): 'ltr' | 'rtl' =>
  useSyncExternalStore(subscribe, () => (isRTL ? 'rtl' : 'ltr'))

export const I18nManager: I18nManagerStatic = {
  get isRTL() {
    return isRTL
  },
  doLeftAndRightSwapInRTL: false,
  getConstants: () => ({ isRTL, doLeftAndRightSwapInRTL: false, localeIdentifier: navigator.language }),
  forceRTL: set(FORCE),
  allowRTL: set(ALLOW),
  /** Left stays left on a page: views are laid out by start and end. */
  swapLeftAndRightInRTL() {},
}
