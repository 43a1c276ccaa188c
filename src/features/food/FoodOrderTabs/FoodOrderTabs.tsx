/*
 * Puts the driver's own orders and the open ones in two tabs and holds the vendor filter for the
 * first. The list of own orders reports its vendors through setVendorList; the header then offers
 * them in a sheet, and the chosen id goes back down to the list through the ListProps context.
 */
import type { StackScreenProps } from '@react-navigation/stack'
import { createContext, use, useState } from 'react'
import { type Id, isSameId } from '#/base/ids'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import type { RouteParams } from '#/core/navigation/RouteParams'
import type { FoodVendor } from '#/core/records/food'
import { Strings } from '#/strings/Strings'
import { SingleSelectSheet } from '#/ui/choices/SingleSelectSheet'
import { BottomAlertDialog } from '#/ui/dialogs/BottomAlertDialog'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { MyTabs } from '#/ui/screen/MyTabs'
import { NewFoodOrder } from './NewFoodOrder'
import type { OrderListProps } from './useOrderList'

/**
 * The id of the row for all vendors. It exists only inside the sheet: chooseVendor turns it into
 * undefined before it reports the choice.
 */
const ALL = -1

// The tabs get no props, so these come by a context. Components made anew with each drawing would start afresh each
// time.
const ListProps = createContext<OrderListProps>({})
const MyOrders = () => <NewFoodOrder {...use(ListProps)} isFromCurrentOrder />
/**
 * Takes only the area from the context. With the rest, the filter would hide open orders, and
 * their vendors would replace those of the driver's own orders.
 */
const NewOrders = () => <NewFoodOrder serviceAreadID={use(ListProps).serviceAreadID} />

function chooseVendor(
  vendors: FoodVendor[],
  selected: Id | undefined,
  onChoice: (id: Id | undefined) => void,
) {
  BottomAlertDialog.show({
    title: Strings.select_vendor,
    cancelable: true,
    extraView: (
      <SingleSelectSheet<FoodVendor>
        title={Strings.select_vendor}
        data={[{ user_id: ALL, title: Strings.all_vendors }, ...vendors]}
        keyName="user_id"
        value="title"
        preSelectedItem={vendors.find(({ user_id }) => isSameId(user_id, selected))}
        submitBtnText={Strings.apply}
        onSubmitClick={({ user_id }) => {
          BottomAlertDialog.hide()
          // No selection means no filter: a choice of -1 reports undefined, a choice of 7 reports
          // 7.
          onChoice(isSameId(user_id, ALL) ? undefined : user_id)
        }}
      />
    ),
  })
}

/** The driver's own orders, which he can filter by vendor, and the open orders that he can accept. */
export function FoodOrderTabs({ route }: StackScreenProps<RouteParams, 'FoodOrderTabs'>) {
  const { serviceAreadID, page = 0 } = route.params ?? {}
  const [tab, setTab] = useState(page)
  // The setter goes down as setVendorList, on which an effect of the list depends. React keeps a
  // state setter the same, so that effect does not run again with each redraw.
  const [vendors, setVendorList] = useState<FoodVendor[]>([])
  const [selectedVendorId, setSelectedVendorId] = useState<Id>()
  const filter = {
    image: Images.ic_SideSettingIcon,
    imageStyle: { tintColor: Colors.Defaultwhite },
    label: Strings.select_vendor,
    onPress: () => chooseVendor(vendors, selectedVendorId, setSelectedVendorId),
  }
  // The filter needs the first tab and at least two vendors, since with one there is nothing to
  // choose.
  return (
    <MainContainer
      isWide
      header={{ ...backHeader(Strings.Orderslabel), right: tab === 0 && vendors.length > 1 ? [filter] : [] }}
    >
      <ListProps value={{ serviceAreadID, setVendorList, selectedVendorId }}>
        <MyTabs
          page={page}
          tabs={[
            { name: Strings.myOrder, component: MyOrders },
            { name: Strings.myNewOrder, component: NewOrders },
          ]}
          onChangeTab={({ i }) => setTab(i)}
        />
      </ListProps>
    </MainContainer>
  )
}
