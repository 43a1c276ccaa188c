import type { Id } from '#/base/ids'
import type { Numeric } from '#/config/codes/TripPricing'
import type { UserRecord } from '#/core/records/driver'
import type { CompanyRecord } from '#/core/store/SessionRecord'
import { setSessionField, store } from '#/core/store/store'
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import { byAsking } from '#/net/request/findOut'
import { data, messageAndCode, nothing, operation, params, path } from '#/net/request/operation'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { DriverHomeApi } from './DriverHomeApi'
import { withoutPassword } from './fields'

type Phone = { phone_number: string; dial_code: string; user_type: number | string }

export type Credentials = Phone & {
  password: string
  /** The push token. */
  device_id: string
  /** JSON text. */
  device_info: string
  device_type: 'A' | 'I'
}

/** What the server tells anybody about a phone number. Without an id the number belongs to nobody. */
export type PhoneOwner = {
  id?: Id
  first_name?: string
  /** 0 for inactive. */
  is_active?: Numeric
  /** 1 for blocked. */
  is_blocked?: Numeric
  /** Never the password itself. Only whether it is empty counts: then the user has not set one yet. */
  password?: string
}

/** `language` is the id of the language that the driver chose last. */
type SignedInUser = UserRecord & { language?: Id }

const auth = { baseUrl: ApiEndpoints.BASE_URL_AUTH, failure: messageAndCode } as const

/** Fails with code 1004 if the password is not that of this phone number. */
const signIn = {
  ...auth,
  endPoint: ApiEndpoints.API_AUTH_LOGIN,
  tokenRequired: false,
  send: params<Credentials>,
  answer: ({ user }: { user: SignedInUser }) => withoutPassword(user),
} as const

const signOut = operation({
  endPoint: ApiEndpoints.API_LOGOUT,
  baseUrl: ApiEndpoints.BASE_URL_AUTH,
  send: (userId: Id) => ({ user_id: userId }),
  answer: data<unknown>,
  failure: nothing,
  toast: 'message',
  toastLast: true,
  spinner: ['hidden on success', 'hidden on failure'],
})

/** Signing in and out. */
export const loginApi = {
  /** Fails with code 1001 when no such user exists. */
  checkPhoneNumber: operation({
    ...auth,
    endPoint: ApiEndpoints.API_AUTH_CHECK_PHONE_NUMBER,
    tokenRequired: false,
    send: params<Phone>,
    answer: data<PhoneOwner>,
  }),

  login: operation(signIn),

  /**
   * The second argument is what the driver would sign in with afterwards. If the reply is lost, a sign-in with it tells
   * whether the password was set.
   */
  setPassword: operation({
    ...auth,
    endPoint: ApiEndpoints.API_AUTH_SET_PASSWORD,
    send: (user_id: Id, { password }: Credentials) => ({ user_id, password }),
    answer: data<unknown>,
    findOut: byAsking(signIn, (_user, credentials) => credentials),
  }),

  /** Puts the company whose id is `_path` into the session. */
  getCompanyDetails: operation({
    method: 'get',
    endPoint: ApiEndpoints.API_COMPANY_DETAILS,
    baseUrl: ApiEndpoints.BASE_URL_BASE,
    send: params<{ _path?: Id }>,
    answer: ({ company_details }: { company_details: CompanyRecord }) => {
      store.dispatch(setSessionField('company', company_details))
    },
    failure: messageAndCode,
  }),

  /** Reports the online time first. The caller must clear the session. */
  async logout(userId: Id, onSuccess: (data: unknown) => void, onError?: () => void): Promise<void> {
    ProgressDialog.show()
    await DriverHomeApi.updateOnlineHrs(true, userId)
    await signOut(userId, onSuccess, onError)
  },

  getUserProfileAPI: operation({
    ...auth,
    method: 'get',
    endPoint: ApiEndpoints.API_GET_USER_DETAILS,
    send: path,
    answer: (reply: { user: UserRecord }) => ({ ...reply, user: withoutPassword(reply.user) }),
  }),
}
