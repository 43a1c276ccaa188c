/*
 * Closes a cargo job: `useDeliveryFare` gets the fare through `askFare`, and `useRating` holds the
 * rating until the driver is done. `DeliveryEnd` shows the fare, and its `onDone` is what sends
 * the rating.
 */
import type { RouteParams } from '#/core/navigation/RouteParams'
import type { CargoRecord } from '#/core/records/cargo'
import { DeliveryEnd } from '#/jobs/Delivery/DeliveryEnd'
import { isPaidInCash } from '#/jobs/Delivery/deliveryJob'
import { type AskFare, breakdownOf, useDeliveryFare } from '#/jobs/Delivery/useDeliveryFare'
import { RatingPanel } from '#/jobs/TripEnd/RatingPanel'
import { useRating } from '#/jobs/TripEnd/useRating'
import { leaveJobEnd } from '#/live/inHand/showJobEnd'
import { CargoTripApi } from '#/net/clients/CargoTripApi'
import { Strings } from '#/strings/Strings'

const askFare: AskFare<CargoRecord> = ({ id = '' }, onFare, onError) =>
  CargoTripApi.getTripFare(
    { cargo_id: id },
    reply => {
      const fare = reply?.fare ?? {}
      // The two named amounts follow the spread and so replace entries of the same name from
      // `breakdownOf`. A reply without a fare gives an empty object, not an error.
      onFare({
        ...breakdownOf('cargo', fare),
        trip_fare: fare.cargo_amount,
        helperCharge: fare.helper_charge,
      })
    },
    onError,
  )

/** The end of a cargo job: the driver collects the money and rates the sender. */
export function CargoRatings({ route }: { route: { params: RouteParams['CargoRatings'] } }) {
  const { trip } = route.params
  const fare = useDeliveryFare(trip, askFare)
  const { giveRating, ...rating } = useRating({
    driver_id: trip.driver_id,
    customerId: trip.requested_by,
    // `onAnswer` serves for success and for failure, so a rating that could not be sent is
    // reported like one that was.
    send: (given, onAnswer) =>
      CargoTripApi.addRating({ cargo_id: trip.id ?? '', ...given }, onAnswer, onAnswer),
    goForward: leaveJobEnd,
  })
  return (
    <DeliveryEnd
      number={trip.cargo_number}
      fare={fare}
      description={
        isPaidInCash(trip)
          ? `${Strings.CargoTripDescription}${trip.sender_info?.full_name ?? ''}`
          : Strings.cargo_delivered
      }
      onDone={giveRating}
    >
      <RatingPanel {...rating} />
    </DeliveryEnd>
  )
}
