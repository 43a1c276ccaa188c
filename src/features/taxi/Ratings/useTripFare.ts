import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { PAYMENT_CASH } from '#/config/codes/paymentCodes'
import type { TripFare } from '#/config/codes/TripFare'
import type { Charge, Numeric } from '#/config/codes/TripPricing'
import type { TripRecord } from '#/core/records/taxi'
import { NO_WALLET_PART, restOf } from '#/jobs/TripEnd/restOf'
import { read, sumOf } from '#/live/fare/fareParts'
import { tripApi } from '#/net/clients/tripApi'
import { rememberAsker } from '#/ui/dialogs/createLayer'
import { useTurns } from '#/ui/turns'

/** The fare as the driver sees it. */
export type SettledFare = TripFare & {
  /** What the rider's wallet has paid; absent while nobody knows. */
  amountDeductedFromWallet?: number
  /** In cash, beside what the wallet has paid. */
  amountToPay?: number
  other_extra_charges?: readonly Charge[]
  other_extra_charges_amount?: number
}

/** The server settles the wallet's part a moment after the fare. */
const PAUSE = 1000

/** The charges for paying by card are in `transaction_charges_amount` already. */
function listCharges(fare: TripFare): SettledFare {
  if (!fare.other_charges) return fare
  const charges = fare.other_charges.filter(charge => charge.transaction_charge !== 'Y')
  return {
    ...fare,
    other_charges: [],
    other_extra_charges: charges,
    other_extra_charges_amount: sumOf(charges),
  }
}

const lessWallet = (fare: SettledFare, amount: Numeric): SettledFare => ({
  ...fare,
  amountToPay: restOf(fare.trip_final_amount, amount),
  amountDeductedFromWallet: read(amount),
})

type Question = { hasFailed(): boolean }

/**
 * What the rider pays for the trip and how, and what of it could not be read. What got no answer is asked again by itself:
 * the rider stands there with his purse.
 */
export function useTripFare(trip: TripRecord) {
  const [tripFare, setTripFare] = useState<SettledFare>()
  const [unread, setUnread] = useState<'fare' | 'wallet'>()
  const [isAsking, setIsAsking] = useState(true)
  const turns = useTurns()
  const pause = useRef<ReturnType<typeof setTimeout>>(undefined)

  function begin(askAgain: () => void): Question {
    setUnread(undefined)
    setIsAsking(true)
    return turns.next(askAgain)
  }

  function keep(fare: SettledFare): void {
    setTripFare(fare)
    setIsAsking(false)
  }

  function fail(question: Question, what: 'fare' | 'wallet'): void {
    if (!question.hasFailed()) return
    setUnread(what)
    setIsAsking(false)
  }

  function askWallet(fare: SettledFare): void {
    const { id = '', user_id, wallet_id } = trip
    const question = begin(() => askWallet(fare))
    const onUnread = () => {
      setTripFare(fare)
      fail(question, 'wallet')
    }
    tripApi.getTripFareDeductionFromWallet(
      { trip_id: id, user_id: user_id ?? '', wallet_id: wallet_id ?? '' },
      ({ amount }) => keep(lessWallet(fare, amount)),
      (_message, errorCode) =>
        errorCode === NO_WALLET_PART ? keep({ ...fare, amountDeductedFromWallet: 0 }) : onUnread(),
    )
  }

  function getTripFare(): void {
    const question = begin(getTripFare)
    tripApi.getTripFare(
      { trip_id: trip.id ?? '' },
      reply => {
        // Without its total a fare says nothing, least of all that the trip was free.
        if (reply?.fare?.trip_final_amount == null) return fail(question, 'fare')
        const fare = listCharges(reply.fare)
        const mayHaveWalletPart = read(trip.payment_mode) === PAYMENT_CASH && trip.wallet_id
        if (mayHaveWalletPart) pause.current = setTimeout(rememberAsker(), PAUSE, () => askWallet(fare))
        else keep({ ...fare, amountDeductedFromWallet: 0 })
      },
      () => fail(question, 'fare'),
    )
  }

  const open = useEffectEvent(getTripFare)
  useEffect(() => {
    open()
    return () => clearTimeout(pause.current)
  }, [])

  return { tripFare, unread, isAsking, askAgain: () => (tripFare ? askWallet(tripFare) : getTripFare()) }
}
