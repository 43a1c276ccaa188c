import { Image, StyleSheet, Text } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { Clickable } from '#/ui/buttons/Clickable'
import { textStyle } from '#/ui/textStyle'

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

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: SizeScale.size56,
    paddingHorizontal: SizeScale.size16,
    gap: SizeScale.size12,
    borderBottomWidth: 1,
    borderColor: Colors.BlackColor200,
  },
  title: {
    flex: 1,
    ...textStyle('regular', 18, Colors.Defaultblack),
  },
  mark: { width: 24, height: 24 },
})
