/*
 * Draws one message: the date if it opens a day, the bubble with the text, and beneath it the
 * sender and the time. It decides nothing itself; the chat screen works out isOwn and opensDay,
 * since the latter needs the line before.
 */
import { StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { SizeScale } from '#/config/look/SizeScale'
import type { ChatEntry } from '#/core/store/ChatEntry'
import { formatDate, getDateFormat, getTimeFormat } from '#/rules/dates'

type Props = {
  line: ChatEntry
  isOwn: boolean
  /** The first line of its day shows the date. */
  opensDay: boolean
}

/**
 * Later styles win, so own and ownText override the side and the colours of the rider's look; a
 * false entry is ignored. An own line ends in, say, 'You • 09:30 AM'.
 */
export const ChatLine = ({ line: { text, createdAt }, isOwn, opensDay }: Props) => (
  <View role="listitem">
    {opensDay && <Text style={styles.day}>{formatDate(createdAt, getDateFormat(), false)}</Text>}
    <View style={[styles.bubble, isOwn && styles.own]}>
      <Text style={[styles.text, isOwn && styles.ownText]}>{text}</Text>
    </View>
    <Text style={[styles.time, isOwn && styles.ownTime]}>
      {`${isOwn ? 'You' : 'Passenger'} • ${formatDate(createdAt, getTimeFormat(), false)}`}
    </Text>
  </View>
)

/**
 * Without alignSelf a bubble would stretch to its full allowed width; with it, it is as wide as
 * its text, up to 80%.
 */
const styles = StyleSheet.create({
  day: {
    marginBottom: SizeScale.size12,
    color: Colors.BlackColor700,
    fontFamily: Fonts.name.medium,
    fontSize: Fonts.size._14px,
    textAlign: 'center',
  },
  bubble: {
    alignSelf: 'flex-start',
    maxWidth: '80%',
    paddingHorizontal: SizeScale.size16,
    paddingVertical: SizeScale.size12,
    borderRadius: 16,
    backgroundColor: Colors.Defaultwhite,
  },
  own: { alignSelf: 'flex-end', backgroundColor: Colors.LightBlueColor800 },
  text: { color: Colors.Defaultblack, fontFamily: Fonts.name.regular, fontSize: Fonts.size._18px },
  ownText: { color: Colors.Defaultwhite },
  time: {
    alignSelf: 'flex-start',
    marginTop: SizeScale.size4,
    color: Colors.BlackColor700,
    fontFamily: Fonts.name.regular,
    fontSize: Fonts.size._12px,
  },
  ownTime: { alignSelf: 'flex-end' },
})
