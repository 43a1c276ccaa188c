/**
 * Does nothing and returns at once, so calling it changes no state.
 */
export function checkForOTAUpdate(): void {}
