import type { Id } from '#/base/ids'
import type { Numeric } from '#/config/codes/TripPricing'

type Phone = { dial_code: string; phone_no: string }

/** The vehicle that the newcomer has just added, for the next steps of his registration. */
export type VehicleStepParams = { vehicleId: Id }

export type AuthParams = {
  IntroScreen: undefined
  LoginWithPassword: undefined
  /**
   * Have a code sent before you open this screen. `onVerified` is called after the right code, when the screen has
   * closed.
   */
  OtpVerification: {
    model: Phone & {
      /** The server's reply when the code was sent. */
      otpModel?: { otp_attempt?: { max_attempt?: Numeric; resend_timeout?: Numeric } }
      onVerified: () => void
    }
  }
  ForgotPassword: { model: Phone & { user: { id: Id }; onPasswordSet?: (password: string) => void } }
  /** The screen closes after `onPasswordSet` has returned. */
  ResetPassword: { model: Phone & { user_id: Id; onPasswordSet?: (password: string) => void } }
  RegisterBasicDetails: undefined
  AddBankAccount: undefined
  UploadDocumentsDriver: undefined
  DriverExtraFields: undefined
  AddVehicle: undefined
  UploadDocumentsVehicle: VehicleStepParams | undefined
  VehicleExtraFields: VehicleStepParams | undefined
}
