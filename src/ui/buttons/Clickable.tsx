import type { ReactNode } from 'react'
import { type AccessibilityProps, type StyleProp, TouchableOpacity, type ViewStyle } from 'react-native'
import { markAsButton } from '#/platform/elements'
import { type GuardedPress, usePressGuard } from './usePressGuard'

type Props = GuardedPress &
  AccessibilityProps & {
    children?: ReactNode
    disabled?: boolean
    /** Opacity while the finger is down; 0.5 when 0 or absent. */
    activeOpacity?: number
    style?: StyleProp<ViewStyle>
  }

/** Makes any content pressable, once in two seconds. Touchables in the content go on working by themselves. */
export function Clickable({
  onPress,
  onDoublePressDelay,
  checkInternet,
  disabled = false,
  activeOpacity,
  ...props
}: Props) {
  const { isGuarded, press } = usePressGuard(
    { onPress, onDoublePressDelay, checkInternet },
    props['aria-label'],
  )
  return (
    <TouchableOpacity
      ref={(props.role ?? props.accessibilityRole) ? undefined : markAsButton}
      {...props}
      activeOpacity={activeOpacity || 0.5}
      disabled={disabled || isGuarded}
      onPress={press}
    />
  )
}
