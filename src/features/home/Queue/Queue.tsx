/*
 * Draws the queue's title and the driver's number, with a button for leaving at the foot. The hook
 * asks the server at intervals and puts the number into the session, and the screen reads it from
 * there, so the two meet only in the store. The hook also closes the route, whether the driver
 * leaves or his place is gone.
 */
import { StyleSheet, Text, View } from 'react-native'
import { useSelector } from 'react-redux'
import { Colors } from '#/config/look/Colors'
import { SizeScale } from '#/config/look/SizeScale'
import type { State } from '#/core/store/store'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { CommonStyle } from '#/ui/CommonStyle'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { textStyle } from '#/ui/textStyle'
import { useQueue } from './useQueue'

/** Shows the driver's place in the pickup queue. */
export function Queue({ route }: { route: { key: string } }) {
  // The route's key lets the hook close exactly this route, even if another screen lies above it
  // by then.
  const { askToLeave } = useQueue(route.key)
  const title = useSelector(({ session }: State) => session.queue_title)
  // On leaving, the session is updated before the route closes, so the screen must cope with a
  // cleared title and number.
  const number = useSelector(({ session }: State) => session.queue_no)
  return (
    <MainContainer header={backHeader(Strings.QueueHeaderTitle)}>
      <Text style={styles.notice}>{Strings.you_are_successfully_added_in_the_queue}</Text>
      <View style={styles.middle}>
        {!!title && <Text style={styles.title}>{title}</Text>}
        <View role="status" aria-label={Strings.QueueNumberTitle} style={styles.badge}>
          <Text style={styles.number}>{number}</Text>
        </View>
        <Text style={styles.label}>{Strings.QueueNumberTitle}</Text>
      </View>
      <View style={CommonStyle.footStyle}>
        <Button title={Strings.btnLeaveQueue} onPress={askToLeave} />
      </View>
    </MainContainer>
  )
}

/**
 * The badge is a circle because its radius, 40, is half of its side, 80.
 */
const styles = StyleSheet.create({
  notice: { ...textStyle('regular', 17), padding: SizeScale.size24, textAlign: 'center' },
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: SizeScale.size16, padding: 24 },
  title: { ...textStyle('bold', 20), textAlign: 'center' },
  badge: {
    width: 80,
    height: 80,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 40,
    backgroundColor: Colors.PrimaryColor700,
  },
  number: textStyle('bold', 34, Colors.Defaultwhite),
  label: textStyle('regular', 16, Colors.BlackColor700),
})
