import type { ReactNode } from 'react'
import { Modal, Pressable, StyleSheet, View } from 'react-native'
import { CommonStyle } from '#/ui/CommonStyle'
import { motion } from '#/ui/motion'
import { useLatest } from '#/ui/useLatest'

type Props = {
  visible: boolean
  /** The name of the popup. Screen readers say it when the popup opens. */
  label: string | undefined
  /** The edge from which it slides in and at which it stays. If absent, it opens in the middle. */
  edge?: 'top' | 'bottom'
  /** Called after a touch outside the content or a press on the back button. The popup does not close by itself. */
  onTouchOutside?: () => void
  onDismiss?: () => void
  children: ReactNode
}

const moves = {
  top: { in: motion.fromTop, out: motion.toTop },
  bottom: { in: motion.fromBottom, out: motion.toBottom },
  middle: { in: motion.grow, out: undefined },
}

/** A window over the dimmed screen. While it shows, it gets the presses on the back button. */
export function Popup({ visible, label, edge, onTouchOutside, onDismiss, children }: Props) {
  const touchOutside = useLatest(visible ? onTouchOutside : undefined)
  const move = moves[edge ?? 'middle']
  return (
    <Modal
      visible={visible}
      transparent
      statusBarTranslucent
      animationType="fade"
      aria-label={label}
      onRequestClose={touchOutside}
      onDismiss={onDismiss}
    >
      <View style={[styles.screen, styles[edge ?? 'middle']]}>
        <Pressable aria-hidden tabIndex={-1} style={styles.overlay} onPress={touchOutside} />
        {/* `tabIndex` gives this view the focus. Otherwise the first button would get it, and look as if it were chosen. */}
        <View
          tabIndex={0}
          style={[styles.content, edge && CommonStyle.columnStyle, visible ? move.in : move.out]}
        >
          {children}
        </View>
      </View>
    </Modal>
  )
}

const styles = StyleSheet.create({
  screen: { flex: 1, overflow: 'hidden' },
  top: { justifyContent: 'flex-start' },
  middle: { alignItems: 'center', justifyContent: 'center' },
  bottom: { justifyContent: 'flex-end' },
  overlay: { position: 'absolute', top: 0, bottom: 0, start: 0, end: 0, backgroundColor: '#06143980' },
  content: { maxHeight: '100%', outlineStyle: 'solid', outlineWidth: 0 },
})
