import type { I18nManagerStatic } from 'react-native'

const FORCE = 'layout-force-rtl'
const ALLOW = 'layout-allow-rtl'

const isOn = (setting: string) => localStorage.getItem(setting) === 'on'
const set = (setting: string) => (on: boolean) => localStorage.setItem(setting, on ? 'on' : 'off')

function isPhoneRTL(): boolean {
  const locale = new Intl.Locale(navigator.language) as Intl.Locale & {
    getTextInfo?(): { direction: 'ltr' | 'rtl' }
  }
  return locale.getTextInfo?.().direction === 'rtl'
}

/** The running direction: the settings hold from the next start on. */
const isRTL = isOn(FORCE) || (isOn(ALLOW) && isPhoneRTL())

export const I18nManager: I18nManagerStatic = {
  isRTL,
  doLeftAndRightSwapInRTL: false,
  getConstants: () => ({ isRTL, doLeftAndRightSwapInRTL: false, localeIdentifier: navigator.language }),
  forceRTL: set(FORCE),
  allowRTL: set(ALLOW),
  /** Left stays left on a page: views are laid out by start and end. */
  swapLeftAndRightInRTL() {},
}
