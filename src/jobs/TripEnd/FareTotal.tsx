import { StyleSheet, Text, View } from 'react-native'
import type { FareBreakdown } from '#/config/codes/FareBreakdown'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { NavigationService } from '#/core/navigation/NavigationService'
import { formatAmount } from '#/rules/amounts'
import { Strings } from '#/strings/Strings'
import { ImageButton } from '#/ui/buttons/ImageButton'
import { Spinner } from '#/ui/Spinner'
import { textStyle } from '#/ui/textStyle'

/** What a job has cost, and a button that shows the parts of the fare. */
export const FareTotal = ({ fare }: { fare: FareBreakdown }) => (
  <View role="group" aria-label={Strings.FareCash} style={styles.card}>
    <Text style={styles.amount}>{formatAmount(fare.totalAmount)}</Text>
    <ImageButton
      aria-label={Strings.FareBreakdown}
      source={Images.ic_InfoTokenBlueIcon}
      style={styles.info}
      containerStyle={styles.infoTouch}
      onPress={() => NavigationService.navigate('FareBreakdownView', fare)}
    />
  </View>
)

/** Takes the room of the total and of the way of payment, so that nothing moves when they are known. */
export const FareToCome = () => (
  <View aria-busy style={styles.toCome}>
    <View style={styles.card}>
      <Text style={styles.amount}>{BLANK}</Text>
      <Spinner size="large" color={Colors.PrimaryColor500} />
    </View>
    <Text style={styles.payment}>{BLANK}</Text>
  </View>
)

/** As high as a line of text. */
const BLANK = '\u00a0'

const styles = StyleSheet.create({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    padding: SizeScale.size16,
    borderRadius: SizeScale.size12,
    backgroundColor: Colors.BlackColor100,
  },
  toCome: { gap: SizeScale.size16 },
  payment: textStyle('medium', 17),
  amount: {
    flexShrink: 1,
    ...textStyle('bold', 28, Colors.Defaultblack),
    fontSize: SizeScale.size40,
    // A large amount takes two lines.
    textAlign: 'center',
  },
  info: { width: 24, height: 24 },
  infoTouch: { padding: SizeScale.size12 },
})
