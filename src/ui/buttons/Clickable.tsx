import type { ReactNode } from 'react'
import { type AccessibilityProps, type StyleProp, TouchableOpacity, type ViewStyle } from 'react-native'
import { markAsButton } from '#/platform/elements'
import { type GuardedPress, usePressGuard } from './usePressGuard'

type Props = GuardedPress &
  AccessibilityProps & {
    children?: ReactNode
    disabled?: boolean
    /** The opacity while it is pressed. If 0 or absent, 0.5 is used. */
    activeOpacity?: number
    style?: StyleProp<ViewStyle>
  }

/**
 * Makes any content pressable. After a press, further ones are ignored for two seconds. Touchables inside the content
 * still work.
 */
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
