/*
 * Draws the stars as a radio group and reports the number of the one touched. The parent holds the
 * rating, so the picture changes only when the new value comes back.
 */
import { Image, StyleSheet, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { Clickable } from '#/ui/buttons/Clickable'

/**
 * With a rating of 3, stars 1 to 3 are drawn as selected and 4 and 5 are tinted, but only star 3
 * is the checked radio. At 0 none is. Touches report 1 to 5, so a rating cannot be taken back to 0
 * here.
 */
type Props = { label: string; rating: number; onChange: (rating: number) => void }

/** Five stars to choose from by one touch. */
export const StarRating = ({ label, rating, onChange }: Props) => (
  <View role="radiogroup" aria-label={label} style={styles.stars}>
    {[1, 2, 3, 4, 5].map(stars => (
      <Clickable
        key={stars}
        role="radio"
        aria-label={String(stars)}
        aria-checked={stars === rating}
        onDoublePressDelay={50}
        style={styles.touch}
        onPress={() => onChange(stars)}
      >
        <Image
          source={
            stars <= rating ? Images.ic_TripCompletedSelectedStart : Images.ic_TripCompletedUnSelectedStart
          }
          style={[styles.star, stars > rating && styles.unchosen]}
        />
      </Clickable>
    ))}
  </View>
)

const styles = StyleSheet.create({
  stars: { flexDirection: 'row', justifyContent: 'center' },
  touch: { padding: SizeScale.size8 },
  star: { width: SizeScale.size44, height: SizeScale.size44 },
  // The picture's own grey can hardly be seen on white.
  unchosen: { tintColor: Colors.BlackColor500 },
})
