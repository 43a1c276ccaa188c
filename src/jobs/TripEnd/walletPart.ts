import type { Id } from '#/base/ids'
import { isWallet, PAYMENT_CASH } from '#/config/codes/paymentCodes'
import type { Numeric } from '#/config/codes/TripPricing'
import { toNumber } from '#/live/fare/fareParts'
import { tripApi } from '#/net/clients/tripApi'
import { rememberAsker } from '#/ui/dialogs/createLayer'

type Trip = { id?: Id; user_id?: Id; wallet_id?: Id; payment_mode?: Numeric }

/** Milliseconds. The server works out the wallet's part a moment after the end of the trip. */
const PAUSE = 1000

/** The server's error code for a trip of which no wallet has paid anything. */
const NO_WALLET_PART = 4001

/** If the rider pays in cash, his wallet may have paid a part. */
const mayHavePart = ({ payment_mode, wallet_id }: Trip) =>
  toNumber(payment_mode) === PAYMENT_CASH && isWallet(wallet_id)

/** Calls back once the server can tell what the wallet has paid. */
export function onceSettled(trip: Trip, goOn: () => void): void {
  if (mayHavePart(trip)) setTimeout(rememberAsker(), PAUSE, goOn)
  else goOn()
}

/** Gives what the rider's wallet has paid, or nothing if the server has not told. */
export function askWalletPart(trip: Trip, onPart: (part: number | undefined) => void): void {
  if (!mayHavePart(trip)) {
    onPart(0)
    return
  }
  const { id = '', user_id = '', wallet_id = '' } = trip
  tripApi.getTripFareDeductionFromWallet(
    { trip_id: id, user_id, wallet_id },
    ({ amount }) => onPart(toNumber(amount)),
    (_message, errorCode) => onPart(errorCode === NO_WALLET_PART ? 0 : undefined),
  )
}
