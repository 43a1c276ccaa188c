import { useCallback } from 'react'
import type { Id } from '#/base/ids'
import { isWallet, PAYMENT_CASH } from '#/config/codes/paymentCodes'
import type { Numeric } from '#/config/codes/TripPricing'
import { rememberAsker } from '#/core/navigation/asker'
import { toNumber } from '#/live/fare/fareParts'
import { tripApi } from '#/net/clients/tripApi'
import { type Load, type Loaded, useLoaded } from '#/ui/screen/useLoaded'

type Trip = { id?: Id; user_id?: Id; wallet_id?: Id; payment_mode?: Numeric }

/** Milliseconds. The server works out the wallet's part a moment after the end of the trip. */
const PAUSE = 1000

/** The server's error code for a trip of which no wallet has paid anything. */
const NO_WALLET_PART = 4001

/**
 * Asks what the rider's wallet has paid, as soon as `isDue`. There is no data as long as the server has not told. A call
 * without an answer is repeated by itself: the rider stands there with his purse.
 */
export function useWalletPart({ id = '', user_id = '', wallet_id = '', payment_mode }: Trip, isDue = true) {
  const ask = useCallback<Load<number | undefined>>(
    (onPart, onError) => {
      // If the rider pays in cash, his wallet may have paid a part.
      if (toNumber(payment_mode) !== PAYMENT_CASH || !isWallet(wallet_id)) return onPart(0)
      const askServer = () =>
        tripApi.getTripFareDeductionFromWallet(
          { trip_id: id, user_id, wallet_id },
          ({ amount }) => onPart(toNumber(amount)),
          (_message, errorCode) => {
            onPart(errorCode === NO_WALLET_PART ? 0 : undefined)
            if (errorCode !== NO_WALLET_PART) onError()
          },
        )
      setTimeout(rememberAsker(), PAUSE, askServer)
    },
    [id, user_id, wallet_id, payment_mode],
  )
  return useLoaded(isDue ? ask : undefined)
}

const isOpen = ({ status, isRefreshing }: Loaded<unknown>) => status === 'loading' || isRefreshing

/**
 * What the rider pays for his trip and how, which of this could not be loaded, and whether it is being asked for. Without
 * the wallet's part `amountDeductedFromWallet` is missing, and nobody knows how much cash to collect.
 */
export function settle<Fare extends object>(fare: Loaded<Fare>, part: Loaded<number | undefined>) {
  const settled =
    fare.data && part.status !== 'loading' ? { ...fare.data, amountDeductedFromWallet: part.data } : undefined
  const unread: 'fare' | 'wallet' | undefined =
    fare.status === 'failed' ? 'fare' : settled && part.data === undefined ? 'wallet' : undefined
  return {
    fare: settled,
    unread,
    isAsking: isOpen(fare) || (!!fare.data && isOpen(part)),
    askAgain(): void {
      for (const each of [fare, part]) if (each.data === undefined && !isOpen(each)) each.reload()
    },
  }
}
