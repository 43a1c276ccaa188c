import { useFocusEffect } from '@react-navigation/native'
import type { StackScreenProps } from '@react-navigation/stack'
import { useCallback, useEffect, useState, useSyncExternalStore } from 'react'
import { Image, type ImageSourcePropType, StyleSheet, Text, View } from 'react-native'
import { useSelector } from 'react-redux'
import { type Coordinates, placeOf } from '#/base/geo'
import { fullName } from '#/base/joinWords'
import { ORDER_STATUS_PICKED_UP, TRIP_TYPE_FOOD_DELIVERY } from '#/config/codes/Constants'
import { PAYMENT_CASH } from '#/config/codes/paymentCodes'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { handleAndroidBackButton } from '#/core/navigation/AndroidBackButton'
import { NavigationService, navigationRef } from '#/core/navigation/NavigationService'
import type { RouteParams } from '#/core/navigation/RouteParams'
import type { FoodOrder } from '#/core/records/food'
import { isSameJob } from '#/core/store/jobNames'
import { type State, store } from '#/core/store/store'
import { orderStyles } from '#/features/food/OrderParts'
import { statusOf } from '#/features/food/orderInHand'
import { useCash, useGivenTip, useStoredOrder } from '#/features/food/useOrder'
import { WaitingJobs } from '#/jobs/OnTrip/WaitingJobs'
import { endedJob, putDownIfOnlySeen } from '#/live/inHand/heldJobs'
import { openHome, openKeptEnd } from '#/live/inHand/workScreens'
import { formatDate, getTimeFormat } from '#/rules/dates'
import { formatDistance } from '#/rules/distances'
import { jobNumber } from '#/rules/tripTexts'
import { Strings } from '#/strings/Strings'
import { Announcement } from '#/ui/Announcement'
import { Clickable } from '#/ui/buttons/Clickable'
import { MapMarker } from '#/ui/MyMap/MapMarker'
import { MapPolyline } from '#/ui/MyMap/MapPolyline'
import { MyMap } from '#/ui/MyMap/MyMap'
import { backHeader } from '#/ui/screen/backHeader'
import { LoadFailed } from '#/ui/screen/LoadFailed'
import { MainContainer } from '#/ui/screen/MainContainer'
import { MapFrame } from '#/ui/screen/MapFrame'
import { ProgressView } from '#/ui/screen/ProgressView'
import { textStyle } from '#/ui/textStyle'
import { createLiveOrder } from './createLiveOrder'

type LiveOrder = ReturnType<typeof createLiveOrder>

/** The driver finds his other orders from the home, so he can go there while this one is running, and its road goes on. */
function goBack(): true {
  if (navigationRef.canGoBack()) NavigationService.goBack()
  else openHome()
  putDownIfOnlySeen()
  return true
}

function OrderMap({
  order,
  live,
  path,
}: {
  order: FoodOrder
  live: LiveOrder
  path: readonly Coordinates[]
}) {
  const region = useSelector(({ session }: State) => session.current_location?.region)
  const { delivery_latitude, delivery_longitude } = order.delivery_location_details ?? {}
  const vendor = placeOf(order.vendor?.latitude, order.vendor?.longitude)
  const customer = placeOf(delivery_latitude, delivery_longitude)
  return (
    <MyMap
      latitude={region?.latitude}
      longitude={region?.longitude}
      driverIcon={Images.ic_driver_marker}
      onRef={live.onMapRef}
    >
      {path.length > 0 && <MapPolyline coordinates={path} />}
      {vendor && <MapMarker coordinate={vendor} image={Images.ic_PickUpGreenIcon} />}
      {customer && <MapMarker coordinate={customer} image={Images.ic_DropoffBlueIcon} />}
    </MyMap>
  )
}

type CardProps = {
  order: FoodOrder
  /** In metres. Only set for the stop to which the driver is going. */
  distance?: number
  icon: ImageSourcePropType
  label: string
  name: string | undefined
  address: string | undefined
  onPress: () => void
}

function StopCard({ order, distance, icon, label, name, address, onPress }: CardProps) {
  const facts = [
    jobNumber(order.order_number),
    formatDate(order.request_time, getTimeFormat(), false),
    distance !== undefined && formatDistance(distance),
  ]
  return (
    <Clickable style={styles.card} onPress={onPress}>
      {distance !== undefined && <Announcement text={[label, name, address].join(', ')} />}
      <Image source={icon} />
      <View style={orderStyles.fill}>
        <Text style={orderStyles.detail}>{facts.filter(Boolean).join(' • ')}</Text>
        <Text style={styles.label}>{label}</Text>
        {/* The names load after the order. The empty line keeps their space, so that no button moves then. */}
        <Text style={orderStyles.name}>{name || '\u00a0'}</Text>
        <Text style={orderStyles.detail}>{address}</Text>
      </View>
    </Clickable>
  )
}

function LiveOrderView({ given, screenKey }: { given: FoodOrder; screenKey: string }) {
  const [live] = useState(() => createLiveOrder(given, screenKey))
  const { path, distance, hasFailed } = useSyncExternalStore(live.screen.subscribe, live.screen.read)
  const order = useStoredOrder(given.id, undefined)
  useEffect(() => live.open(), [live])
  useFocusEffect(
    useCallback(() => {
      live.getPathDirections()
      return handleAndroidBackButton(goBack)
    }, [live]),
  )

  // The driver may have come back to this screen while the delivery was being sent. Once it has succeeded, the rating
  // opens.
  const isDelivered = useSelector(() =>
    isSameJob(endedJob(), { type: TRIP_TYPE_FOOD_DELIVERY, id: given.id }),
  )
  useFocusEffect(
    useCallback(() => {
      if (isDelivered) openKeptEnd()
    }, [isDelivered]),
  )

  const isPickedUp = !!order && statusOf(order) === ORDER_STATUS_PICKED_UP
  useCash(isPickedUp && Number(order.payment_mode) === PAYMENT_CASH ? order.id : undefined)
  useGivenTip(isPickedUp ? order : undefined)

  const title = Strings.formatString(Strings.order_no, (order ?? given).order_number ?? '')
  const header = backHeader(title, goBack)
  if (!order) {
    return (
      <MainContainer header={header}>
        {hasFailed ? <LoadFailed onRetry={live.getOrderDetails} /> : <ProgressView />}
      </MainContainer>
    )
  }

  return (
    <MainContainer isWide header={header}>
      <MapFrame
        map={
          <>
            <OrderMap order={order} live={live} path={path} />
            <WaitingJobs hasLists />
          </>
        }
      >
        {!isPickedUp && (
          <StopCard
            order={order}
            distance={distance}
            icon={Images.ic_PickUpGreenIcon}
            label={Strings.Food_pikup}
            name={order.vendor?.title}
            address={order.vendor?.address}
            onPress={() => NavigationService.navigate('FoodPickupDetail', { item: order, isPickup: true })}
          />
        )}
        <StopCard
          order={order}
          distance={isPickedUp ? distance : undefined}
          icon={Images.ic_DropoffBlueIcon}
          label={Strings.Food_dropoff}
          name={fullName(order.user)}
          address={order.delivery_location_details?.delivery_address}
          onPress={() => NavigationService.navigate('FoodDeliverDetail', { item: order, isPickup: false })}
        />
      </MapFrame>
    </MainContainer>
  )
}

/** Shows an order on its way. If the driver opens another order from a list, this same screen starts afresh with it. */
export function FoodLiveTask({ route }: StackScreenProps<RouteParams, 'FoodLiveTask'>) {
  const [inHand] = useState(() => ({ id: store.getState().trip.currentTrip.id ?? '' }))
  const given = route.params?.trip ?? inHand
  return <LiveOrderView key={given.id} given={given} screenKey={route.key} />
}

const styles = StyleSheet.create({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: SizeScale.size16,
    padding: SizeScale.size16,
    borderTopWidth: 1,
    borderColor: Colors.BlackColor300,
  },
  label: { marginTop: SizeScale.size4, ...textStyle('bold', 15, Colors.PrimaryColor700) },
})
