import { EditionConfig } from '#/config/edition/EditionConfig'
import type { AuthAttempt } from '#/core/store/SessionRecord'
import { setSessionField, store } from '#/core/store/store'
import { serverTime } from '#/platform/phoneClock'

// Limits wrong sign-ins and codes sent again. One list counts wrong passwords and codes, the other one codes sent
// again. They count for each phone number, no matter which driver is signed in, and a block stays after a restart.

/**
 * Milliseconds. Not longer, because the company may let the driver in again, and then nothing but another code may show
 * it.
 */
const REFUSAL_COUNTS = 10 * 60_000

const listOf = (isResend: boolean) => (isResend ? 'resendAttempts' : 'loginAttempts')

const attemptsIn = (isResend: boolean): AuthAttempt[] => store.getState().session[listOf(isResend)] ?? []

const findAttempt = (phoneNumber: string, isResend: boolean) =>
  attemptsIn(isResend).find(attempt => attempt.phoneNumber === phoneNumber)

function replaceAttempt(phoneNumber: string, isResend: boolean, ...next: AuthAttempt[]): void {
  const others = attemptsIn(isResend).filter(attempt => attempt.phoneNumber !== phoneNumber)
  store.dispatch(setSessionField(listOf(isResend), [...others, ...next]))
}

/** The milliseconds for which a number is blocked after too many attempts. */
function blockLength(isResend: boolean): number {
  if (!isResend) return EditionConfig.blockingTime * 1000
  return (store.getState().session.company_config?.signup_config.resend_block_min ?? 0) * 60_000
}

/** The number of attempts that are counted for a phone number so far. */
export const getAuthAttept = (dialCode: string, phone: string, isResend = false): number =>
  findAttempt(dialCode + phone, isResend)?.attempts ?? 0

/** Sets the number of attempts for a phone number. It is stored at once; there is no need to wait for the promise. */
export async function saveAuthAttempt(
  dialCode: string,
  phone: string,
  attempts: number,
  isResend = false,
): Promise<void> {
  const phoneNumber = dialCode + phone
  replaceAttempt(phoneNumber, isResend, { ...findAttempt(phoneNumber, isResend), phoneNumber, attempts })
}

/** Counts one more attempt for a phone number and blocks it. Returns the milliseconds for which it is blocked. */
export function blockUser(dialCode: string, phone: string, isResend = false): number {
  const length = blockLength(isResend)
  replaceAttempt(dialCode + phone, isResend, {
    phoneNumber: dialCode + phone,
    attempts: getAuthAttept(dialCode, phone, isResend) + 1,
    willBeUnblockedAt: serverTime() + length,
  })
  return length
}

/** Deletes the attempts for a phone number, and its block. */
export function unblockUser(dialCode: string, phone: string, isResend = false): void {
  if (findAttempt(dialCode + phone, isResend)) replaceAttempt(dialCode + phone, isResend)
}

/**
 * The milliseconds for which a phone number is still blocked; 0 if it is not. When the block is over, the count starts
 * again.
 */
export function getRemainingBlockTime(dialCode: string, phone: string, isResend = false): number {
  const { willBeUnblockedAt } = findAttempt(dialCode + phone, isResend) ?? {}
  if (!willBeUnblockedAt) return 0
  const remaining = willBeUnblockedAt - serverTime()
  if (remaining > 0) return remaining
  unblockUser(dialCode, phone, isResend)
  return 0
}

/** Notes that the platform does not let the owner of a phone number in, although he has proved by a code who he is. */
export function barNumber(dialCode: string, phone: string): void {
  const phoneNumber = dialCode + phone
  const attempts = getAuthAttept(dialCode, phone)
  const barredUntil = serverTime() + REFUSAL_COUNTS
  replaceAttempt(phoneNumber, false, {
    ...findAttempt(phoneNumber, false),
    phoneNumber,
    attempts,
    barredUntil,
  })
}

/** Whether the platform has said so a short time ago. A further code would only lead to the same answer. */
export const isBarred = (dialCode: string, phone: string): boolean =>
  (findAttempt(dialCode + phone, false)?.barredUntil ?? 0) > serverTime()
