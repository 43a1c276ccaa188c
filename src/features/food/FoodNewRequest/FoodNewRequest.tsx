/*
 * Draws the popup in which the driver answers an offered order. The data, the server calls and the
 * answers come from useFoodNewRequest; the component turns them into texts and fills the slots of
 * RequestPopup with them. The hook's whole result is spread into the answer buttons and the
 * figures, so a field renamed in the hook also changes what those two receive.
 */
import { StyleSheet, Text, View } from 'react-native'
import { PAYMENT_MODE } from '#/config/codes/Constants'
import { isWallet } from '#/config/codes/paymentCodes'
import { SizeScale } from '#/config/look/SizeScale'
import { orderStyles } from '#/features/food/OrderParts'
import { AnswerButtons } from '#/jobs/RequestPopup/AnswerButtons'
import { OfferedFare } from '#/jobs/RequestPopup/OfferedFare'
import { RequestFigures } from '#/jobs/RequestPopup/RequestFigures'
import { RequestPopup } from '#/jobs/RequestPopup/RequestPopup'
import { jobNumber } from '#/rules/tripTexts'
import { Strings } from '#/strings/Strings'
import { TripAddressView } from '#/ui/TripAddressView'
import { textStyle } from '#/ui/textStyle'
import { type FoodNewRequestProps, useFoodNewRequest } from './useFoodNewRequest'

/** The offer of an order, which the driver accepts or refuses. */
export function FoodNewRequest(props: FoodNewRequestProps) {
  const request = useFoodNewRequest(props)
  // The vendor is undefined until its details are there, and the address view shows a loading text
  // in its place.
  const { order, vendorDetails: vendor } = request
  // The invisible space allows a line break before the plus.
  const payment =
    PAYMENT_MODE(Number(order.payment_mode)) + (isWallet(order.wallet_id) ? `\u200B+${Strings.Wallet}` : '')
  // A final_fare that is missing, empty or zero counts as none, and final_amount takes its place:
  // '0' and 55 show 55, while '60' and 55 show 60. The onReject given after the spread wins over
  // one of the same name in the request, so the reject button asks for confirmation first.
  return (
    <RequestPopup
      title={Strings.NewFoodRequsetHeaderTitle}
      question={request.question}
      foot={
        <>
          <View style={orderStyles.row}>
            <Text style={[orderStyles.text, orderStyles.fill]}>{Strings.no_of_item}</Text>
            <Text style={orderStyles.name}>{order.total_items}</Text>
          </View>
          {request.showPrice && <OfferedFare fare={Number(order.final_fare) || order.final_amount} />}
          <AnswerButtons {...request} onReject={request.askConfirmationForReject} />
        </>
      }
      line={<Text style={styles.number}>{jobNumber(order.order_number)}</Text>}
      figures={<RequestFigures {...request} second={{ value: payment, label: Strings.payment_mode }} />}
      places={
        <View style={styles.places}>
          <TripAddressView
            fromAddress={vendor ? `${vendor.title ?? ''}\n ${vendor.address ?? ''}` : 'Loading....'}
            toAddress={order.delivery_location_details?.delivery_address}
            textStyle={styles.address}
          />
        </View>
      }
    />
  )
}

const styles = StyleSheet.create({
  number: { ...textStyle('medium', 16), textAlign: 'center' },
  places: { padding: SizeScale.size16 },
  address: textStyle('semibold', 20),
})
