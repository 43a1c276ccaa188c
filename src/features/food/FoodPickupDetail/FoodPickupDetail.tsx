import { Image, StyleSheet } from 'react-native'
import { Images } from '#/config/look/Images'
import {
  CallButton,
  CustomerSection,
  ItemsSection,
  NavigationButton,
  orderStyles,
  Party,
  Section,
  WishesSection,
} from '#/features/food/OrderParts'
import { Strings } from '#/strings/Strings'
import { Announcement } from '#/ui/Announcement'
import { Button } from '#/ui/buttons/Button'
import { PopupMenu } from '#/ui/choices/PopupMenu'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { ScrollContainer } from '#/ui/screen/ScrollContainer'
import { type FoodPickupProps, useFoodPickup } from './useFoodPickup'

const Menu = ({ onCancelTrip }: { onCancelTrip: () => void }) => (
  <PopupMenu
    label="More"
    entries={[{ title: Strings.btnCANCEL, onSelect: onCancelTrip }]}
    style={styles.menu}
  >
    <Image source={Images.ic_MoreWallerWhiteIcon} />
  </PopupMenu>
)

/** The driver's screen at the vendor. */
export function FoodPickupDetail(props: FoodPickupProps) {
  const pickup = useFoodPickup(props)
  const { order } = pickup
  const { vendor } = order
  const more = { view: { render: () => <Menu onCancelTrip={pickup.onCancelTrip} /> } }
  return (
    <MainContainer header={{ ...backHeader(Strings.Food_pikup), right: [more] }}>
      <ScrollContainer>
        <WishesSection order={order} />
        <Section>
          <Party picture={vendor?.logo} name={vendor?.title} detail={vendor?.address}>
            <NavigationButton latitude={vendor?.latitude} longitude={vendor?.longitude} />
          </Party>
        </Section>
        <ItemsSection order={order}>
          {!pickup.confirmed && (
            <Button
              title={Strings.procced_to_confirm}
              disabled={!pickup.mayConfirm}
              onPress={pickup.onConfirmItems}
            />
          )}
        </ItemsSection>
        <CustomerSection order={order}>
          <CallButton user={order.user} />
        </CustomerSection>
      </ScrollContainer>
      {pickup.hasArrived && <Announcement text={Strings.complete_pickup} />}
      <Button
        title={pickup.hasArrived ? Strings.complete_pickup : Strings.REACHED_PICKUP_LOCATION}
        disabled={!pickup.mayStep}
        loading={pickup.isSending}
        style={orderStyles.step}
        onPress={pickup.onReachedClicked}
      />
    </MainContainer>
  )
}

const styles = StyleSheet.create({
  menu: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
})
