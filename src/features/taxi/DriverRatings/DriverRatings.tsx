import { useCallback, useState } from 'react'
import { FlatList, Image, StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { store } from '#/core/store/store'
import { ServiceTypeMenu } from '#/jobs/ServiceTypeMenu/ServiceTypeMenu'
import { toNumber } from '#/live/fare/fareParts'
import { Strings } from '#/strings/Strings'
import { ReadMore } from '#/ui/ReadMore'
import { SectionTitle } from '#/ui/SectionTitle'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { EmptyNotice } from '#/ui/screen/NoDataView'
import { type Load, useLoaded } from '#/ui/screen/useLoaded'
import { WhenLoaded } from '#/ui/screen/WhenLoaded'
import { textStyle } from '#/ui/textStyle'
import { type DriverRating, type RatingSummary, ratingsApi } from './ratingsApi'

type Ratings = { summary?: RatingSummary; ratings: readonly DriverRating[] }

/** The driver's ratings for one service. As long as none is chosen, the server is not asked. */
function useRatingsOf(service_type: number | undefined) {
  const load = useCallback<Load<Ratings>>(
    (onSuccess, onError) => {
      if (service_type === undefined) return onSuccess({ ratings: [] })
      const query = { driver_id: store.getState().session.user?.id, service_type }
      ratingsApi.getDriverRatingApi(
        query,
        summary =>
          ratingsApi.getDriverRatingHistoryApi(query, ratings => onSuccess({ summary, ratings }), onError),
        onError,
      )
    },
    [service_type],
  )
  return useLoaded(load)
}

function RatingRow({ rate, rating, review }: DriverRating) {
  const stars = toNumber(rate) || toNumber(rating)
  return (
    <View role="listitem" style={styles.row}>
      <View role="img" aria-label={`${stars} / 5`} style={styles.line}>
        {[1, 2, 3, 4, 5].map(star => (
          <Image
            key={star}
            source={
              star <= stars ? Images.ic_TripCompletedSelectedStart : Images.ic_TripCompletedUnSelectedStart
            }
            style={styles.star}
          />
        ))}
      </View>
      <ReadMore numberOfLines={2} style={styles.text}>
        {[Strings.review, review || '--'].join(' : ')}
      </ReadMore>
    </View>
  )
}

const DriverRatingsUI = ({ summary, ratings }: Ratings) => (
  <>
    <View style={styles.summary}>
      <View style={styles.line}>
        <Image source={Images.ic_TripCompletedSelectedStart} />
        <Text style={styles.average}>{summary?.avg_rating ?? 0}</Text>
      </View>
      <Text style={styles.text}>
        {Strings.formatString(Strings.driverRatings, summary?.total_ratings ?? 0)}
      </Text>
    </View>
    <SectionTitle title={Strings.Ratings_Reviews} />
    {ratings.length === 0 ? (
      <EmptyNotice message={Strings.no_ratings_found} />
    ) : (
      <FlatList tabIndex={0} role="list" data={ratings} renderItem={({ item }) => <RatingRow {...item} />} />
    )}
  </>
)

/** How the customers of each of his services have rated the driver. */
export function DriverRatings() {
  const [serviceType, setServiceType] = useState<number>()
  const loaded = useRatingsOf(serviceType)
  const menu = { view: { render: () => <ServiceTypeMenu onServiceTypeChanged={setServiceType} /> } }
  return (
    <MainContainer header={{ ...backHeader(Strings.RatingsTitle), right: [menu] }}>
      <WhenLoaded loaded={loaded}>{ratings => <DriverRatingsUI {...ratings} />}</WhenLoaded>
    </MainContainer>
  )
}

const styles = StyleSheet.create({
  summary: { alignItems: 'center', gap: SizeScale.size4, padding: SizeScale.size24 },
  line: { flexDirection: 'row', alignItems: 'center', gap: SizeScale.size4 },
  average: textStyle('bold', 34),
  text: textStyle('regular', 16, Colors.BlackColor700),
  row: {
    gap: SizeScale.size8,
    padding: SizeScale.size16,
    borderBottomWidth: 1,
    borderColor: Colors.BlackColor200,
  },
  star: { width: 20, height: 20 },
})
