import { useRoute } from '@react-navigation/native'
import { useCallback, useEffect, useEffectEvent, useState } from 'react'
import type { Id } from '#/base/ids'
import { NavigationService, openScreens } from '#/core/navigation/NavigationService'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { store } from '#/core/store/store'
import { commissionFor } from '#/features/account/planRules'
import { driverId } from '#/features/account/signedIn'
import {
  type CommissionValue,
  type SubscriptionPlan,
  SubscriptionPlanApi,
} from '#/features/account/subscriptionApis'
import { tell } from '#/live/notifications/notices'
import { DriverProfileApi } from '#/net/clients/DriverProfileApi'
import { Strings } from '#/strings/Strings'
import { AlertDialog } from '#/ui/dialogs/AlertDialog'
import { keepAsker } from '#/ui/dialogs/createLayer'
import { showErrorToast } from '#/ui/dialogs/toasts'
import { useLoaded } from '#/ui/screen/useLoaded'

/** A plan, and what it charges for the driver's own vehicle type. */
export type PlanOffer = { plan: SubscriptionPlan; commission: CommissionValue }

const offersFor = (plans: SubscriptionPlan[], vehicleType: Id): PlanOffer[] =>
  plans.flatMap(plan => {
    const commission = commissionFor(plan, vehicleType)
    return commission ? { plan, commission } : []
  })

/**
 * The purchases that the server has not answered yet. A driver who leaves the screen and comes back finds his purchase
 * here; otherwise he could pay for the plan twice.
 */
const purchases = new Map<string, Promise<boolean>>()

/** The token is part of the name, because a purchase may get no answer any more once its session has ended. */
const purchaseFor = (serviceType: number) => `${store.getState().session.token} ${serviceType}`

function buy(driver_id: Id, subscription: Id, serviceType: number): void {
  const name = purchaseFor(serviceType)
  const isBought = new Promise<boolean>(resolve =>
    SubscriptionPlanApi.assignSubscription(
      { driver_id, subscription },
      serviceType,
      () => resolve(true),
      () => resolve(false),
    ),
  )
  purchases.set(name, isBought)
  isBought.then(() => purchases.delete(name))
}

export function useSubscribeNow({ serviceType, onSubscribed }: RouteParams['SubscribeNow']) {
  const route = useRoute()
  const [selectedItem, onClickedPlanSelect] = useState<Id>()
  const [isBuying, setIsBuying] = useState(false)
  const close = () => NavigationService.close(route)
  const offers = useLoaded<PlanOffer[]>(
    useCallback(
      async (onSuccess, onError) => {
        const vehicle_type_id = await keepAsker(DriverProfileApi.getAssignedVehicleTypeId(serviceType))
        if (!vehicle_type_id) return onSuccess([])
        SubscriptionPlanApi.getSubscriptionList(
          { service_type_id: serviceType, vehicle_type_id },
          reply => onSuccess(reply ? offersFor(reply.subscription_list, vehicle_type_id) : []),
          onError,
        )
      },
      [serviceType],
    ),
  )

  /** For a driver who has left this screen, or has accepted a job meanwhile. */
  const tellElsewhere = () =>
    tell({
      topic: 'plan',
      title: Strings.SubscriptionHeaderTitle,
      message: Strings.subscription_assigned_message,
    })

  /**
   * The screen beneath hears of the purchase at once, or it would go on offering the plan, and the driver could buy it
   * twice. For the same reason this screen closes together with the notice, whatever ends that.
   */
  function announce(): void {
    onSubscribed?.()
    if (!NavigationService.isOpen(route)) {
      // If the driver has opened the plans again, that new screen tells him.
      if (openScreens().every(({ name }) => name !== route.name)) tellElsewhere()
      return
    }
    AlertDialog.show({
      screen: route.key,
      title: Strings.SubscriptionHeaderTitle,
      message: Strings.subscription_assigned_message,
      cancelable: false,
      positiveButton: { title: Strings.btnOkay, onPress: AlertDialog.hide },
      onClosed() {
        if (NavigationService.isOpen(route)) close()
        else tellElsewhere()
      },
    })
  }

  function awaitPurchase(): void {
    const purchase = purchases.get(purchaseFor(serviceType))
    if (!purchase) return
    setIsBuying(true)
    purchase.then(isBought => {
      setIsBuying(false)
      if (isBought) announce()
    })
  }
  const awaitEarlier = useEffectEvent(awaitPurchase)
  useEffect(() => awaitEarlier(), [])

  function onClickedSubscribeNow(): void {
    const driver_id = driverId()
    if (selectedItem === undefined) showErrorToast(Strings.msg_select_subscription)
    else if (driver_id) {
      buy(driver_id, selectedItem, serviceType)
      awaitPurchase()
    }
  }

  return { offers, selectedItem, isBuying, close, onClickedPlanSelect, onClickedSubscribeNow }
}
