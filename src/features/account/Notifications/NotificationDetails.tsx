/*
 * Shows the text of one notice. It arrives in the route's params, so nothing is loaded here and
 * the screen needs no state for waiting or failure.
 */
import { StyleSheet, Text } from 'react-native'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { Strings } from '#/strings/Strings'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { ScrollContainer } from '#/ui/screen/ScrollContainer'
import { textStyle } from '#/ui/textStyle'

/** The whole text of one notice. */
export const NotificationDetails = ({ route }: { route: { params: RouteParams['NotificationDetails'] } }) => (
  <MainContainer header={backHeader(Strings.notificationDetailHeader)}>
    <ScrollContainer>
      <Text selectable style={styles.text}>
        {route.params.text}
      </Text>
    </ScrollContainer>
  </MainContainer>
)

/**
 * `lineHeight` stands after the spread, so it holds even if `textStyle` sets one.
 */
const styles = StyleSheet.create({ text: { ...textStyle('regular', 16), lineHeight: 20, margin: 16 } })
