/**
 * What the application does when the server no longer knows the driver, and when it is out of service. Both happen
 * above this folder, so the application puts its own functions here when it starts.
 */
export const sessionHandlers = {
  expired(): void {},
  unavailable(): void {},
}
