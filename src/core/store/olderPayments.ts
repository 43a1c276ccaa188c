import { WalletPaymentType } from '#/config/codes/paymentCodes'
import type { RunningPayment, SessionRecord } from './SessionRecord'

/** What the driver knows, by the status that he was told. */
const KNOWN = ['nothing', 'nothing', 'pending', 'failed'] as const

/** Older versions left it to guess where a payment was: one whose time had no end was at the gateway. */
function placePayment(payment: Partial<RunningPayment>): Partial<RunningPayment> {
  const place = payment.result ? 'over' : payment.openUntil ? 'back' : 'gateway'
  const first = { type: WalletPaymentType.TopUpCash, startedAt: 0, openUntil: 0 }
  return { ...first, place, knows: KNOWN[payment.told ?? 0], ...payment }
}

export function placePayments(session: unknown): unknown {
  const { running_payments: kept } = (session ?? {}) as Partial<SessionRecord>
  return Array.isArray(kept) ? { ...(session as object), running_payments: kept.map(placePayment) } : session
}
