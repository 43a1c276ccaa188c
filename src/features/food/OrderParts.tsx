import type { ReactNode } from 'react'
import { Image, type ImageSourcePropType, StyleSheet, Text, View } from 'react-native'
import { dialCall, phoneNumberOf } from '#/actions/calls'
import type { Degrees } from '#/base/geo'
import { fullName } from '#/base/joinWords'
import { listOf } from '#/base/listOf'
import { isOn } from '#/config/codes/isOn'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import type { FoodOrder } from '#/core/records/food'
import { openNavigationOptions } from '#/jobs/OnTrip/jobDialogs'
import { jobNumber } from '#/rules/tripTexts'
import { Strings } from '#/strings/Strings'
import { Clickable } from '#/ui/buttons/Clickable'
import { MyNetworkImage } from '#/ui/MyNetworkImage'
import { textStyle } from '#/ui/textStyle'

// Shared by the screens of an order.

export const Section = ({
  title,
  note,
  children,
}: {
  title?: string
  note?: string
  children: ReactNode
}) => (
  <View style={orderStyles.section}>
    {!!title && (
      <View style={orderStyles.row}>
        <Text role="heading" style={[orderStyles.heading, orderStyles.fill]}>
          {title}
        </Text>
        {!!note && <Text style={orderStyles.heading}>{note}</Text>}
      </View>
    )}
    {children}
  </View>
)

type PartyProps = {
  picture: string | undefined
  placeholder?: ImageSourcePropType
  name: string | undefined
  detail: string | undefined
  /** Drawn at the end of the row. */
  children?: ReactNode
}

/** A vendor or a customer. */
export const Party = ({
  picture,
  placeholder = Images.ic_place_holder_vendor,
  name,
  detail,
  children,
}: PartyProps) => (
  <View style={orderStyles.row}>
    <MyNetworkImage source={{ uri: picture || '' }} placeholder={placeholder} style={styles.portrait} />
    <View style={orderStyles.fill}>
      <Text style={orderStyles.name}>{name}</Text>
      {!!detail && <Text style={orderStyles.detail}>{detail}</Text>}
    </View>
    {children}
  </View>
)

export const NavigationButton = ({ latitude, longitude }: { latitude?: Degrees; longitude?: Degrees }) => (
  <Clickable
    aria-label="Navigation"
    style={styles.round}
    onPress={() => openNavigationOptions({ latitude, longitude })}
  >
    <Image source={Images.ic_LocationBlackIcon} style={orderStyles.icon} />
  </Clickable>
)

export function CallButton({ user }: Pick<FoodOrder, 'user'>) {
  const number = phoneNumberOf(user)
  if (!number) return null
  return (
    <Clickable style={styles.call} onPress={() => dialCall(number)}>
      <Image source={Images.ic_CallDefaultImage} style={styles.callIcon} />
      <Text style={orderStyles.name}>{Strings.CallTitle}</Text>
    </Clickable>
  )
}

type StopProps = { order: FoodOrder; children?: ReactNode }

/** The customer and his address. `children` are drawn next to them. */
export const CustomerSection = ({ order, children }: StopProps) => (
  <Section title={Strings.Delivery_Location}>
    <Party
      picture={order.user?.image}
      placeholder={Images.ic_default_user_image}
      name={fullName(order.user)}
      detail={order.delivery_location_details?.delivery_address}
    >
      {children}
    </Party>
    {isOn(order.no_contact_delivery) && <Text style={styles.noContact}>{Strings.noContactDelivery}</Text>}
  </Section>
)

/** The customer's notes for the courier, about the order or about the way to his door. */
export const WishesSection = ({ order: { customer_notes } }: StopProps) =>
  !!customer_notes && (
    <Section title={Strings.CustomerInstructions}>
      <Text style={orderStyles.text}>{customer_notes}</Text>
    </Section>
  )

/** The items of the order. `children` are drawn below them. */
export const ItemsSection = ({ order, children }: StopProps) => (
  <Section title={Strings.Order_Details} note={jobNumber(order.order_number)}>
    <View role="list" aria-label={Strings.Order_Details} style={styles.items}>
      {listOf(order.order_items).map(({ quantity, product_details }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: one product may be ordered in several variants
        <View key={index} role="listitem" style={orderStyles.row}>
          <Text style={[orderStyles.name, styles.quantity]}>{`${quantity ?? 1}x`}</Text>
          <Text style={[orderStyles.text, orderStyles.fill]}>{product_details?.name}</Text>
          <MyNetworkImage
            source={{ uri: product_details?.image || '' }}
            placeholder={Images.ic_place_holder_vendor}
            style={styles.product}
          />
        </View>
      ))}
    </View>
    {children}
  </Section>
)

export const orderStyles = StyleSheet.create({
  section: {
    padding: SizeScale.size16,
    gap: SizeScale.size12,
    borderBottomWidth: 1,
    borderColor: Colors.BlackColor300,
  },
  row: { flexDirection: 'row', alignItems: 'center', gap: SizeScale.size12 },
  fill: { flex: 1 },
  icon: { width: 24, height: 24 },
  heading: textStyle('semibold', 15, Colors.BlackColor700),
  name: textStyle('semibold', 18),
  text: textStyle('regular', 17),
  detail: textStyle('regular', 15, Colors.BlackColor700),
  /** The main button at the bottom of a screen. */
  step: { height: SizeScale.size56, margin: SizeScale.size16 },
})

const outline = { borderWidth: 1, borderColor: Colors.BlackColor400, borderRadius: 24 }

const styles = StyleSheet.create({
  portrait: { width: 44, height: 44, borderRadius: 22 },
  round: { ...outline, width: 48, height: 48, alignItems: 'center', justifyContent: 'center' },
  call: {
    ...outline,
    minHeight: 48,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: SizeScale.size8,
    paddingHorizontal: SizeScale.size12,
  },
  callIcon: { width: 28, height: 28 },
  noContact: textStyle('semibold', 16, Colors.RedColor900),
  items: { gap: SizeScale.size8 },
  quantity: { minWidth: 32 },
  product: { width: 44, height: 44, borderRadius: SizeScale.size8 },
})
