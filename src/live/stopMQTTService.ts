/** Ends the live link, if there is one. Nothing opens it yet. */
export function stopMQTTService(): void {}
