import type { SessionRecord } from '#/app/core/store/SessionRecord'

/** Makes the card payments ready that the edition offers. No gateway has a client on the page yet. */
export async function checkForPaymentGatewayInitialization(_session: SessionRecord): Promise<void> {}
