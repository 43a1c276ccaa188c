import { hasAskerClosed } from '#/core/navigation/asker'
import { NavigationService } from '#/core/navigation/NavigationService'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showFailure } from './failures'
import { numberProof } from './numberProof'
import { type OtpModel, otpVerificationApi } from './otpVerificationApi'

type Phone = { dial_code: string; phone_no: string }

/**
 * Sends a code to a phone and opens the screen that asks for it. `onVerified` is called once the code has been accepted
 * and that screen has closed. With `company_uuid` the code is sent under the key of that sub-company. If the driver was
 * still looking for his code when the last page ended, no new one is sent.
 */
export function openOtpVerification(
  phone: Phone,
  onVerified: () => void,
  company_uuid?: string,
  onError = showFailure,
): void {
  if (hasAskerClosed()) return
  const { dial_code, phone_no } = phone
  const open = (otpModel?: OtpModel) => {
    ProgressDialog.hide()
    if (hasAskerClosed()) return
    NavigationService.navigate('OtpVerification', { model: { ...phone, otpModel, onVerified } })
  }
  const proof = numberProof(phone)
  if (proof?.stage === 'OtpVerification') {
    open(proof.otpModel)
    return
  }
  // Until the code screen shows, a second press would send a second code.
  ProgressDialog.show()
  otpVerificationApi.sendOtp({ phone_number: phone_no, dial_code, company_uuid }, open, onError)
}
