import { useEffect, useRef } from 'react'
import type {
  GestureResponderEvent,
  NativeScrollEvent,
  NativeSyntheticEvent,
  ScrollViewProps,
} from 'react-native'
import { ScrollView as WebScrollView } from 'react-native-web'

type ScrollEvent = NativeSyntheticEvent<NativeScrollEvent>

/** Milliseconds without a scroll event after which scrolling counts as ended. */
const REST = 150

/** Marks a view that scrolls. `taps.ts` needs that to tell a press from the start of a scroll. */
const MARK = { dataSet: { scrolls: '' } }

/**
 * Adds the momentum events, which react-native-web lacks: they tell when the content scrolls on after the finger was
 * lifted.
 */
export function ScrollView({
  onScroll,
  onTouchStart,
  onTouchEnd,
  onTouchCancel,
  onMomentumScrollBegin,
  onMomentumScrollEnd,
  ...props
}: ScrollViewProps) {
  const isHeld = useRef(false)
  const rest = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(rest.current), [])

  const hold = (held: boolean, tell: ScrollViewProps['onTouchStart']) => (event: GestureResponderEvent) => {
    isHeld.current = held
    tell?.(event)
  }
  const follow = (event: ScrollEvent) => {
    if (!isHeld.current && !rest.current) onMomentumScrollBegin?.(event)
    clearTimeout(rest.current)
    rest.current = isHeld.current
      ? undefined
      : setTimeout(() => {
          rest.current = undefined
          onMomentumScrollEnd?.(event)
        }, REST)
    onScroll?.(event)
  }

  return (
    <WebScrollView
      {...MARK}
      scrollEventThrottle={16}
      {...props}
      onScroll={follow}
      onTouchStart={hold(true, onTouchStart)}
      onTouchEnd={hold(false, onTouchEnd)}
      onTouchCancel={hold(false, onTouchCancel)}
    />
  )
}
