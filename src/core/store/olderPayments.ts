import { WalletPaymentType } from '#/config/codes/paymentCodes'
import type { RunningPayment, SessionRecord } from './SessionRecord'

/** The value of `knows` for each payment status that the driver was told. */
const KNOWN = ['nothing', 'nothing', 'pending', 'failed'] as const

/**
 * Completes a payment that an older version has kept. Those versions did not keep `place`, so it is derived: without
 * `openUntil`, the driver was still on the gateway's page.
 */
function placePayment(payment: Partial<RunningPayment>): Partial<RunningPayment> {
  const place = payment.result ? 'over' : payment.openUntil ? 'back' : 'gateway'
  const first = { type: WalletPaymentType.TopUpCash, startedAt: 0, openUntil: 0 }
  return { ...first, place, knows: KNOWN[payment.told ?? 0], ...payment }
}

export function placePayments(session: unknown): unknown {
  const { running_payments: kept } = (session ?? {}) as Partial<SessionRecord>
  return Array.isArray(kept) ? { ...(session as object), running_payments: kept.map(placePayment) } : session
}
