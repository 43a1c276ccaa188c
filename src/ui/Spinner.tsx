import { ActivityIndicator, type ActivityIndicatorProps } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Strings } from '#/strings/Strings'

/** A spinner that screen readers announce as loading. */
export const Spinner = (props: ActivityIndicatorProps) => (
  <ActivityIndicator aria-label={Strings.loading} color={Colors.Defaultblack} {...props} />
)
