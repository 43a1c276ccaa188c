import { useCallback } from 'react'
import { StyleSheet, Text } from 'react-native'
import { fullName } from '#/base/joinWords'
import { COMMON_USER_TYPE_PASSENGER, TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import { isOn } from '#/config/codes/isOn'
import { EditionConfig } from '#/config/edition/EditionConfig'
import type { TripRecord } from '#/core/records/taxi'
import { store } from '#/core/store/store'
import { Fact, JobCard, JobPlaces, PaymentFact } from '#/jobs/JobLists/JobCard'
import { useAcceptButtons } from '#/jobs/JobLists/takeOpenJob'
import { NamedPlaces } from '#/jobs/NamedPlaces'
import { StatusButton } from '#/jobs/OnTrip/StatusButton'
import { passengerOf } from '#/jobs/Ride/contact'
import { VerifiedBadge } from '#/jobs/VerifiedBadge'
import { useVehicleType } from '#/jobs/vehicleTypeNames'
import { tripApi } from '#/net/clients/tripApi'
import { formatAmount, formateAmountByCurrencyExchageRate } from '#/rules/amounts'
import { formatDate } from '#/rules/dates'
import { jobNumber } from '#/rules/tripTexts'
import { Strings } from '#/strings/Strings'
import { type Load, useLoaded } from '#/ui/screen/useLoaded'
import { textStyle } from '#/ui/textStyle'

/**
 * The name of the person who travels, and how many trips the rider has made. A line that cannot be loaded is left out.
 */
function RiderFacts({ trip }: { trip: TripRecord }) {
  const { user_id = '' } = trip
  const passenger = passengerOf(trip)
  const isForAnother = !!passenger.first_name

  const loadRider = useCallback<Load<TripRecord['user']>>(
    (onSuccess, onError) => tripApi.getTripUser(user_id, ({ user }) => onSuccess(user), onError),
    [user_id],
  )
  const loadCount = useCallback<Load<number>>(
    (onSuccess, onError) => {
      const rider = { user_type: COMMON_USER_TYPE_PASSENGER, user_id }
      tripApi.getUserTripCount(rider, reply => onSuccess(Number(reply?.count) || 0), onError)
    },
    [user_id],
  )
  const { data: rider } = useLoaded(user_id && !isForAnother ? loadRider : undefined)
  const { data: count = 0 } = useLoaded(
    user_id && EditionConfig.displayPassengerTripCount ? loadCount : undefined,
  )

  const person = isForAnother ? passenger : rider
  return (
    <>
      {person && (
        <Fact label={fullName(person)}>
          {rider && store.getState().session.company_config?.module_config.verified_user_enabled === 'Y' && (
            <VerifiedBadge isVerified={isOn(rider.is_verified)} />
          )}
        </Fact>
      )}
      {count > 0 && <Fact label={Strings.tripCount} value={count} />}
    </>
  )
}

type Props = { trip: TripRecord; onAccept?: () => void; onOpen?: () => void }

/** A listed taxi trip: an open one to accept, or one of the driver's own to open. */
export function TripCard({ trip, onAccept, onOpen }: Props) {
  const vehicleType = useVehicleType(trip.vehicle_type_id)
  const acceptButton = useAcceptButtons(TRIP_TYPE_NORMAL)
  const hasSecondAmount =
    Number(trip.trip_type) === TRIP_TYPE_NORMAL && store.getState().session.secondary_company_currency
  return (
    <JobCard label={jobNumber(trip.trip_number)} onPress={onOpen}>
      <JobPlaces
        pickup={{
          latitude: trip.pickup_latitude,
          longitude: trip.pickup_longitude,
          address: trip.pickup_location,
        }}
      >
        <NamedPlaces {...trip} />
      </JobPlaces>
      {!!trip.trip_notes && (
        <Text numberOfLines={3} style={styles.notes}>
          {Strings.Notes} : {trip.trip_notes}
        </Text>
      )}
      <Fact
        label={formatDate(trip.trip_request_time, '', false)}
        value={formatAmount(trip.est_trip_amount)}
      />
      {hasSecondAmount && <Fact label="" value={formateAmountByCurrencyExchageRate(trip.est_trip_amount)} />}
      <PaymentFact {...trip} label={Strings.TRIPID} />
      {!!vehicleType && <Fact label={Strings.vehicleType} value={vehicleType} />}
      <Fact label={Strings.No_of_passengers} value={trip.no_of_passenger} />
      <Fact label={Strings.luggage} value={trip.trip_luggage} />
      <RiderFacts trip={trip} />
      {onAccept && (
        <StatusButton
          canBeSwiped
          title={Strings.btnAcceptRequest}
          isLast={false}
          {...acceptButton(trip.id)}
          onPress={onAccept}
        />
      )}
    </JobCard>
  )
}

const styles = StyleSheet.create({ notes: textStyle('medium', 15) })
