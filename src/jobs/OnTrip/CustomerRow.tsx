import type { ReactNode } from 'react'
import { Image, StyleSheet, Text, View } from 'react-native'
import { dialCall } from '#/actions/calls'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { VerifiedBadge } from '#/jobs/VerifiedBadge'
import { Strings } from '#/strings/Strings'
import { ImageButton } from '#/ui/buttons/ImageButton'
import { MyNetworkImage } from '#/ui/MyNetworkImage'
import { textStyle } from '#/ui/textStyle'

type Props = {
  /** Shows grey shapes in the customer's place until it is known who he is. */
  isLoading: boolean
  name: string
  /** The badge behind the name: whether the customer's identity has been checked. Without a value there is no badge. */
  isVerified?: boolean
  /** The address of the customer's photo. Empty for a default picture; absent for a customer without an account. */
  photo?: string
  rating?: number
  /** The customer's phone number. If it is empty, there is no call button. */
  number: string
  /** Calls the number in another way than by the phone's own dialler. */
  call?: (number: string) => void
  /** Lines above and beneath the name. */
  above?: ReactNode
  beneath?: ReactNode
}

const Placeholder = () => (
  <View aria-busy style={styles.row}>
    <View style={[styles.photo, styles.grey]} />
    <View style={[styles.bar, styles.grey]} />
    <View style={[styles.call, styles.grey]} />
  </View>
)

function Photo({ photo, rating }: Pick<Props, 'photo' | 'rating'>) {
  return (
    <View>
      {photo ? (
        <MyNetworkImage source={{ uri: photo }} style={styles.photo} />
      ) : (
        <Image source={Images.ic_default_user_image} style={styles.photo} />
      )}
      {rating !== undefined && (
        <View style={styles.rating}>
          <Image source={Images.ic_TripCompletedSelectedStart} style={styles.star} />
          <Text style={styles.ratingText}>{rating.toFixed(1)}</Text>
        </View>
      )}
    </View>
  )
}

/** The customer, and the button to call him. */
export function CustomerRow({
  isLoading,
  name,
  isVerified,
  photo,
  rating,
  number,
  call = dialCall,
  above,
  beneath,
}: Props) {
  if (isLoading) return <Placeholder />
  return (
    <View style={styles.row}>
      {photo !== undefined && <Photo photo={photo} rating={rating} />}
      <View style={styles.middle}>
        {above}
        <View style={styles.nameRow}>
          <Text numberOfLines={1} style={styles.name}>
            {name}
          </Text>
          {isVerified !== undefined && <VerifiedBadge isVerified={isVerified} />}
        </View>
        {beneath}
      </View>
      {!!number && (
        <ImageButton
          aria-label={Strings.CallTitle}
          source={Images.ic_CallDefaultImage}
          style={styles.callIcon}
          containerStyle={styles.call}
          onPress={() => call(number)}
        />
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  row: {
    // Leaves room for a line that loads later.
    minHeight: 82,
    flexDirection: 'row',
    alignItems: 'center',
    gap: SizeScale.size12,
    paddingHorizontal: SizeScale.size16,
    paddingVertical: SizeScale.size8,
  },
  grey: { backgroundColor: Colors.BlackColor200 },
  photo: { width: 52, height: 52, borderRadius: 26 },
  bar: { flex: 1, height: 20, borderRadius: 10 },
  rating: {
    position: 'absolute',
    bottom: -8,
    alignSelf: 'center',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 2,
    paddingHorizontal: 6,
    borderRadius: 10,
    backgroundColor: Colors.Defaultwhite,
    boxShadow: '0 1px 3px rgba(0, 0, 0, 0.3)',
  },
  star: { width: 12, height: 12 },
  ratingText: { color: Colors.BlackColor900, fontFamily: Fonts.name.semibold, fontSize: Fonts.size._13px },
  middle: { flex: 1, gap: 2 },
  nameRow: { flexDirection: 'row', alignItems: 'center', gap: SizeScale.size4 },
  name: {
    flexShrink: 1,
    ...textStyle('bold', 22),
  },
  call: { width: 56, height: 56, borderRadius: 28 },
  callIcon: { width: 56, height: 56 },
})
