import { useRoute } from '@react-navigation/native'
import { useCallback, useEffect, useEffectEvent, useState } from 'react'
import type { Id } from '#/base/ids'
import { keepAsker } from '#/core/navigation/asker'
import { NavigationService, openScreens } from '#/core/navigation/NavigationService'
import type { RouteParams } from '#/core/navigation/RouteParams'
import type { PlanPurchase } from '#/core/store/SessionRecord'
import { setSessionField, store } from '#/core/store/store'
import { commissionFor } from '#/features/account/planRules'
import { driverId } from '#/features/account/signedIn'
import {
  type CommissionValue,
  findPurchase,
  type SubscriptionPlan,
  SubscriptionPlanApi,
} from '#/features/account/subscriptionApis'
import { tell } from '#/live/notifications/notices'
import { DriverProfileApi } from '#/net/clients/DriverProfileApi'
import { REQUEST_TIMEOUT } from '#/net/request/apiCall'
import { serverTime } from '#/platform/phoneClock'
import { Strings } from '#/strings/Strings'
import { inform } from '#/ui/dialogs/confirm'
import { showErrorToast } from '#/ui/dialogs/toasts'
import { useLoaded } from '#/ui/screen/useLoaded'

/** A plan, and what it charges for the driver's own vehicle type. */
export type PlanOffer = { plan: SubscriptionPlan; commission: CommissionValue }

const offersFor = (plans: SubscriptionPlan[], vehicleType: Id): PlanOffer[] =>
  plans.flatMap(plan => {
    const commission = commissionFor(plan, vehicleType)
    return commission ? { plan, commission } : []
  })

/** Milliseconds between two questions about a purchase whose page has ended. */
const PAUSE = 2000

/**
 * The purchases that the server has not answered yet. A driver who leaves the screen and comes back finds his purchase
 * here; otherwise he could pay for the plan twice. The session keeps the latest one over a reload.
 */
const purchases = new Map<string, Promise<boolean>>()

/** The token is part of the name, because a purchase may get no answer any more once its session has ended. */
const purchaseFor = (serviceType: number) => `${store.getState().session.token} ${serviceType}`

const keptPurchase = () => store.getState().session.plan_purchase

function follow(purchase: PlanPurchase, isBought: Promise<boolean>): Promise<boolean> {
  const name = purchaseFor(purchase.serviceType)
  purchases.set(name, isBought)
  isBought.then(() => {
    purchases.delete(name)
    if (keptPurchase() === purchase) store.dispatch(setSessionField('plan_purchase', undefined))
  })
  return isBought
}

function buy(driver_id: Id, subscription: Id, serviceType: number): void {
  const purchase = { driver_id, subscription, serviceType, openUntil: serverTime() + REQUEST_TIMEOUT }
  store.dispatch(setSessionField('plan_purchase', purchase))
  const isBought = new Promise<boolean>(resolve =>
    SubscriptionPlanApi.assignSubscription(
      { driver_id, subscription },
      serviceType,
      () => resolve(true),
      () => resolve(false),
    ),
  )
  follow(purchase, isBought)
}

/** Nobody hears the answer to a purchase whose page has ended, but the server may still be at work on it. */
const findOutLater = ({ driver_id, subscription, serviceType, openUntil }: PlanPurchase) =>
  new Promise<boolean>(resolve => {
    const look = () =>
      findPurchase([{ driver_id, subscription }, serviceType], () => resolve(true), lookAgain, lookAgain)
    const lookAgain = () => (serverTime() < openUntil ? setTimeout(look, PAUSE) : resolve(false))
    look()
  })

function runningPurchase(serviceType: number): Promise<boolean> | undefined {
  const running = purchases.get(purchaseFor(serviceType))
  const kept = keptPurchase()
  if (running || kept?.serviceType !== serviceType || serverTime() >= kept.openUntil) return running
  return follow(kept, findOutLater(kept))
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
    inform({
      screen: route.key,
      title: Strings.SubscriptionHeaderTitle,
      message: Strings.subscription_assigned_message,
      cancelable: false,
      onClosed() {
        if (NavigationService.isOpen(route)) close()
        else tellElsewhere()
      },
    })
  }

  function awaitPurchase(): void {
    const purchase = runningPurchase(serviceType)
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
