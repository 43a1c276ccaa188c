/*
 * Provides two independent blocks for the page of a past delivery: the proof of a handover and the
 * receipt. Both draw from their props alone and leave out the optional parts that are missing, so
 * services with different proofs and charges can use them alike.
 */
import type { ReactNode } from 'react'
import { type ImageSourcePropType, StyleSheet, Text, View } from 'react-native'
import type { Numeric } from '#/config/codes/TripPricing'
import { Colors } from '#/config/look/Colors'
import { SizeScale } from '#/config/look/SizeScale'
import { hp } from '#/config/look/sizes'
import type { PastDeliveryFare } from '#/core/records/delivery'
import { FareRow, RowIfAny } from '#/jobs/Fare/FareRow'
import { Section } from '#/jobs/PastJob/PastJob'
import { MeasuredRows, Receipt } from '#/jobs/PastJob/Receipt'
import { Strings } from '#/strings/Strings'
import { MyNetworkImage } from '#/ui/MyNetworkImage'
import { textStyle } from '#/ui/textStyle'

// What past deliveries show in addition to what every past job shows.

type ProofProps = {
  title: string
  /** Shown if the picture is missing or cannot be loaded. */
  placeholder: ImageSourcePropType
  /**
   * Must be passed even if undefined, so that a caller cannot forget it unnoticed.
   */
  photo: string | undefined
  signature?: string
  /**
   * The caption alone draws nothing; without text the whole block is left out.
   */
  notes?: { caption: string; text: string | undefined }
}

/** The proof of one handover. */
export function ProofBlock({ title, placeholder, photo, signature, notes }: ProofProps) {
  // Shared by the photo and the signature, which thus have the same frame and the same
  // placeholder.
  const picture = (uri: string, label: string) => (
    <View style={styles.frame}>
      <MyNetworkImage
        aria-label={label}
        source={{ uri }}
        placeholder={placeholder}
        resizeMode="contain"
        style={styles.picture}
      />
    </View>
  )
  // The photo keeps its frame even when missing, so the placeholder shows; a missing signature
  // gets no frame. Each frame has flex 1: a lone photo fills the row, two pictures take half each.
  return (
    <Section title={title}>
      <View style={styles.pictures}>
        {picture(photo ?? '', title)}
        {!!signature && picture(signature, Strings.ESignatureHeaderTitle)}
      </View>
      {!!notes?.text && (
        <View>
          <Text style={styles.caption}>{notes.caption}</Text>
          <Text style={styles.notes}>{notes.text}</Text>
        </View>
      )}
    </Section>
  )
}

type ReceiptProps = {
  fare: PastDeliveryFare
  /**
   * Passed beside fare rather than read from it, as are the waiting and extra charges.
   */
  total: Numeric | undefined
  waitingCharge?: Numeric
  extraCharges: Numeric | undefined
  /** Further charges, after the extra ones. */
  children?: ReactNode
}

/**
 * The extra charges go in twice, as a prop of Receipt and as a row of their own, so both must stay
 * the same amount. The children stand between that row and the surge price.
 */
export const DeliveryReceipt = ({ fare, total, waitingCharge, extraCharges, children }: ReceiptProps) => (
  <Receipt
    priceType={fare.price_type}
    total={total}
    bookingFee={fare.company_commission}
    extraCharges={extraCharges}
    tax={fare.tax}
    tolls={fare.tolls_fare}
    discount={fare.discount}
  >
    <MeasuredRows {...fare} />
    <RowIfAny label={Strings.waitingTimeCharge} amount={waitingCharge} />
    <FareRow label={Strings.extraCharges} amount={extraCharges} />
    {children}
    <RowIfAny label={Strings.extraSurgePrice} amount={fare.surge_flat} />
  </Receipt>
)

/**
 * A fixed height gives pictures of any shape the same room, and the contain mode fits each one in
 * whole.
 */
const styles = StyleSheet.create({
  pictures: { flexDirection: 'row', gap: SizeScale.size8 },
  frame: { flex: 1 },
  picture: { width: '100%', height: hp(20) },
  caption: textStyle('regular', 14, Colors.BlackColor700),
  notes: textStyle('medium', 16),
})
