/** Writes to the debug console. */
export const logger = (message: string, ...values: unknown[]): void => console.log(message, values)
