/*
 * Shows one finished order. The order itself comes complete with the route, so the vendor, the
 * outcome, the time and the bill can be drawn at once; the items are loaded separately from the
 * server and fill their section when they arrive. Line is the common row for an item, an extra and
 * a sum of the bill, and passes its amount through formatAmount.
 */
import type { StackScreenProps } from '@react-navigation/stack'
import { useCallback } from 'react'
import { StyleSheet, Text, type TextStyle, View } from 'react-native'
import {
  ORDER_STATUS_ADMIN_CANCELLED,
  ORDER_STATUS_DELIVERED,
  ORDER_STATUS_DRIVER_CANCELLED,
  ORDER_STATUS_REJECTED,
  ORDER_STATUS_USER_CANCELLED,
  VENDOR_STATUS_CANCELLED,
} from '#/config/codes/Constants'
import type { Numeric } from '#/config/codes/TripPricing'
import { SizeScale } from '#/config/look/SizeScale'
import type { RouteParams } from '#/core/navigation/RouteParams'
import type { FoodOrderItem, PastFoodOrder } from '#/core/records/food'
import { orderStyles, Party, Section } from '#/features/food/OrderParts'
import { statusOf } from '#/features/food/orderInHand'
import { FoodDeliveryApi } from '#/net/clients/FoodDeliveryApi'
import { formatAmount } from '#/rules/amounts'
import { formatDate } from '#/rules/dates'
import { type StringKey, Strings } from '#/strings/Strings'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { ScrollContainer } from '#/ui/screen/ScrollContainer'
import { type Load, useLoaded } from '#/ui/screen/useLoaded'
import { WhenLoaded } from '#/ui/screen/WhenLoaded'

/**
 * A status without an entry gives undefined, and then no outcome is shown. A refusal and a
 * cancellation by the driver share one text. The values are keys, which are looked up in Strings
 * when the screen is drawn.
 */
const OUTCOMES: { readonly [status: number]: StringKey | undefined } = {
  [ORDER_STATUS_DELIVERED]: 'order_delivered_msg',
  [ORDER_STATUS_REJECTED]: 'order_cancelled_partner',
  [ORDER_STATUS_DRIVER_CANCELLED]: 'order_cancelled_partner',
  [ORDER_STATUS_USER_CANCELLED]: 'order_cancelled_user',
  [ORDER_STATUS_ADMIN_CANCELLED]: 'order_cancelled_admin',
}

type LineProps = { caption: string | undefined; amount: Numeric | undefined; style?: TextStyle }

/**
 * The style applies to both the caption and the amount, so that the two ends of a row look alike.
 * A caller that gives none gets the plain order text.
 */
const Line = ({ caption, amount, style = orderStyles.text }: LineProps) => (
  <View style={orderStyles.row}>
    <Text style={[style, orderStyles.fill]}>{caption}</Text>
    <Text style={style}>{formatAmount(amount)}</Text>
  </View>
)

/** The prices of a variant and of add-ons are shown next to their names, but not added to the amount of the line. */
function FoodOrderItemRow({ item }: { item: FoodOrderItem }) {
  // The quantity counts as 1 if the item has none. Both factors may be texts, so they are
  // converted first: '2' and '4.50' give 9. A missing price would give NaN, which becomes 0.
  const { product_details, quantity = 1, item_price, variant, options } = item
  return (
    <View role="listitem" style={styles.item}>
      <Line caption={product_details?.name} amount={Number(quantity) * Number(item_price) || 0} />
      <Text style={orderStyles.detail}>{`${quantity} x ${formatAmount(item_price)}`}</Text>
      {!!variant?.name && (
        <>
          <Text style={orderStyles.heading}>{Strings.Variant}</Text>
          <Line caption={variant.name} amount={variant.price} style={orderStyles.detail} />
        </>
      )}
      {!!options?.length && <Text style={orderStyles.heading}>{Strings.AddOns}</Text>}
      {options?.map(({ option_value, option_price }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: an add-on may be chosen twice
        <Line key={index} caption={option_value} amount={option_price} style={orderStyles.detail} />
      ))}
    </View>
  )
}

/**
 * Receives the whole order as props and uses its fare_details. The total is the server's own
 * figure and is not summed up from the lines above it, so the two can differ. If there is no bill
 * in the order, the captions still show, with undefined handed to formatAmount.
 */
const Bill = ({ fare_details: bill }: PastFoodOrder) => (
  <>
    <Section title={Strings.BillDetails}>
      <Line caption={Strings.Itemtotal} amount={bill?.gross_amount} />
      <Line caption={Strings.Taxes} amount={bill?.total_tax} />
      <Line caption={Strings.Other} amount={bill?.other_charges} />
      <Line caption={Strings.DeliveryFee} amount={bill?.delivery_charge} />
    </Section>
    <Section>
      <Line caption={Strings.totalFare} amount={bill?.total_amount} style={orderStyles.name} />
    </Section>
  </>
)

/** A past order: what was in it, how it ended, and its bill. */
export function FoodOrderDetail({ route }: Pick<StackScreenProps<RouteParams, 'FoodOrderDetail'>, 'route'>) {
  const { order } = route.params
  // The items are asked for by delivery_request_id, not by the order's `id`.
  const { delivery_request_id: id, vendor_details: vendor } = order
  // The callback stays the same while the id does, so a redraw does not hand useLoaded a new
  // function. A reply without order_items counts as an empty list, not as a failure.
  const items = useLoaded(
    useCallback<Load<FoodOrderItem[]>>(
      (onItems, onError) =>
        FoodDeliveryApi.getOrderItemDetails(id, reply => onItems(reply.order_items ?? []), onError),
      [id],
    ),
  )
  const status = statusOf(order)
  const outcome = OUTCOMES[status]
  // An empty time is allowed: the section below is left out only if the outcome is missing too.
  const time = formatDate(order.request_time, 'hh:mm a', false).toUpperCase()
  // There is no bill if the driver or the vendor cancelled. Other endings, such as a cancellation
  // by the customer, still show one. The vendor's status is converted because the strict
  // comparison would never match a text such as '3' with a number.
  const hasBill =
    status !== ORDER_STATUS_DRIVER_CANCELLED && Number(order.vendor_status) !== VENDOR_STATUS_CANCELLED
  // An order without a number is shown with 0. The count of items in the section's title also
  // comes from the order, so it is there before the rows have loaded and does not depend on how
  // many arrive.
  const title = Strings.formatString(Strings.order_no, order.order_number ?? 0)
  return (
    <MainContainer header={backHeader(title)}>
      <ScrollContainer tabIndex={0}>
        <Section>
          <Party picture={vendor?.image} name={vendor?.title} detail={vendor?.address} />
        </Section>
        {!!(time || outcome) && (
          <Section title={time}>
            {outcome && <Text style={orderStyles.name}>{Strings[outcome]}</Text>}
          </Section>
        )}
        <Section title={Strings.formatString(Strings.TotalItems, order.other_info?.total_items ?? 0)}>
          <View style={styles.items}>
            <WhenLoaded loaded={items}>
              {rows => (
                <View role="list" style={styles.list}>
                  {rows.map((item, index) => (
                    // biome-ignore lint/suspicious/noArrayIndexKey: one product may be ordered in several variants
                    <FoodOrderItemRow key={index} item={item} />
                  ))}
                </View>
              )}
            </WhenLoaded>
          </View>
        </Section>
        {hasBill && <Bill {...order} />}
      </ScrollContainer>
    </MainContainer>
  )
}

/**
 * The minimum height keeps room in the section while there are no rows yet.
 */
const styles = StyleSheet.create({
  items: { minHeight: 48 },
  list: { gap: SizeScale.size16 },
  item: { gap: SizeScale.size4 },
})
