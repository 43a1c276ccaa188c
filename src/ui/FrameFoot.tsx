import type { ReactNode } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { SizeScale } from '#/config/look/SizeScale'
import { Strings } from '#/strings/Strings'
import { Button } from './buttons/Button'
import { textStyle } from './textStyle'

type Props = {
  /** Opens the page in a window of its own. */
  onOpen: () => void
  /** The page is in a window already. */
  isInWindow?: boolean
  /** A further button. */
  children?: ReactNode
}

/**
 * The foot of a screen that shows a foreign page. Some sites refuse to be shown inside another page, and the application
 * cannot find out whether one did. It is low, or on one line where there is room, because the page needs the height.
 */
export const FrameFoot = ({ onOpen, isInWindow, children }: Props) => (
  <View style={styles.foot}>
    {!isInWindow && <Text style={styles.hint}>{Strings.page_stays_empty}</Text>}
    <View style={styles.buttons}>
      {children}
      <FootButton title={Strings.open_in_window} onPress={onOpen} />
    </View>
  </View>
)

export const FootButton = (props: { title: string; onPress: () => void }) => (
  <Button bordered style={styles.button} buttonTextStyle={styles.title} {...props} />
)

const styles = StyleSheet.create({
  foot: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: SizeScale.size8,
    paddingHorizontal: SizeScale.size16,
    paddingVertical: SizeScale.size8,
    borderTopWidth: 1,
    borderColor: Colors.BlackColor200,
  },
  hint: { ...textStyle('regular', 14, Colors.BlackColor700), flexGrow: 1, flexShrink: 1, flexBasis: 240 },
  buttons: { flexDirection: 'row', gap: SizeScale.size8, flexGrow: 1, flexShrink: 1, flexBasis: 300 },
  button: { flex: 1 },
  title: { fontSize: Fonts.size._14px },
})
