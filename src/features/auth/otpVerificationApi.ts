import type { Numeric } from '#/config/codes/TripPricing'
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import { data, messageAndCode, operation, params } from '#/net/request/operation'

type Phone = { phone_number: string; dial_code: string }

/** What the server tells about a code that it has sent, though never the code itself. */
export type OtpModel = {
  otp_attempt?: {
    /** How many resends are offered. */
    max_attempt?: Numeric
    /** Seconds to wait before each resend. */
    resend_timeout?: Numeric
  }
}

const auth = { baseUrl: ApiEndpoints.BASE_URL_AUTH, tokenRequired: false, failure: messageAndCode } as const

/** One-time codes by SMS. */
export const otpVerificationApi = {
  sendOtp: operation({
    ...auth,
    endPoint: ApiEndpoints.API_AUTH_SEND_OTP,
    send: params<Phone & { company_uuid?: string }>,
    answer: data<OtpModel>,
  }),

  /** A wrong code fails with error code 1004; any other failure says nothing about the code. */
  verifyOtp: operation({
    ...auth,
    endPoint: ApiEndpoints.API_AUTH_VERIFY_OTP,
    send: params<Phone & { otp: string }>,
    answer: data<unknown>,
  }),
}
