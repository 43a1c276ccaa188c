import { StyleSheet, Text, View } from 'react-native'
import { TRIP_TYPE_FOOD_DELIVERY } from '#/config/codes/Constants'
import { Colors } from '#/config/look/Colors'
import { SizeScale } from '#/config/look/SizeScale'
import { touchable } from '#/config/look/sizes'
import { Strings } from '#/strings/Strings'
import { Clickable } from '#/ui/buttons/Clickable'
import { textStyle } from '#/ui/textStyle'
import {
  LOW_BALANCE,
  NOT_CHECKED,
  OUT_OF_AREA,
  type ServiceEligibilityError,
} from './ServiceEligibilityError'

type Props = {
  item: ServiceEligibilityError
  serviceType: number
  onSelected: (error: ServiceEligibilityError) => void
}

/** The title of the button with which the driver can solve the problem himself, if he can. */
function getAction({ id }: ServiceEligibilityError, serviceType: number): string | undefined {
  if (id === NOT_CHECKED) return Strings.retry.toUpperCase()
  if (serviceType === TRIP_TYPE_FOOD_DELIVERY || id === OUT_OF_AREA) return undefined
  return id === LOW_BALANCE ? Strings.btnRecahrgeNow : Strings.subscribe_now
}

/** One reason that keeps the driver from a service. */
export function ServiceErrorRow({ item, serviceType, onSelected }: Props) {
  const action = getAction(item, serviceType)
  return (
    <View style={styles.row}>
      <View style={styles.texts}>
        <Text style={styles.title}>{item.message}</Text>
        {!!item.description && <Text style={styles.description}>{item.description}</Text>}
      </View>
      {action && (
        <Clickable style={styles.action} onPress={() => onSelected(item)}>
          <Text style={styles.actionTitle}>{action}</Text>
        </Clickable>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  // If the button would leave only a narrow column for the texts, it wraps to a line below them.
  row: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'flex-end',
    gap: SizeScale.size12,
    paddingTop: SizeScale.size12,
  },
  texts: { flexGrow: 1, flexShrink: 1, flexBasis: SizeScale.size200 },
  title: textStyle('semibold', 15),
  description: { ...textStyle('regular', 14, Colors.BlackColor600), marginTop: SizeScale.size2 },
  action: {
    minHeight: touchable(48),
    justifyContent: 'center',
    paddingHorizontal: SizeScale.size12,
    backgroundColor: Colors.PrimaryColor500With10,
  },
  actionTitle: textStyle('bold', 14, Colors.PrimaryColor700),
})
