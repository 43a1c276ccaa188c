import { EditionConfig } from '#/config/edition/EditionConfig'
import type { AuthAttempt } from '#/core/store/SessionRecord'
import { setSessionField, store } from '#/core/store/store'
import { serverTime } from '#/platform/phoneClock'

// Wrong passwords and codes are counted in one list, codes sent again in another. Both belong to the phone number,
// not to who is signed in, and a block outlives a restart.

const listOf = (isResend: boolean) => (isResend ? 'resendAttempts' : 'loginAttempts')

const attemptsIn = (isResend: boolean): AuthAttempt[] => store.getState().session[listOf(isResend)] ?? []

const findAttempt = (phoneNumber: string, isResend: boolean) =>
  attemptsIn(isResend).find(attempt => attempt.phoneNumber === phoneNumber)

function replaceAttempt(phoneNumber: string, isResend: boolean, ...next: AuthAttempt[]): void {
  const others = attemptsIn(isResend).filter(attempt => attempt.phoneNumber !== phoneNumber)
  store.dispatch(setSessionField(listOf(isResend), [...others, ...next]))
}

/** Milliseconds for which a number is blocked. */
function blockLength(isResend: boolean): number {
  if (!isResend) return EditionConfig.blockingTime * 1000
  return (store.getState().session.company_config?.signup_config.resend_block_min ?? 0) * 60_000
}

/** How often a number has been tried so far. */
export const getAuthAttept = (dialCode: string, phone: string, isResend = false): number =>
  findAttempt(dialCode + phone, isResend)?.attempts ?? 0

/** Sets the count of a number. It is in place when the call returns. */
export async function saveAuthAttempt(
  dialCode: string,
  phone: string,
  attempts: number,
  isResend = false,
): Promise<void> {
  const phoneNumber = dialCode + phone
  replaceAttempt(phoneNumber, isResend, { ...findAttempt(phoneNumber, isResend), phoneNumber, attempts })
}

/** Blocks a number, counts one more try of it and returns for how many milliseconds it is blocked. */
export function blockUser(dialCode: string, phone: string, isResend = false): number {
  const length = blockLength(isResend)
  replaceAttempt(dialCode + phone, isResend, {
    phoneNumber: dialCode + phone,
    attempts: getAuthAttept(dialCode, phone, isResend) + 1,
    willBeUnblockedAt: serverTime() + length,
  })
  return length
}

/** Forgets all tries of a number. */
export function unblockUser(dialCode: string, phone: string, isResend = false): void {
  if (findAttempt(dialCode + phone, isResend)) replaceAttempt(dialCode + phone, isResend)
}

/** Milliseconds until a blocked number is free; one whose time has passed starts anew. */
export function getRemainingBlockTime(dialCode: string, phone: string, isResend = false): number {
  const { willBeUnblockedAt } = findAttempt(dialCode + phone, isResend) ?? {}
  if (!willBeUnblockedAt) return 0
  const remaining = willBeUnblockedAt - serverTime()
  if (remaining > 0) return remaining
  unblockUser(dialCode, phone, isResend)
  return 0
}
