import type { ReactNode } from 'react'
import { type AccessibilityProps, type StyleProp, TouchableOpacity, type ViewStyle } from 'react-native'
import { type GuardedPress, usePressGuard } from './usePressGuard'

type Props = GuardedPress &
  AccessibilityProps & {
    children?: ReactNode
    disabled?: boolean
    /** Opacity while the finger is down; 0.5 when 0 or absent. */
    activeOpacity?: number
    style?: StyleProp<ViewStyle>
    /** Without effect. */
    borderLess?: unknown
    /** Without effect. */
    rippleColor?: unknown
  }

/** Makes any content pressable, once in two seconds. */
export function Clickable({
  onPress,
  onDoublePressDelay,
  checkInternet,
  disabled = false,
  activeOpacity,
  borderLess: _borderLess,
  rippleColor: _rippleColor,
  ...props
}: Props) {
  const { isGuarded, press } = usePressGuard({ onPress, onDoublePressDelay, checkInternet })
  return (
    <TouchableOpacity
      role="button"
      {...props}
      activeOpacity={activeOpacity || 0.5}
      disabled={disabled || isGuarded}
      onPress={press}
    />
  )
}
