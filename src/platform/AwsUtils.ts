/** What the application asks of the phone's system itself. */
export const AwsUtils = {
  isGooglePlayServiceAvailable: async (): Promise<boolean> => true,
  checkForPlayStoreUpdate: async (): Promise<void> => {},
  canDrawOverlays: async (): Promise<boolean> => false,
  showBubble(): void {},
  hideBubble(): void {},
  /** Whether the phone's date and time are set automatically. */
  checkTimeZoneAuto: async (): Promise<boolean> => true,
  askForSetAutoTimeZone(): void {},
}
