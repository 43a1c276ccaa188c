import { type ReactNode, useRef, useState } from 'react'
import { Modal, Pressable, type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { SizeScale } from '#/config/look/SizeScale'
import { Strings } from '#/strings/Strings'
import { placeUnder } from './placeUnder'

type Props = {
  text: string
  visible: boolean
  /** Called after any touch or a press on the back button. */
  onClose: () => void
  /** Puts the text below the element and not above it, if there is room. */
  isBelow?: boolean
  /** The style of the view around the element. */
  style?: StyleProp<ViewStyle>
  /** The element to be explained. */
  children: ReactNode
}

type Place = { x: number; y: number; width: number; height: number; room: number }

/** The width of the bright margin around the element, so that nothing at its corners is cut off. */
const RIM = SizeScale.size10

/**
 * Explains an element that the driver sees for the first time. The rest of the screen is dimmed, and touches do not reach
 * anything beneath.
 */
export function Tooltip({ text, visible, onClose, isBelow, style, children }: Props) {
  const element = useRef<View>(null)
  const cover = useRef<View>(null)
  const [place, setPlace] = useState<Place>()
  const [bubbleHeight, setBubbleHeight] = useState(0)

  const measure = () =>
    placeUnder(cover.current, element.current, (found, room) => setPlace({ ...found, room: room.height }))

  /** On a phone held sideways there may be room for the text on one side only. */
  function topIn({ y, height, room }: Place): number {
    const [above, below] = [y - 2 * RIM - bubbleHeight, y + height + 2 * RIM]
    const lowest = room - bubbleHeight
    const sides = isBelow ? [below, above] : [above, below]
    return sides.find(top => top >= 0 && top <= lowest) ?? lowest
  }

  return (
    <>
      <View ref={element} style={style} onLayout={measure}>
        {children}
      </View>
      <Modal visible={visible} transparent animationType="fade" aria-label={text} onRequestClose={onClose}>
        <Pressable
          ref={cover}
          aria-hidden
          tabIndex={-1}
          style={styles.cover}
          onLayout={measure}
          onPress={onClose}
        >
          {place && (
            <View
              testID="light"
              style={[
                styles.hole,
                { width: place.width + 2 * RIM, height: place.height + 2 * RIM },
                { transform: [{ translateX: place.x - RIM }, { translateY: place.y - RIM }] },
              ]}
            />
          )}
        </Pressable>
        {place && (
          // With `tabIndex`, this view gets the focus. Otherwise the button would, and look as if it were chosen.
          <View
            tabIndex={0}
            style={[styles.bubble, { top: topIn(place), opacity: Number(bubbleHeight > 0) }]}
            onLayout={event => setBubbleHeight(event.nativeEvent.layout.height)}
          >
            <Text style={styles.text}>{text}</Text>
            <Pressable role="button" style={styles.button} onPress={onClose}>
              <Text style={styles.buttonTitle}>{Strings.btnOkay}</Text>
            </Pressable>
          </View>
        )}
      </Modal>
    </>
  )
}

const styles = StyleSheet.create({
  cover: { position: 'absolute', top: 0, bottom: 0, start: 0, end: 0, overflow: 'hidden' },
  hole: {
    position: 'absolute',
    top: 0,
    left: 0,
    borderRadius: SizeScale.size16,
    boxShadow: '0 0 0 2000px #06143999',
  },
  bubble: {
    position: 'absolute',
    start: SizeScale.size16,
    end: SizeScale.size16,
    maxWidth: 560,
    marginHorizontal: 'auto',
    flexDirection: 'row',
    alignItems: 'center',
    paddingStart: SizeScale.size16,
    borderRadius: SizeScale.size12,
    backgroundColor: Colors.Defaultwhite,
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
  text: {
    flex: 1,
    paddingVertical: SizeScale.size16,
    color: Colors.BlackColor900,
    fontFamily: Fonts.name.medium,
    fontSize: Fonts.size._16px,
  },
  button: { minHeight: 48, justifyContent: 'center', paddingHorizontal: SizeScale.size16 },
  buttonTitle: { color: Colors.PrimaryColor700, fontFamily: Fonts.name.bold, fontSize: Fonts.size._16px },
})
