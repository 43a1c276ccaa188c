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
    // The phone has no storage left. The driver can go on, but an Arabic or Hebrew layout runs from left to right.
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

/** The present direction. Changed settings count from the next start on, or from the next call of `layOut`. */
let isRTL = isChosen()
const listeners = new Set<() => void>()

/**
 * Applies the settings to the running application. With `leftToRight` the layout runs from left to right in any case, for
 * texts in such a language. Call it only just before all screens are rendered again, because views that are already drawn
 * do not change by themselves.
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

/** The present direction. The component is rendered again when it changes. */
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
  /** Does nothing: left always stays left, and views use start and end. */
  swapLeftAndRightInRTL() {},
}
