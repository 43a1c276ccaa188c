/*
 * Lists food orders in one of two modes, chosen by isFromCurrentOrder. useOrderList supplies the
 * rows with their vendors and handles opening and accepting; the row component draws what it is
 * given and keeps no state. In the list of own orders a tap on a row opens the order, while an
 * open order has a button to accept it.
 */
import { Image, StyleSheet, Text, View } from 'react-native'
import { ORDER_STATUS_PICKED_UP, TRIP_TYPE_FOOD_DELIVERY } from '#/config/codes/Constants'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { hp, wp } from '#/config/look/sizes'
import type { FoodOrder } from '#/core/records/food'
import { orderStyles, Section } from '#/features/food/OrderParts'
import { isReady, statusOf } from '#/features/food/orderInHand'
import { useOwnJobsInSight } from '#/jobs/JobLists/ServiceTabs'
import { getFoodStatus, jobNumber } from '#/rules/tripTexts'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { Clickable } from '#/ui/buttons/Clickable'
import { PagedList } from '#/ui/lists/PagedList'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { textStyle } from '#/ui/textStyle'
import { type OrderListProps, useOrderList } from './useOrderList'

/** Whether the order is ready at the vendor. The driver fetches such an order first, before it gets cold. */
const waitsAtVendor = (order: FoodOrder) => isReady(order) && statusOf(order) < ORDER_STATUS_PICKED_UP

/**
 * The button to accept appears only if onAccept is given, so isAccepting has no effect without it.
 */
type RowProps = { order: FoodOrder; isAccepting?: boolean; onAccept?: () => void }

/**
 * An order that is ready but not picked up shows that it is ready in place of its delivery status;
 * from the pickup on, the delivery status shows again. The vendor is loaded after the order, so
 * bars hold its place until it is known, and they stay if it cannot be loaded. The customer's
 * address shows at exactly the picked-up status, not before or after it.
 */
const FoodOrderRow = ({ order, isAccepting, onAccept }: RowProps) => (
  <Section>
    <View style={orderStyles.row}>
      <Image source={Images.ic_PickUpGreenIcon} />
      <Text style={[orderStyles.name, orderStyles.fill]}>{jobNumber(order.order_number)}</Text>
      <Text style={styles.status}>
        {waitsAtVendor(order) ? Strings.order_ready : getFoodStatus(statusOf(order))}
      </Text>
    </View>
    {order.vendor ? (
      <View>
        <Text style={orderStyles.text}>{order.vendor.title}</Text>
        <Text style={orderStyles.detail}>{order.vendor.address}</Text>
      </View>
    ) : (
      <View style={styles.bars}>
        <View style={[styles.bar, { width: wp(40) }]} />
        <View style={[styles.bar, { width: wp(30) }]} />
      </View>
    )}
    {/* The address tells apart orders from the same vendor that the driver has already picked up. */}
    {statusOf(order) === ORDER_STATUS_PICKED_UP && !!order.delivery_location_details?.delivery_address && (
      <View style={orderStyles.row}>
        <Image source={Images.ic_DropoffBlueIcon} />
        <Text style={[orderStyles.text, orderStyles.fill]}>
          {order.delivery_location_details.delivery_address}
        </Text>
      </View>
    )}
    {onAccept && <Button title={Strings.btnACCEPT} showProgress={isAccepting} onPress={onAccept} />}
  </Section>
)

/** The orders that the driver carries, or those that any courier nearby can accept. */
export function NewFoodOrder(props: OrderListProps) {
  // Here isAccepting is a function that is asked for each order, so several accepts can be under
  // way at once, each with progress on its own button.
  const { list, onOpen, isAccepting, onAccept } = useOrderList(props)
  // A hook must run with every drawing, so the list of open orders passes undefined instead of
  // leaving the call out.
  useOwnJobsInSight(props.isFromCurrentOrder ? TRIP_TYPE_FOOD_DELIVERY : undefined)
  // Own orders get no onAccept and thus no button; the whole row is the target of the tap instead.
  // Open orders are not clickable, so they can be accepted but not opened from here.
  return (
    <PagedList
      list={list}
      empty={{ message: props.isFromCurrentOrder ? 'No Current Orders' : 'No New Orders' }}
      renderItem={({ item }) =>
        props.isFromCurrentOrder ? (
          <Clickable onPress={() => onOpen(item)}>
            <FoodOrderRow order={item} />
          </Clickable>
        ) : (
          <FoodOrderRow order={item} isAccepting={isAccepting(item)} onAccept={() => onAccept(item)} />
        )
      }
    />
  )
}

/** The open orders near the driver. Nothing here opens this screen. Others may know its route, so keep it. */
export const NewFoodOrderScreen = () => (
  <MainContainer header={backHeader(Strings.myNewOrder)}>
    <NewFoodOrder />
  </MainContainer>
)

/**
 * The bars have no width here. The row sets it, wider for the first and narrower for the second,
 * where the vendor's title and address will stand.
 */
const styles = StyleSheet.create({
  status: textStyle('semibold', 15, Colors.SecondaryColor700),
  bars: { gap: 4 },
  bar: { height: hp(3), borderRadius: 4, backgroundColor: Colors.BlackColor200 },
})
