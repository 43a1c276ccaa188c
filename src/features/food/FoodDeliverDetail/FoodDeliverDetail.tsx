import { Image, StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import {
  CallButton,
  CustomerSection,
  ItemsSection,
  NavigationButton,
  orderStyles,
  WishesSection,
} from '#/features/food/OrderParts'
import { StarRating } from '#/jobs/TripEnd/StarRating'
import { toNumber } from '#/live/fare/fareParts'
import { formatAmount } from '#/rules/amounts'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { Popup } from '#/ui/dialogs/Popup'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { ScrollContainer } from '#/ui/screen/ScrollContainer'
import { textStyle } from '#/ui/textStyle'
import { PaymentCard } from './PaymentCard'
import { type FoodDeliveryProps, useFoodDelivery } from './useFoodDelivery'
import type { Payment } from './usePayment'

function TipBanner({ tip, isCashTip }: Payment) {
  if (!toNumber(tip?.amount)) return null
  const way = isCashTip ? Strings.Cash : Strings.Online
  return (
    <View style={[orderStyles.row, styles.tip]}>
      <Image source={Images.ic_TipIcon} style={orderStyles.icon} />
      <Text style={[orderStyles.text, orderStyles.fill]}>
        {Strings.formatString(Strings.gotTipFoodMsg, formatAmount(tip?.amount), way)}
      </Text>
    </View>
  )
}

function RatingSheet({ showRating, rating, setRating, onRate }: ReturnType<typeof useFoodDelivery>) {
  const title = Strings.rate_delivery_experience
  return (
    <Popup edge="bottom" visible={showRating} label={title} onTouchOutside={onRate}>
      <View style={styles.sheet}>
        <Text role="heading" style={styles.title}>
          {title}
        </Text>
        <Text style={orderStyles.text}>{Strings.rate_food_deliver_msg}</Text>
        <StarRating label={title} rating={rating} onChange={setRating} />
        <Button title={Strings.btnRATE} onPress={onRate} />
      </View>
    </Popup>
  )
}

/** The driver's screen at the customer's door. */
export function FoodDeliverDetail(props: FoodDeliveryProps) {
  const delivery = useFoodDelivery(props)
  const { order, payment } = delivery
  const { delivery_latitude, delivery_longitude } = order.delivery_location_details ?? {}
  return (
    <MainContainer
      header={backHeader(props.route.params.isPickup ? Strings.Food_pikup : Strings.Food_dropoff)}
    >
      <ScrollContainer>
        <TipBanner {...payment} />
        <PaymentCard order={order} payment={payment} />
        <CustomerSection order={order}>
          <NavigationButton latitude={delivery_latitude} longitude={delivery_longitude} />
        </CustomerSection>
        <WishesSection order={order} />
        <ItemsSection order={order}>
          <CallButton user={order.user} />
        </ItemsSection>
      </ScrollContainer>
      <Button
        title={Strings.complete_order}
        disabled={!delivery.mayComplete}
        loading={delivery.isDelivering}
        style={orderStyles.step}
        onPress={delivery.onReachedClicked}
      />
      <RatingSheet {...delivery} />
    </MainContainer>
  )
}

const styles = StyleSheet.create({
  tip: { padding: SizeScale.size16, backgroundColor: Colors.SecondaryColor500With10 },
  sheet: {
    alignSelf: 'stretch',
    padding: SizeScale.size24,
    gap: SizeScale.size16,
    backgroundColor: Colors.Defaultwhite,
  },
  title: textStyle('semibold', 22),
})
