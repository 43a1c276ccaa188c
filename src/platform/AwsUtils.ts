import { mapService } from './mapService'
import type { NativePayment, ShowPage, SignatureRecord } from './nativePayments'
import { aheadOfServer } from './phoneClock'
import { phoneSwitches } from './phoneSwitches'

/** Milliseconds by which a clock may be wrong. */
const TOLERANCE = 2 * 60_000

/** What the application asks of the phone's system itself. */
export const AwsUtils = {
  ...mapService,
  /** What the phone's services would do, messages and positions, the browser does. */
  isGooglePlayServiceAvailable: async (): Promise<boolean> => phoneSwitches.hasPlayServices ?? true,
  /** No store lies between a page and its newest build. */
  checkForPlayStoreUpdate: async (): Promise<void> => {},
  /** A page knows no such permission, so the driver is not asked for it in vain. */
  canDrawOverlays: async (): Promise<boolean> => phoneSwitches.canDrawOverlays ?? true,
  async askForDispalayOverOtherAppsPermission(): Promise<void> {
    phoneSwitches.canDrawOverlays = true
  },
  /** The browser alone decides how long a page may work in the background. */
  async checkForBatteryOptimizationPermission(): Promise<void> {},
  /** Nothing of a page can stand over other applications. */
  showBubble(): void {},
  hideBubble(): void {},
  /** A page is not told which applications there are. Whether one opens shows when it is asked to. */
  isAppInstalled: async (packageId: string): Promise<boolean> =>
    phoneSwitches.installedApps?.includes(packageId) ?? true,
  /** Brings the application to the front, and says whether the phone let it: a browser leaves that to the driver. */
  openApp(): boolean {
    window.focus()
    return !document.hidden
  },
  /** Whether the phone's clock is right; a page cannot see whether it is set automatically. */
  async checkTimeZoneAuto(): Promise<boolean> {
    if (phoneSwitches.hasAutomaticTime !== undefined) return phoneSwitches.hasAutomaticTime
    return Math.abs(await aheadOfServer()) <= TOLERANCE
  },
  /**
   * A page cannot open the phone's settings. Whoever follows the application's state hears that the driver is back
   * from there, and checks the clock again.
   */
  askForSetAutoTimeZone(): void {
    document.dispatchEvent(new Event('visibilitychange'))
  },
  /** Pays in a gateway's own screens, and gives the record back with its `paymentStatus`. */
  openNativePaymentGateway: async (record: NativePayment, showPage: ShowPage) =>
    (await import('./nativePayments')).payNatively(record, showPage),
  /** Signs a request to the bank's payment window. */
  generateSHA512Signature: async (record: SignatureRecord): Promise<string> =>
    (await import('./nativePayments')).signForBank(record),
  /** Offers the phone's own numbers and gives the one that the driver picks, with its country code. */
  async requestPhoneNumbers(): Promise<{ phone_number: string }> {
    throw new Error('A page is not told the phone number')
  },
}
