import type { ReactNode } from 'react'
import { Image, StyleSheet, Text, View } from 'react-native'
import type { Id } from '#/base/ids'
import type { Numeric } from '#/config/codes/TripPricing'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { AnswerButtons } from '#/jobs/RequestPopup/AnswerButtons'
import { CountdownRing } from '#/jobs/RequestPopup/CountdownRing'
import { OfferedFare } from '#/jobs/RequestPopup/OfferedFare'
import { RequestFigures } from '#/jobs/RequestPopup/RequestFigures'
import { RequestPopup } from '#/jobs/RequestPopup/RequestPopup'
import { jobNumber } from '#/rules/tripTexts'
import { Strings } from '#/strings/Strings'
import { TripAddressView } from '#/ui/TripAddressView'
import { textStyle } from '#/ui/textStyle'
import type { Reminder } from './useReminder'

type Props = {
  reminder: Reminder
  title: string
  /** Whether the header has a cross. The phone's back button does the same in any case. */
  hasCross?: boolean
  /** The text of the main button: if the driver has to confirm the job, and if he is only told of it. */
  titles: { confirm: string; notice: string }
  number: Id | undefined
  /** The vehicle type and the price are each left out if the company hides them. */
  vehicleType?: string
  price?: { fare?: Numeric; mode?: Numeric }
  /** The service's own rows, beneath the address. */
  children?: ReactNode
}

/** Reminds the driver of a booked job whose time has come. */
export const ScheduleReminderView = ({
  reminder,
  title,
  hasCross,
  titles,
  number,
  vehicleType,
  price,
  children,
}: Props) => (
  <RequestPopup
    title={title}
    question={reminder.question}
    onClose={hasCross ? reminder.onBack : undefined}
    foot={
      <>
        {price && <OfferedFare {...price} hidesSecondCurrency />}
        <AnswerButtons
          {...reminder}
          title={reminder.isAssigned ? titles.notice : titles.confirm}
          onReject={reminder.askConfirmationForReject}
        />
      </>
    }
    line={<Text style={styles.number}>{jobNumber(number)}</Text>}
    booking={reminder.booking}
    figures={
      <RequestFigures {...reminder}>
        <Image source={Images.ic_clock} />
      </RequestFigures>
    }
    places={
      <View style={styles.details}>
        {vehicleType !== undefined && (
          <Text style={styles.text}>
            {Strings.RideType} {vehicleType}
          </Text>
        )}
        <TripAddressView fromAddress={reminder.pickup?.address} textStyle={styles.address} />
        {!reminder.isAssigned && (
          <View style={styles.ring}>
            <CountdownRing {...reminder} side={160} width={16} />
          </View>
        )}
        {children}
      </View>
    }
  />
)

const styles = StyleSheet.create({
  number: { ...textStyle('semibold', 20), textAlign: 'center' },
  details: { gap: SizeScale.size16, padding: SizeScale.size16 },
  ring: { alignItems: 'center' },
  text: textStyle('medium', 16, Colors.BlackColor800),
  address: textStyle('semibold', 20, Colors.Defaultblack),
})
