import { useRoute } from '@react-navigation/native'
import { useCallback, useState } from 'react'
import { type Id, isSameId } from '#/base/ids'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { commissionFor } from '#/features/account/planRules'
import { driverId } from '#/features/account/signedIn'
import {
  type CommissionValue,
  SubscriptionApi,
  type SubscriptionPlan,
  SubscriptionPlanApi,
} from '#/features/account/subscriptionApis'
import { DriverProfileApi } from '#/net/clients/DriverProfileApi'
import { watchCalls } from '#/platform/reachability'
import { Strings } from '#/strings/Strings'
import { AlertDialog } from '#/ui/dialogs/AlertDialog'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { Snackbar } from '#/ui/dialogs/Snackbar'
import { showErrorToast } from '#/ui/dialogs/toasts'
import { useLoaded } from '#/ui/screen/useLoaded'

const NO_END = -1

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
        const hasLostCall = watchCalls()
        const vehicle_type_id = await DriverProfileApi.getAssignedVehicleTypeId(serviceType)
        if (!vehicle_type_id) return hasLostCall() ? onError() : onSuccess([])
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
      title: Strings.SubscriptionHeaderTitle,
      message: Strings.subscription_assigned_message,
      cancelable: false,
      positiveButton: { title: Strings.btnOkay, onPress: AlertDialog.hide },
      onClosed: () => NavigationService.close(route),
    })
  }

  /** The server may have sold the plan although its reply was lost, and a second press would pay for it again. */
  function announceIfBought(driver_id: Id, planId: Id): void {
    ProgressDialog.show()
    SubscriptionApi.getSubscriptionAssigned(
      { service_type_id: serviceType, driver_id },
      assigned => {
        ProgressDialog.hide()
        const end = Number(assigned?.end_date)
        if (!isSameId(assigned?.commission_id, planId) || !(end === NO_END || end * 1000 > Date.now())) return
        Snackbar.hide()
        announce()
      },
      ProgressDialog.hide,
    )
  }

  function onClickedSubscribeNow(): void {
    const driver_id = driverId()
    if (selectedItem === undefined) showErrorToast(Strings.msg_select_subscription)
    else if (driver_id)
      SubscriptionPlanApi.assignSubscription(
        { driver_id, subscription: selectedItem },
        announce,
        errorCode => {
          if (errorCode === undefined) announceIfBought(driver_id, selectedItem)
        },
      )
  }

  return { offers, selectedItem, onClickedPlanSelect, onClickedSubscribeNow }
}
