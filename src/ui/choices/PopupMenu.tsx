/*
 * Opens a menu in a modal next to the button that was pressed. Opening the modal lays out a cover
 * over the screen, whose layout event starts `measure`; this compares the button with the room on
 * the cover and stores the place. Until the first place is known the menu is drawn but
 * transparent. Pressing the cover, the system's request to close, or an entry closes it.
 */
import { type ReactNode, useRef, useState } from 'react'
import {
  I18nManager,
  Image,
  type ImageSourcePropType,
  Modal,
  Pressable,
  type StyleProp,
  StyleSheet,
  Text,
  View,
  type ViewStyle,
} from 'react-native'
import { Colors } from '#/config/look/Colors'
import { placeUnder } from '#/ui/dialogs/placeUnder'
import { textStyle } from '#/ui/textStyle'

/**
 * The title is also the React key, so no two entries of a menu may share one.
 */
type Entry = { title: string; icon?: ImageSourcePropType; onSelect: () => void }

export type PopupMenuProps = {
  /** The name of the button and its menu, for screen readers. */
  label: string
  entries: readonly Entry[]
  /** The style of the button. */
  style?: StyleProp<ViewStyle>
  children: ReactNode
}

/**
 * Used both for the style of an entry and for calculating the menu's height, so the two cannot
 * differ. Padding or gaps in the menu would have to be added to the calculation.
 */
const ENTRY_HEIGHT = 48

/** A button that opens a short menu below it, or above it if there is no room below. */
export function PopupMenu({ label, entries, style, children }: PopupMenuProps) {
  const control = useRef<View>(null)
  const cover = useRef<View>(null)
  const [isOpen, setIsOpen] = useState(false)
  // Only one of `start` and `end` is set, so the menu keeps its own width.
  const [place, setPlace] = useState<{ top: number; start?: number; end?: number }>()
  const close = () => setIsOpen(false)

  const measure = () =>
    placeUnder(cover.current, control.current, ({ x, y, width, height }, room) => {
      // Calculated rather than measured: three entries give 144. With a button at y 700, 40 high,
      // in a room of 800, the menu would reach 740 + 144 = 884, so it goes above, at 700 - 144 =
      // 556.
      const menuHeight = entries.length * ENTRY_HEIGHT
      const below = y + height
      // The distances from the button to both edges. With x 300 and width 40 in a room of 360 they
      // are 300 and 20, so from left to right the menu is tied to the end, 20 from the edge.
      const [left, right] = [x, room.width - x - width]
      // From right to left, `start` is the right edge, so the two distances change places.
      const [start, end] = I18nManager.getConstants().isRTL ? [right, left] : [left, right]
      setPlace({
        top: below + menuHeight > room.height ? y - menuHeight : below,
        // From a button at the edge the menu opens towards the middle.
        ...(start < end ? { start } : { end }),
      })
    })

  return (
    <>
      <Pressable
        ref={control}
        role="button"
        aria-label={label}
        aria-expanded={isOpen}
        style={style}
        onPress={() => setIsOpen(true)}
      >
        {children}
      </Pressable>
      <Modal visible={isOpen} transparent aria-label={label} onRequestClose={close}>
        <Pressable
          ref={cover}
          aria-hidden
          tabIndex={-1}
          style={styles.cover}
          onLayout={measure}
          onPress={close}
        />
        <View role="menu" aria-label={label} tabIndex={0} style={[styles.menu, place ?? styles.unplaced]}>
          {entries.map(({ title, icon, onSelect }) => (
            <Pressable
              key={title}
              role="menuitem"
              style={styles.entry}
              onPress={() => {
                // Closing is requested first, so the menu closes whatever the entry's action does
                // next.
                close()
                onSelect()
              }}
            >
              {icon && <Image source={icon} resizeMode="contain" style={styles.icon} />}
              <Text style={styles.title}>{title}</Text>
            </Pressable>
          ))}
        </View>
      </Modal>
    </>
  )
}

const styles = StyleSheet.create({
  cover: { position: 'absolute', top: 0, bottom: 0, start: 0, end: 0 },
  menu: {
    position: 'absolute',
    minWidth: 150,
    borderRadius: 8,
    backgroundColor: Colors.Defaultwhite,
    boxShadow: '0 2px 10px rgba(0, 0, 0, 0.3)',
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
  unplaced: { opacity: 0 },
  entry: { height: ENTRY_HEIGHT, flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: 16 },
  icon: { width: 20, height: 20 },
  title: textStyle('regular', 16),
})
