import { useEffect, useState } from 'react'
import type { Id } from '#/base/ids'
import type { Numeric } from '#/config/codes/TripPricing'
import { tripApi } from '#/net/clients/tripApi'
import { type DateValue, formatDate, getDateFormat, getTimeFormat } from '#/rules/dates'

/** The address of the picture of the road driven, once the service has given one. */
export function useRoadPicture(jobId: Id, ask: (jobId: Id, onImage: (address: string) => void) => void) {
  const [picture, setPicture] = useState<string>()
  useEffect(() => void ask(jobId, setPicture), [jobId, ask])
  return picture
}

/** What a wallet has paid of a job. Nothing is asked of a job without one. */
export function useWalletPart(trip_id: Id, user_id: Id | undefined, wallet_id: Id | undefined) {
  const [amount, setAmount] = useState<Numeric>()
  useEffect(() => {
    if (wallet_id)
      tripApi.getTripFareDeductionFromWallet({ trip_id, user_id: user_id ?? '', wallet_id }, reply =>
        setAmount(reply?.amount),
      )
  }, [trip_id, user_id, wallet_id])
  return amount
}

/** When a past job was asked for. */
export const dateAndTime = (
  value: DateValue,
  { between = ' at ', isUnix = false, timeFormat = getTimeFormat() } = {},
) =>
  [getDateFormat(), timeFormat]
    .map(format => formatDate(value, format, isUnix))
    .filter(Boolean)
    .join(between)
