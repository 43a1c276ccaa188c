import type { Id } from '#/base/ids'
import type { Numeric } from '#/config/codes/TripPricing'

type Phone = { dial_code: string; phone_no: string }

/** The vehicle that the registration has added, for the steps after it. */
export type VehicleStepParams = { vehicleId: Id }

export type AuthParams = {
  IntroScreen: undefined
  LoginWithPassword: undefined
  /** Whoever opens it has had a code sent, and goes on in `onVerified`, which is called when the screen has closed. */
  OtpVerification: {
    model: Phone & {
      /** The server's reply to the sending. */
      otpModel?: { otp_attempt?: { max_attempt?: Numeric; resend_timeout?: Numeric } }
      onVerified: () => void
    }
  }
  ForgotPassword: { model: Phone & { user: { id: Id } } }
  /** Closes when `onPasswordSet` has returned. */
  ResetPassword: { model: Phone & { user_id: Id; onPasswordSet?: (password: string) => void } }
  RegisterBasicDetails: undefined
  AddBankAccount: undefined
  UploadDocumentsDriver: undefined
  DriverExtraFields: undefined
  AddVehicle: undefined
  UploadDocumentsVehicle: VehicleStepParams | undefined
  VehicleExtraFields: VehicleStepParams | undefined
}
