import type { ReactNode } from 'react'
import { Modal, Pressable, StyleSheet, View } from 'react-native'
import { CommonStyle } from '#/ui/CommonStyle'
import { motion } from '#/ui/motion'
import { useLatest } from '#/ui/useLatest'

type Props = {
  visible: boolean
  /** What it is about, read out as it opens. */
  label: string | undefined
  /** The edge that it is docked to and slides in from; in the middle without one. */
  edge?: 'top' | 'bottom'
  /** A touch beside the content, or a back press. The popup never closes by itself. */
  onTouchOutside?: () => void
  onDismiss?: () => void
  children: ReactNode
}

const moves = {
  top: { in: motion.fromTop, out: motion.toTop },
  bottom: { in: motion.fromBottom, out: motion.toBottom },
  middle: { in: motion.grow, out: undefined },
}

/** A window over the dimmed screen. It holds the back button for as long as it is shown. */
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
        {/* Takes the focus as the popup opens, so that no button stands out as if it were chosen. */}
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
