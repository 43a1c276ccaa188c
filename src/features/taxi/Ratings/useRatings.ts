import { TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { TripRecord } from '#/core/records/taxi'
import { useRating } from '#/jobs/TripEnd/useRating'
import { useTaxDetails } from '#/jobs/TripEnd/useTaxDetails'
import { useTip } from '#/jobs/TripEnd/useTip'
import { leaveJobEnd } from '#/live/inHand/showJobEnd'
import { tripApi } from '#/net/clients/tripApi'
import { breakdownOf } from './breakdownOf'
import { useTripFare } from './useTripFare'

export function useRatings(trip: TripRecord) {
  const { id = '', driver_id, user_id, payment_mode } = trip
  const tip = useTip(id)
  const { fare: tripFare, ...fareState } = useTripFare(trip)
  const taxDetailsList = useTaxDetails(id, tripApi.getTaxDetailsList)
  const rating = useRating({
    driver_id,
    customerId: user_id,
    send: (given, onAnswer) =>
      tripApi.addRating({ trip_id: id, trip_type: TRIP_TYPE_NORMAL, ...given }, onAnswer, onAnswer),
    goForward: leaveJobEnd,
  })

  function openBreakdown(): void {
    if (tripFare) {
      NavigationService.navigate('FareBreakdownView', breakdownOf(tripFare, payment_mode, taxDetailsList))
    }
  }

  return { tip, tripFare, ...fareState, ...rating, openBreakdown }
}
