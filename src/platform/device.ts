import { phoneSwitches } from './phoneSwitches'
import { isIPhone } from './phoneSystem'

/**
 * The phone's system: all but an iPhone or iPad counts as Android. Code that differs by system asks here, because
 * `Platform` of react-native says "web".
 */
export const device = {
  get os(): 'android' | 'ios' {
    return phoneSwitches.system ?? (isIPhone() ? 'ios' : 'android')
  },
  apiLevel: 34,
  /** The driver has asked his phone for less motion. */
  isCalm: matchMedia('(prefers-reduced-motion: reduce)').matches,
  /** The phone's language as a tag, such as "en-GB". */
  get language(): string {
    return navigator.language
  },
  /** An iPhone gives push messages only to an application that was opened from its Home Screen, not to a browser's tab. */
  get lacksHomeScreen(): boolean {
    return device.isIOS && 'standalone' in navigator && !navigator.standalone
  },
  /** The application has a window of its own, without the browser's address bar. */
  get isInstalled(): boolean {
    return matchMedia('(display-mode: standalone)').matches
  },
  get isAndroid(): boolean {
    return device.os === 'android'
  },
  get isIOS(): boolean {
    return device.os === 'ios'
  },
}
