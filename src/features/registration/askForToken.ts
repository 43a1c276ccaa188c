import type { Id } from '#/base/ids'
import { BARRED, type showFailure } from '#/features/auth/failures'
import { registerApi } from '#/net/clients/registerApi'
import { barNumber } from '#/rules/authAttempts'

type Phone = { dial_code: string; phone_number: string }

/**
 * Gets the token for the steps of the registration, after a newcomer has proved his number by a code. If the platform does
 * not let him in, that is noted, so that he does not get one code after the other only to read it again.
 */
export function askForToken(
  user_id: Id,
  { dial_code, phone_number }: Phone,
  onSuccess: () => void,
  onError: typeof showFailure,
): void {
  registerApi.generateToken({ user_id }, onSuccess, (message, errorCode) => {
    if (errorCode === BARRED) barNumber(dial_code, phone_number)
    onError(message, errorCode)
  })
}
