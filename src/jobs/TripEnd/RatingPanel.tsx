/*
 * Draws the stars, a hint and, from the first star on, a field for the review. It keeps no state:
 * each change goes out through a setter and shows only once the parent passes the new value back.
 */
import { StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { SizeScale } from '#/config/look/SizeScale'
import { Strings } from '#/strings/Strings'
import { CustomTextInput } from '#/ui/inputs/CustomTextInput'
import { StarRating } from './StarRating'

type Props = {
  /**
   * 0 stands for not rated yet and hides the review field.
   */
  rating: number
  /**
   * Held by the parent, so the text does not depend on the field being drawn.
   */
  review: string
  setRating: (rating: number) => void
  setReview: (review: string) => void
}

/** Stars for the customer. Once the driver has chosen some, he can write a review. */
export const RatingPanel = ({ rating, review, setRating, setReview }: Props) => (
  <View>
    <StarRating label={Strings.Taptoraterider} rating={rating} onChange={setRating} />
    <Text style={styles.hint}>{Strings.Taptoraterider}</Text>
    {rating > 0 && (
      <CustomTextInput
        multiline
        label={Strings.enterReview}
        value={review}
        autoCapitalize="sentences"
        onChangeText={setReview}
      />
    )}
  </View>
)

const styles = StyleSheet.create({
  hint: {
    marginBottom: SizeScale.size16,
    color: Colors.BlackColor700,
    fontFamily: Fonts.name.regular,
    fontSize: Fonts.size._16px,
    textAlign: 'center',
  },
})
