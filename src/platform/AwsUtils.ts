import { mapService } from './mapService'
import type { NativePayment, ShowPage, SignatureRecord } from './nativePayments'
import { aheadOfServer } from './phoneClock'
import { phoneSwitches } from './phoneSwitches'

/** Milliseconds by which a clock may be wrong. */
const TOLERANCE = 2 * 60_000

/** The phone's system, as far as the application asks it directly. */
export const AwsUtils = {
  ...mapService,
  /**
   * True unless a test says otherwise. The browser itself brings the messages and positions that these services bring
   * to a native application.
   */
  isGooglePlayServiceAvailable: async (): Promise<boolean> => phoneSwitches.hasPlayServices ?? true,
  /** Does nothing: a page gets its newest build from the server, not from a store. */
  checkForPlayStoreUpdate: async (): Promise<void> => {},
  /**
   * True unless a test says otherwise. There is no such permission for a page, so the driver must not be asked for it.
   */
  canDrawOverlays: async (): Promise<boolean> => phoneSwitches.canDrawOverlays ?? true,
  async askForDispalayOverOtherAppsPermission(): Promise<void> {
    phoneSwitches.canDrawOverlays = true
  },
  /** Does nothing: the browser alone decides how long a page may work in the background. */
  async checkForBatteryOptimizationPermission(): Promise<void> {},
  /** Does nothing, like `hideBubble`: a page cannot draw over other applications. */
  showBubble(): void {},
  hideBubble(): void {},
  /**
   * True unless a test says otherwise. A page cannot see which applications are installed; it finds out by opening one.
   */
  isAppInstalled: async (packageId: string): Promise<boolean> =>
    phoneSwitches.installedApps?.includes(packageId) ?? true,
  /**
   * Tries to bring the application to the front, and returns whether it shows now. Most browsers leave that to the
   * driver.
   */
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
   * A page cannot open the phone's settings. Instead this acts as if the driver had just come back from them, so that the
   * application checks the clock again.
   */
  askForSetAutoTimeZone(): void {
    document.dispatchEvent(new Event('visibilitychange'))
  },
  /** Lets the driver pay in the gateway's own screens, and returns the record with its `paymentStatus`. */
  openNativePaymentGateway: async (record: NativePayment, showPage: ShowPage) =>
    (await import('./nativePayments')).payNatively(record, showPage),
  /** Signs a request to the bank's payment window. */
  generateSHA512Signature: async (record: SignatureRecord): Promise<string> =>
    (await import('./nativePayments')).signForBank(record),
  /**
   * On a native phone, lets the driver pick one of the phone's own numbers. A page cannot read them, so this always
   * rejects.
   */
  async requestPhoneNumbers(): Promise<{ phone_number: string }> {
    throw new Error('A page is not told the phone number')
  },
}
