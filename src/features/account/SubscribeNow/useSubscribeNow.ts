import { useRoute } from '@react-navigation/native'
import { useCallback, useState } from 'react'
import type { Id } from '#/base/ids'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { commissionFor } from '#/features/account/planRules'
import { driverId } from '#/features/account/signedIn'
import {
  type CommissionValue,
  type SubscriptionPlan,
  SubscriptionPlanApi,
} from '#/features/account/subscriptionApis'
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

export function useSubscribeNow({ serviceType, onSubscribed }: RouteParams['SubscribeNow']) {
  const route = useRoute()
  const [selectedItem, onClickedPlanSelect] = useState<Id>()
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

  /** A list that still offered the plan would sell it twice, so it is told at once, and this screen never stays. */
  function announce(): void {
    onSubscribed?.()
    AlertDialog.show({
      screen: route.key,
      title: Strings.SubscriptionHeaderTitle,
      message: Strings.subscription_assigned_message,
      cancelable: false,
      positiveButton: { title: Strings.btnOkay, onPress: AlertDialog.hide },
      onClosed: () => NavigationService.close(route),
    })
  }

  function onClickedSubscribeNow(): void {
    const driver_id = driverId()
    if (selectedItem === undefined) showErrorToast(Strings.msg_select_subscription)
    else if (driver_id)
      SubscriptionPlanApi.assignSubscription({ driver_id, subscription: selectedItem }, serviceType, announce)
  }

  return { offers, selectedItem, onClickedPlanSelect, onClickedSubscribeNow }
}
