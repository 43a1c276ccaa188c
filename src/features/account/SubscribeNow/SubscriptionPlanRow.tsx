/*
 * Draws one plan as a card that acts as a radio button: title and price, rides and duration, the
 * commission, and a warning if the plan renews itself. It keeps no state. The list tells it
 * whether it is selected and hears of each press, which is what keeps the choice to a single plan.
 */
import { Image, StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { commissionSentence, durationText, hasLimitedDays, ridesText } from '#/features/account/planRules'
import { formatAmount } from '#/rules/amounts'
import { Strings } from '#/strings/Strings'
import { Clickable } from '#/ui/buttons/Clickable'
import { textStyle } from '#/ui/textStyle'
import type { PlanOffer } from './useSubscribeNow'

type Props = PlanOffer & { isSelected: boolean; onPress: () => void }

const Perk = ({ text }: { text: string }) => (
  <View style={styles.line}>
    <Image source={Images.ic_CheckMarkBlueIcon} resizeMode="contain" style={styles.tick} />
    <Text style={styles.text}>{text}</Text>
  </View>
)

/**
 * The price is left out if it is zero, missing or not a number: '0.00' becomes 0 and is hidden,
 * while '9.50' becomes 9.5 and is shown. The renewal line needs a limited number of days as well
 * as `auto_renew`, since it names the days after which the plan renews.
 */
export function SubscriptionPlanRow({ plan, commission, isSelected, onPress }: Props) {
  // An array used inside another style array below. React Native flattens both, skips `false`, and
  // lets later styles win, so the selected colour must come after the plain heading.
  const heading = [styles.heading, isSelected && styles.selectedHeading]
  return (
    <Clickable
      role="radio"
      aria-checked={isSelected}
      style={[styles.card, isSelected && styles.selectedCard]}
      onPress={onPress}
    >
      <View style={styles.line}>
        <Text style={[heading, styles.title]}>{plan.commission_title}</Text>
        {!!Number(plan.plan_price) && <Text style={heading}>{formatAmount(plan.plan_price)}</Text>}
      </View>
      <Perk text={ridesText(plan)} />
      <Perk text={durationText(plan)} />
      <Text style={styles.text}>{commissionSentence(plan, commission)}</Text>
      {!!plan.auto_renew && hasLimitedDays(plan) && (
        <Text style={styles.renewal}>
          {Strings.formatString(Strings.autoRenewMsg, plan.duration_in_days ?? 0)}
        </Text>
      )}
      {isSelected && <Image source={Images.ic_SelectServiceCheckIcon} style={styles.badge} />}
    </Clickable>
  )
}

/**
 * The border is equally wide in both states and only changes its colour, so selecting a card does
 * not shift its content. The badge hangs over the corner by its negative offsets.
 */
const styles = StyleSheet.create({
  card: {
    gap: SizeScale.size8,
    padding: SizeScale.size16,
    borderWidth: 2,
    borderRadius: SizeScale.size8,
    borderColor: Colors.BlackColor200,
  },
  selectedCard: { borderColor: Colors.PrimaryColor700 },
  line: { flexDirection: 'row', alignItems: 'center', gap: SizeScale.size8 },
  heading: textStyle('bold', 19),
  selectedHeading: { color: Colors.PrimaryColor700 },
  title: { flex: 1 },
  tick: { width: 16, height: 16 },
  text: textStyle('regular', 14, Colors.BlackColor800),
  renewal: textStyle('bold', 14, Colors.RedColor900),
  badge: { position: 'absolute', top: -10, end: -10, width: 24, height: 24 },
})
