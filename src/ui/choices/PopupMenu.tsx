import { useRef, useState } from 'react'
import { Image, type ImageSourcePropType, Modal, Pressable, StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { textStyle } from '#/ui/textStyle'

type Option = { title: string; icon: ImageSourcePropType; onPress: () => void }

type Props = { label: string; icon: ImageSourcePropType; options: readonly Option[] }

const OPTION_HEIGHT = 48

/** An icon at the end of a row that opens a small menu in its place. */
export function PopupMenu({ label, icon, options }: Props) {
  const trigger = useRef<View>(null)
  const [top, setTop] = useState<number>()
  const close = () => setTop(undefined)
  return (
    <>
      <Pressable
        ref={trigger}
        role="button"
        aria-label={label}
        aria-expanded={top !== undefined}
        style={styles.trigger}
        onPress={() => trigger.current?.measureInWindow((_x, y) => setTop(y))}
      >
        <Image source={icon} style={styles.icon} />
      </Pressable>
      {top !== undefined && (
        <Modal visible transparent aria-label={label} onRequestClose={close}>
          <Pressable aria-hidden tabIndex={-1} style={StyleSheet.absoluteFill} onPress={close} />
          {/* It gives way, so that the menu of the lowest row stays on the screen. */}
          <View style={[styles.above, { height: top }]} />
          <View role="menu" style={styles.menu}>
            {options.map(option => (
              <Pressable
                key={option.title}
                role="menuitem"
                style={styles.option}
                onPress={() => {
                  close()
                  option.onPress()
                }}
              >
                <Image source={option.icon} style={styles.icon} />
                <Text style={styles.title}>{option.title}</Text>
              </Pressable>
            ))}
          </View>
        </Modal>
      )}
    </>
  )
}

const styles = StyleSheet.create({
  trigger: { width: 40, height: 40, alignItems: 'center', justifyContent: 'center' },
  icon: { width: 24, height: 24, tintColor: Colors.BlackColor800 },
  above: { flexShrink: 1, pointerEvents: 'none' },
  menu: {
    alignSelf: 'flex-end',
    marginEnd: 16,
    borderRadius: 4,
    backgroundColor: Colors.Defaultwhite,
    boxShadow: '0 2px 8px rgba(0, 0, 0, 0.3)',
  },
  option: { height: OPTION_HEIGHT, flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: 16 },
  title: textStyle('regular', 16),
})
