/*
 * Describes three read requests about referrals: the driver's code, the terms of the program and
 * one page of the history. They share the settings in `read`, and each adds its endpoint, its
 * parameters and the way in which its reply is unpacked.
 */
import type { Id } from '#/base/ids'
import type { ReferralCode, ReferralEntry } from '#/core/records/promotions'
import type { Page, Paged } from '#/net/clients/jobRows'
import { ApiEndpoints } from '#/net/request/ApiEndpoints'
import { AROUND, data, operation, params, silent } from '#/net/request/operation'

const read = { ...silent, method: 'get', baseUrl: ApiEndpoints.BASE_URL_PROMOTION } as const

/** For this server a driver is a "D". */
type Referrer = { user_id?: Id; user_type: string }

export const ReferralApi = {
  getReferralCode: operation({
    ...read,
    endPoint: ApiEndpoints.API_GET_REFERRAL_CODE,
    send: params<Referrer>,
    answer: data<ReferralCode | undefined>,
  }),

  getReferralTerms: operation({
    ...read,
    endPoint: ApiEndpoints.API_GET_REFERRAL_TERMS,
    send: params<{ ref_program_id: string }>,
    // A missing reply and missing terms both become an empty string, so the caller need not check
    // for undefined.
    answer: (reply: { terms?: string } | undefined) => reply?.terms ?? '',
    spinner: AROUND,
  }),

  getReferralHistory: operation({
    ...read,
    endPoint: ApiEndpoints.API_GET_REFERRAL_HISTORY,
    send: params<Referrer & Page>,
    answer: data<(Paged & { history?: ReferralEntry[] }) | undefined>,
  }),
}
