/*
 * Lays out a parcel request from the data in the route's body. The same screen props go to
 * useParcelNewRequest, whose result is handed to the shared delivery view, so this component keeps
 * no state of its own. The notes, the package, its size and the box line are children of that
 * view, and the size and the box line appear only if the data calls for them.
 */
import type { StackScreenProps } from '@react-navigation/stack'
import { StyleSheet, Text } from 'react-native'
import { PAYMENT_CASH } from '#/config/codes/paymentCodes'
import { Colors } from '#/config/look/Colors'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { hasSize, PackageSize, SenderNotes } from '#/features/parcel/ParcelPieces'
import { DeliveryRequestView } from '#/jobs/Delivery/DeliveryRequestView'
import { InfoRow } from '#/jobs/OnTrip/InfoRow'
import { isForLater } from '#/rules/isForLater'
import { Strings } from '#/strings/Strings'
import { textStyle } from '#/ui/textStyle'
import { useParcelNewRequest } from './useParcelNewRequest'

/** The request for a parcel, which the driver accepts or refuses. */
export function ParcelNewRequest(screen: StackScreenProps<RouteParams, 'ParcelNewRequest'>) {
  // A body without a parcel yields an empty one, so reading its fields below does not throw. The
  // payment mode then falls back to cash, and Number(undefined) is NaN, which is not above 0, so
  // the box line stays away.
  const { parcel = {}, package_details } = screen.route.params.body
  const request = useParcelNewRequest(screen)
  return (
    <DeliveryRequestView
      title={
        isForLater(parcel) ? Strings.NewParcelRequsetScheduleHeaderTitle : Strings.NewParcelRequsetHeaderTitle
      }
      number={parcel.parcel_number}
      request={request}
      payment={{ mode: parcel.payment_mode || PAYMENT_CASH, walletId: parcel.wallet_id }}
    >
      <SenderNotes notes={parcel.notes} />
      <InfoRow label={Strings.package} value={package_details?.title ?? ''} />
      {hasSize(package_details) && <PackageSize details={package_details} />}
      {Number(parcel.box_price) > 0 && <Text style={styles.box}>{Strings.boxRequired}</Text>}
    </DeliveryRequestView>
  )
}

const styles = StyleSheet.create({ box: textStyle('bold', 17, Colors.PrimaryColor700) })
