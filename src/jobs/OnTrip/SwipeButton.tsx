import { type KeyboardEvent, type MouseEvent, useState } from 'react'
import {
  Animated,
  I18nManager,
  type LayoutChangeEvent,
  type NativeTouchEvent,
  PanResponder,
  StyleSheet,
  Text,
  View,
  type ViewProps,
  type ViewStyle,
} from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { PHONES_EDGE } from '#/platform/swipes'
import { HURRY, isMeant, isTap } from '#/platform/taps'
import { usePressGuard } from '#/ui/buttons/usePressGuard'
import { mirrored } from '#/ui/mirrored'
import { useLatest } from '#/ui/useLatest'

type Props = { title: string; color: string; disabled: boolean; onSwipe: () => void }

const THUMB = SizeScale.size50

/** The width in which the longest titles still have room. */
const LEAST_WIDTH = 360

/** The share of the track that the driver must swipe before he lets go. */
const ENOUGH = 0.7

/** Milliseconds after which the thumb is back for the next swipe. */
const RESET_DELAY = 10

/** The thumb moves as far as the driver's finger, and slides back if he lets go too early. */
function createSwipe(onSuccess: () => void) {
  const direction = I18nManager.getConstants().isRTL ? -1 : 1
  const offset = new Animated.Value(0)
  // Until the width of the track is known, no swipe is long enough.
  let track = Number.POSITIVE_INFINITY
  let finger: NativeTouchEvent | undefined
  let travelled = 0
  const slideBack = () =>
    Animated.timing(offset, { toValue: 0, duration: 200, useNativeDriver: false }).start()

  const { panHandlers } = PanResponder.create({
    onStartShouldSetPanResponder: () => true,
    onMoveShouldSetPanResponder: () => true,
    onPanResponderTerminationRequest: () => false,
    onPanResponderGrant({ nativeEvent }) {
      finger = nativeEvent.changedTouches[0]
      travelled = 0
    },
    onPanResponderMove({ nativeEvent }) {
      // Only the finger that began the swipe counts: another one may rest on the map.
      const now = nativeEvent.touches.find(({ identifier }) => identifier === finger?.identifier)
      if (!now || !finger) return
      travelled = Math.min(Math.max((now.pageX - finger.pageX) * direction, 0), track)
      offset.setValue(travelled * direction)
    },
    onPanResponderTerminate: slideBack,
    onPanResponderRelease() {
      if (travelled <= ENOUGH * track || !finger || !isMeant(finger)) return slideBack()
      onSuccess()
      setTimeout(() => offset.setValue(0), RESET_DELAY)
    },
  })
  return {
    offset,
    panHandlers,
    measure(length: number): void {
      track = Math.max(length, 1)
    },
  }
}

/** Lets a keyboard or a screen reader press the button. A tap of a finger has no effect. */
const pressWithoutFinger = (press: () => void) => ({
  onClick(event: MouseEvent) {
    if (!isTap(event.nativeEvent)) press()
  },
  onKeyDown(event: KeyboardEvent) {
    if (event.repeat || !(event.key === 'Enter' || event.key === ' ')) return
    event.preventDefault()
    press()
  },
})

/** A button that the driver swipes from side to side, so that a bump in the road cannot press it. */
export function SwipeButton({ title, color, disabled, onSwipe }: Props) {
  // Ignores a second swipe for a moment, because the next step appears in the same place.
  const { isGuarded, press } = usePressGuard({ onPress: onSwipe, onDoublePressDelay: HURRY })
  const confirm = useLatest(disabled ? undefined : press)
  const [swipe] = useState(() => createSwipe(confirm))
  // On a small phone, or one held sideways, long titles need smaller letters.
  const [isNarrow, setIsNarrow] = useState(false)
  const onLayout = ({ nativeEvent: { layout } }: LayoutChangeEvent) => {
    swipe.measure(layout.width - PHONES_EDGE - THUMB)
    setIsNarrow(layout.width < LEAST_WIDTH)
  }
  const keys = { tabIndex: 0, ...pressWithoutFinger(confirm) } as ViewProps
  return (
    <View
      role="button"
      aria-label={title}
      aria-disabled={disabled || isGuarded}
      style={[styles.rail, { backgroundColor: color }, disabled && styles.disabled]}
      onLayout={onLayout}
      {...(!disabled && { ...swipe.panHandlers, ...keys })}
    >
      <Text numberOfLines={isNarrow ? 3 : 2} style={[styles.title, isNarrow && styles.small]}>
        {title}
      </Text>
      <Animated.View style={[styles.thumb, { transform: [{ translateX: swipe.offset }] }]}>
        <Animated.Image source={Images.ic_RightBlackArriw} style={[styles.arrow, mirrored()]} />
      </Animated.View>
    </View>
  )
}

const styles = StyleSheet.create({
  rail: {
    height: SizeScale.size55,
    justifyContent: 'center',
    overflow: 'hidden',
    userSelect: 'none',
    // Otherwise the browser takes the swipe for a scroll.
    touchAction: 'pan-y',
  } as ViewStyle,
  disabled: { opacity: 0.5, backgroundColor: Colors.BlackColor500 },
  title: {
    paddingStart: PHONES_EDGE + THUMB,
    paddingEnd: SizeScale.size12,
    color: Colors.Defaultwhite,
    fontFamily: Fonts.name.medium,
    fontSize: Fonts.size._16px,
    textAlign: 'center',
  },
  small: { fontSize: Fonts.size._14px },
  thumb: {
    position: 'absolute',
    start: PHONES_EDGE,
    width: THUMB,
    height: THUMB,
    alignItems: 'center',
    justifyContent: 'center',
    // The colour of the rail. Without it the letters of the title would show through behind the arrow.
    backgroundColor: 'inherit',
  },
  arrow: { width: 32, height: 32, tintColor: Colors.Defaultwhite },
})
