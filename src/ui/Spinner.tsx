import { ActivityIndicator, type ActivityIndicatorProps } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Strings } from '#/strings/Strings'

/** Something is on its way. */
export const Spinner = (props: ActivityIndicatorProps) => (
  <ActivityIndicator aria-label={Strings.loading} color={Colors.Defaultblack} {...props} />
)
