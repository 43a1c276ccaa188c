import { useCallback } from 'react'
import type { Id } from '#/base/ids'
import { isWallet } from '#/config/codes/paymentCodes'
import type { Numeric } from '#/config/codes/TripPricing'
import { tripApi } from '#/net/clients/tripApi'
import { type DateValue, formatDate, getDateFormat, getTimeFormat } from '#/rules/dates'
import { type Load, useLoaded } from '#/ui/screen/useLoaded'

/** The address of a picture of the road that was driven, once the server has sent it. */
export const useRoadPicture = (
  jobId: Id,
  ask: (jobId: Id, onImage: (address: string) => void, onError: () => void) => void,
) => useLoaded(useCallback<Load<string>>((...answers) => ask(jobId, ...answers), [jobId, ask])).data

/** What a wallet has paid of a job's fare. For a job without a wallet the server is not asked. */
export function useWalletPart(trip_id: Id, user_id: Id = '', wallet_id: Id = '') {
  const load = useCallback<Load<Numeric>>(
    (onSuccess, onError) => {
      const part = { trip_id, user_id, wallet_id }
      tripApi.getTripFareDeductionFromWallet(part, ({ amount }) => onSuccess(amount), onError)
    },
    [trip_id, user_id, wallet_id],
  )
  return useLoaded(isWallet(wallet_id) ? load : undefined).data
}

/** The date and the time at which a past job was requested. */
export const dateAndTime = (
  value: DateValue,
  { between = ' at ', isUnix = false, timeFormat = getTimeFormat() } = {},
) =>
  [getDateFormat(), timeFormat]
    .map(format => formatDate(value, format, isUnix))
    .filter(Boolean)
    .join(between)
