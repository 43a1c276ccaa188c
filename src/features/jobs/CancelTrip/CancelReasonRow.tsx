/*
 * Draws one reason of a list as a row that acts as a radio button, with a check mark when
 * selected. It keeps no choice itself: the caller changes selected in answer to onPress.
 */
import { Image, StyleSheet, Text } from 'react-native'
import { Colors } from '#/config/Colors'
import { Fonts } from '#/config/Fonts'
import { Images } from '#/config/Images'
import { SizeScale } from '#/config/SizeScale'
import { Clickable } from '#/ui/Clickable'

type Props = { title: string; selected: boolean; onPress: () => void }

export const CancelReasonRow = ({ title, selected, onPress }: Props) => (
  <Clickable
    role="radio"
    aria-checked={selected}
    onDoublePressDelay={50}
    style={styles.row}
    onPress={onPress}
  >
    <Text style={styles.title}>{title}</Text>
    {selected && <Image source={Images.ic_CheckmarkBlackIcon} style={styles.mark} />}
  </Clickable>
)

/**
 * minHeight lets the row grow when a long title wraps. 'start' follows the writing direction, but
 * React Native's types don't know it, hence the cast.
 */
const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: SizeScale.size56,
    paddingHorizontal: SizeScale.size24,
    gap: SizeScale.size12,
    borderBottomWidth: 1,
    borderColor: Colors.BlackColor200,
  },
  title: {
    flex: 1,
    color: Colors.Defaultblack,
    fontFamily: Fonts.name.regular,
    fontSize: Fonts.size._18px,
    textAlign: 'start' as 'auto',
  },
  mark: { width: 24, height: 24 },
})
