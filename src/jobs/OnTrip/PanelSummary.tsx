import { Image, StyleSheet, Text } from 'react-native'
import { PAYMENT_MODE_IMAGE } from '#/config/codes/Constants'
import type { Numeric } from '#/config/codes/TripPricing'
import { formatDistance } from '#/rules/distances'
import { Strings } from '#/strings/Strings'
import { Announcement } from '#/ui/Announcement'
import { textStyle } from '#/ui/textStyle'

// What the strip of the panel shows of a job. It has room for two lines, which some languages need.

export const StageText = ({ text }: { text: string }) => (
  <>
    <Announcement text={text} />
    <Text numberOfLines={2} style={styles.text}>
      {text}
    </Text>
  </>
)

type Way = { distance: number; time: number; paymentMode: Numeric | undefined }

/** The distance and the time to the next stop, and how the customer pays. */
export const WayAhead = ({ distance, time, paymentMode }: Way) => (
  <>
    <Text style={styles.text}>{formatDistance(distance)}</Text>
    <Image source={PAYMENT_MODE_IMAGE(Number(paymentMode))} style={styles.icon} />
    <Text style={styles.text}>{Strings.formatString(Strings.timeInMin, time.toFixed(2))}</Text>
  </>
)

const styles = StyleSheet.create({
  text: { ...textStyle('semibold', 18), flexShrink: 1, fontVariant: ['tabular-nums'] },
  icon: { width: 24, height: 24 },
})
