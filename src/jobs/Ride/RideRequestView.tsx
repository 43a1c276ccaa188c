/*
 * Fills the slots of the shared request popup for a ride, from the foot with the answer buttons to
 * the places and the notes. Everything shown comes in through `request`; nothing is fetched or
 * kept here. Flags in it decide whether the driver sees the price, the vehicle type and the
 * destination before he answers. The whole request is also spread into the buttons, the figures
 * and the rider's line, so a renamed field can change those without any edit here.
 */
import { Image, StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { AnswerButtons } from '#/jobs/RequestPopup/AnswerButtons'
import { OfferedFare } from '#/jobs/RequestPopup/OfferedFare'
import { RequestFigures } from '#/jobs/RequestPopup/RequestFigures'
import { RequestPlaces } from '#/jobs/RequestPopup/RequestPlaces'
import { RequestPopup } from '#/jobs/RequestPopup/RequestPopup'
import { VerifiedBadge } from '#/jobs/VerifiedBadge'
import { jobNumber } from '#/rules/tripTexts'
import { Strings } from '#/strings/Strings'
import { ReadMore } from '#/ui/ReadMore'
import { TripAddressView } from '#/ui/TripAddressView'
import { textStyle } from '#/ui/textStyle'
import type { RideRequest } from './useRideRequest'

/**
 * For the two optional facts about the rider, undefined means "do not show" and differs from
 * `false` and 0. A rider with `isUserVerified` false still gets a badge, and a `userTripsCount` of
 * 0 still gets its line.
 */
type Request = RideRequest & { onReject: () => void; isUserVerified?: boolean; userTripsCount?: number }

/**
 * `Number(...) ||` catches 0, an empty text and a missing value alike. So `no_of_passenger` falls
 * back to 1, because somebody has to ride, while `trip_luggage` falls back to 0. A '3' shows as 3
 * in both places.
 */
const RiderLine = ({ trip, isUserVerified }: Pick<Request, 'trip' | 'isUserVerified'>) => (
  <View style={styles.line}>
    <View style={styles.count}>
      <Image source={Images.ic_PersonBlackIcon} aria-label="Passengers" style={styles.icon} />
      <Text style={styles.text}>{Number(trip.no_of_passenger) || 1}</Text>
    </View>
    <View style={styles.count}>
      <Text style={styles.text}>{jobNumber(trip.trip_number)}</Text>
      {isUserVerified !== undefined && <VerifiedBadge isVerified={isUserVerified} />}
    </View>
    <View style={styles.count}>
      <Image source={Images.ic_Luggage} aria-label={Strings.luggage} style={styles.icon} />
      <Text style={styles.text}>{Number(trip.trip_luggage) || 0}</Text>
    </View>
  </View>
)

/** The request for a ride, which the driver accepts or refuses. */
export function RideRequestView({ title, request }: { title: string; request: Request }) {
  const { trip, userTripsCount } = request
  // A trip may come without `locations`. The empty record then leaves all three undefined, which
  // is why the uses below chain with `?.`.
  const { pickup_location, dropoff_location, way_points } = trip.locations ?? {}
  // The `!!` before `way_points?.length` and `trip.notes` matters: a bare 0 or an empty text would
  // otherwise be handed to React Native as a child outside a `Text`. The destination is withheld
  // by passing no `toAddress` at all.
  return (
    <RequestPopup
      title={title}
      question={request.question}
      foot={
        <>
          {request.showPrice && (
            <OfferedFare fare={trip.estimated_fare} mode={trip.payment_mode} walletId={trip.wallet_id} />
          )}
          <AnswerButtons {...request} />
        </>
      }
      line={<RiderLine {...request} />}
      booking={request.booking}
      figures={<RequestFigures {...request} />}
      facts={
        <>
          {request.showVehicle && (
            <View style={[styles.line, styles.vehicle]}>
              <Text style={styles.text}>
                {Strings.RideType} {request.vehicleType}
              </Text>
              {!!way_points?.length && (
                <Image source={Images.ic_multi_destination} aria-label="Several stops" style={styles.icon} />
              )}
            </View>
          )}
          {userTripsCount !== undefined && (
            <Text style={[styles.text, styles.padded]}>
              {Strings.formatString(Strings.UserHasCompleted, userTripsCount)}
            </Text>
          )}
        </>
      }
      places={
        <RequestPlaces pickup={pickup_location} path={request.path}>
          <TripAddressView
            fromAddress={pickup_location?.address}
            wayPoints={way_points}
            toAddress={request.showDestination ? dropoff_location?.address : undefined}
            textStyle={styles.address}
          />
        </RequestPlaces>
      }
    >
      {!!trip.notes && (
        <View style={styles.padded}>
          <ReadMore numberOfLines={2} style={styles.text}>
            {[Strings.Notes, trip.notes].join(': ')}
          </ReadMore>
        </View>
      )}
    </RequestPopup>
  )
}

/**
 * `vehicle` stands after `line` in the style array and overrides its `space-between`. The icon for
 * several stops thus follows the vehicle type at a small gap and does not move to the far edge.
 */
const styles = StyleSheet.create({
  line: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: SizeScale.size16,
  },
  vehicle: { justifyContent: 'flex-start', gap: SizeScale.size8 },
  padded: { paddingHorizontal: SizeScale.size16 },
  count: { flexDirection: 'row', alignItems: 'center', gap: SizeScale.size4 },
  icon: { width: 24, height: 24 },
  text: textStyle('medium', 16, Colors.BlackColor800),
  address: { color: Colors.Defaultblack, fontFamily: Fonts.name.semibold, fontSize: Fonts.size._20px },
})
