/*
 * Arranges an offered delivery in RequestPopup: number and vehicle on one line, then figures,
 * places and load, with the fare and the answer buttons at the foot. The caller runs
 * useDeliveryRequest and passes its result in, and this view hands that result whole to
 * RequestFigures and AnswerButtons. Renaming a field of the hook can therefore affect those two as
 * well.
 */
import type { ReactNode } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import type { Id } from '#/base/ids'
import type { Numeric } from '#/config/codes/TripPricing'
import { Colors } from '#/config/look/Colors'
import { SizeScale } from '#/config/look/SizeScale'
import { AnswerButtons } from '#/jobs/RequestPopup/AnswerButtons'
import { OfferedFare } from '#/jobs/RequestPopup/OfferedFare'
import { RequestFigures } from '#/jobs/RequestPopup/RequestFigures'
import { RequestPlaces } from '#/jobs/RequestPopup/RequestPlaces'
import { RequestPopup } from '#/jobs/RequestPopup/RequestPopup'
import { jobNumber } from '#/rules/tripTexts'
import { Strings } from '#/strings/Strings'
import { TripAddressView } from '#/ui/TripAddressView'
import { textStyle } from '#/ui/textStyle'
import type { useDeliveryRequest } from './useDeliveryRequest'

type Props = {
  title: string
  number: Id | undefined
  /**
   * Derived from the hook, so the type follows its result; the import is of the type alone, and
   * the hook is not called here.
   */
  request: ReturnType<typeof useDeliveryRequest>
  /** How the job is paid, if the request says so. */
  payment?: { mode: Numeric; walletId?: Id }
  /** What the driver is to carry. */
  children: ReactNode
}

/** The request for a delivery, which the driver accepts or refuses. */
export function DeliveryRequestView({ title, number, request, payment, children }: Props) {
  const { offered, vehicleType } = request
  // An offer without locations yields undefined for both places instead of an error.
  const { pickup_location, dropoff_location } = offered.locations ?? {}
  // The price and the destination appear only if the request allows it; a hidden destination is
  // passed as undefined, just like a missing one. Without payment, the spread adds nothing to
  // OfferedFare. The vehicle is compared with undefined, so an empty value would still draw its
  // label.
  return (
    <RequestPopup
      title={title}
      question={request.question}
      foot={
        <>
          {request.showPrice && <OfferedFare fare={offered.estimated_fare} {...payment} />}
          <AnswerButtons {...request} />
        </>
      }
      line={
        <View style={styles.line}>
          <Text style={styles.text}>{jobNumber(number)}</Text>
          {vehicleType !== undefined && (
            <Text style={styles.text}>
              {Strings.RideType} {vehicleType}
            </Text>
          )}
        </View>
      }
      booking={request.booking}
      figures={<RequestFigures {...request} />}
      places={
        <RequestPlaces pickup={pickup_location}>
          <TripAddressView
            fromAddress={pickup_location?.address}
            toAddress={request.showDestination ? dropoff_location?.address : undefined}
            textStyle={styles.address}
          />
        </RequestPlaces>
      }
    >
      <View style={styles.load}>{children}</View>
    </RequestPopup>
  )
}

/**
 * The line may wrap: if the number and the vehicle do not fit side by side, the vehicle moves to a
 * second row.
 */
const styles = StyleSheet.create({
  line: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'center',
    columnGap: SizeScale.size16,
    paddingHorizontal: SizeScale.size16,
  },
  text: textStyle('medium', 16, Colors.BlackColor800),
  address: textStyle('semibold', 20, Colors.Defaultblack),
  load: { paddingHorizontal: SizeScale.size16, paddingBottom: SizeScale.size12, gap: SizeScale.size8 },
})
