/*
 * Draws the parts that the reward screens share: cards, labelled values and rows of a history.
 * They keep no state and load nothing, so what they show comes from their props and the styles
 * below. PointsCard and TitledCard both start from the `card` style and put their own on top. A
 * screen can take `cardsStyle` as a whole or read a single value from it.
 */
import type { ReactNode } from 'react'
import {
  Image,
  type ImageSourcePropType,
  type StyleProp,
  StyleSheet,
  Text,
  View,
  type ViewStyle,
} from 'react-native'
import type { Numeric } from '#/config/codes/TripPricing'
import { Colors } from '#/config/look/Colors'
import { SizeScale } from '#/config/look/SizeScale'
import { type DateValue, formatDate } from '#/rules/dates'
import { Strings } from '#/strings/Strings'
import { MyCardView } from '#/ui/MyCardView'
import { mirrored } from '#/ui/mirrored'
import { textStyle } from '#/ui/textStyle'

type Points = {
  label: string
  points?: Numeric
  expiry?: DateValue
  picture: ImageSourcePropType
  /** A dark picture that fills the card, behind its texts. */
  backdrop?: ImageSourcePropType
}

/**
 * The backdrop comes first among the children, so the texts and the picture are drawn over it. Its
 * absolute position keeps it from taking room in the row, and the card's hidden overflow cuts it
 * at the round corners. Points that are null or undefined appear as 0.
 */
export function PointsCard({ label, points, expiry, picture, backdrop }: Points) {
  // Without a backdrop this is false, which React Native ignores in a list of styles. With one, it
  // stands last in each list, so white wins over the colour that `note` sets.
  const ink = backdrop !== undefined && styles.white
  return (
    <MyCardView style={[styles.card, styles.points, backdrop !== undefined && styles.dark]}>
      {backdrop !== undefined && (
        // The light part of the backdrop lies behind the picture.
        <Image source={backdrop} resizeMode="stretch" style={[styles.backdrop, mirrored()]} />
      )}
      <View role="group" aria-label={label} style={styles.texts}>
        <Text style={[styles.title, ink]}>{label}</Text>
        <Text style={[styles.number, ink]}>{points ?? 0}</Text>
        {!!expiry && (
          <Text style={[styles.note, ink]}>
            {Strings.formatString(Strings.expiry_on, formatDate(expiry, "DD MMM'YY", false))}
          </Text>
        )}
      </View>
      <Image source={picture} />
    </MyCardView>
  )
}

/**
 * The caller's style comes after `card`, so it wins where both set the same value.
 */
export const TitledCard = ({
  title,
  style,
  children,
}: {
  title: string
  style?: StyleProp<ViewStyle>
  children: ReactNode
}) => (
  <MyCardView style={[styles.card, style]}>
    <Text role="heading" aria-level={2} style={styles.heading}>
      {title.toUpperCase()}
    </Text>
    {children}
  </MyCardView>
)

/** A value beneath its label. */
export const Detail = ({ label, children }: { label: string; children: string }) => (
  <View style={styles.detail}>
    <Text style={styles.note}>{label}</Text>
    <Text style={styles.title}>{children}</Text>
  </View>
)

/**
 * `value` is drawn as it comes, so formatting is up to the caller: RedeemHistory passes a
 * formatted amount, Rewards the bare number of points. `children` follow the value at the end of
 * the row.
 */
type Entry = { title: string; date: DateValue; value?: Numeric; children?: ReactNode }

/** A row in the list of points won, or of points exchanged. */
export const EntryRow = ({ title, date, value, children }: Entry) => (
  <View style={styles.entry}>
    <View style={styles.texts}>
      <Text style={styles.title}>{title}</Text>
      <Text style={styles.note}>{formatDate(date, "h:mm A, DD MMM'YY", false)}</Text>
    </View>
    <Text style={styles.value}>{value}</Text>
    {children}
  </View>
)

/** The space around and between the cards of a screen. */
export const cardsStyle = { gap: SizeScale.size16, padding: SizeScale.size16 }

/**
 * `texts` takes the free width of its row, which moves the picture or the value to the end.
 * `backdrop` uses `start` and not `left`, so it follows the writing direction.
 */
const styles = StyleSheet.create({
  card: {
    gap: SizeScale.size12,
    padding: SizeScale.size16,
    overflow: 'hidden',
    borderRadius: SizeScale.size12,
    backgroundColor: Colors.Defaultwhite,
  },
  points: { flexDirection: 'row', alignItems: 'center' },
  dark: { backgroundColor: Colors.PrimaryColor700 },
  backdrop: { position: 'absolute', top: 0, start: 0, width: '100%', height: '100%' },
  white: { color: Colors.Defaultwhite },
  texts: { flex: 1, gap: 2, alignItems: 'flex-start' },
  detail: { gap: 2, alignItems: 'flex-start' },
  heading: textStyle('semibold', 14, Colors.BlackColor700),
  title: textStyle('medium', 16),
  number: textStyle('bold', 34),
  note: textStyle('regular', 14, Colors.BlackColor700),
  value: textStyle('semibold', 17),
  entry: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: SizeScale.size4,
    paddingVertical: SizeScale.size12,
    borderBottomWidth: SizeScale.size1,
    borderColor: Colors.BlackColor200,
  },
})
