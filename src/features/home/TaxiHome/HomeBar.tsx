import { StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { SizeScale } from '#/config/look/SizeScale'
import { Clickable } from '#/ui/buttons/Clickable'
import { textStyle } from '#/ui/textStyle'

type Props = {
  text: string
  action: string
  /** Called when the driver presses the text. */
  onPress: () => void
  /** Called when he presses the action, if that does something else. */
  onAction?: () => void
}

/** A line over the map about the driver's queue or his destination, with a button at its end. */
export function HomeBar({ text, action, onPress, onAction }: Props) {
  const actionText = <Text style={styles.action}>{action}</Text>
  return (
    <View style={styles.bar}>
      <Clickable checkInternet style={styles.main} onPress={onPress}>
        <Text numberOfLines={2} style={styles.text}>
          {text}
        </Text>
        {!onAction && actionText}
      </Clickable>
      {onAction && (
        <Clickable checkInternet style={styles.end} onPress={onAction}>
          {actionText}
        </Clickable>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  bar: {
    minHeight: 48,
    flexDirection: 'row',
    borderBottomWidth: 1,
    borderBottomColor: Colors.BlackColor200,
    backgroundColor: Colors.Defaultwhite,
  },
  main: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: SizeScale.size12,
    paddingHorizontal: SizeScale.size16,
  },
  text: { ...textStyle('semibold', 16), flexShrink: 1 },
  end: { justifyContent: 'center', paddingHorizontal: SizeScale.size16 },
  action: textStyle('bold', 16, Colors.PrimaryColor700),
})
