import { useCallback } from 'react'
import { NavigationService } from '#/core/navigation/NavigationService'
import { commissionFor, isExpired } from '#/features/account/planRules'
import { driverId } from '#/features/account/signedIn'
import {
  type CommissionValue,
  SubscriptionApi,
  type SubscriptionPlan,
} from '#/features/account/subscriptionApis'
import type { AssignedPlan } from '#/net/clients/DriverHomeApi'
import { DriverProfileApi } from '#/net/clients/DriverProfileApi'
import { companyId } from '#/net/clients/fields'
import { type Load, useLoaded } from '#/ui/screen/useLoaded'

export type ValidPlan = {
  subscription: SubscriptionPlan
  assignedSubscription: AssignedPlan
  commissionValue?: CommissionValue
}

/** A plan that is running, or the key of the text that says why there is none. */
type Standing =
  | ValidPlan
  | {
      errorMessage: 'Error_5002' | 'no_subscription_assigned' | 'subscription_expired_or_removed'
      assignedSubscription?: AssignedPlan
    }

const standingWith =
  (service_type_id: number): Load<Standing> =>
  async (onSuccess, onError) => {
    const vehicleType = await DriverProfileApi.getAssignedVehicleTypeId(service_type_id)
    if (!vehicleType) return onSuccess({ errorMessage: 'Error_5002' })

    const judge = (assignedSubscription: AssignedPlan | undefined) => {
      if (!assignedSubscription?.commission_id) return onSuccess({ errorMessage: 'no_subscription_assigned' })
      SubscriptionApi.getSubscriptionDetails(
        assignedSubscription.commission_id,
        subscription =>
          onSuccess(
            !subscription || isExpired(subscription, assignedSubscription)
              ? { errorMessage: 'subscription_expired_or_removed', assignedSubscription }
              : {
                  subscription,
                  assignedSubscription,
                  commissionValue: commissionFor(subscription, vehicleType),
                },
          ),
        onError,
      )
    }
    SubscriptionApi.getSubscriptionAssigned({ service_type_id, driver_id: driverId() }, judge, onError)
  }

export function useSubscription(serviceType: number) {
  const standing = useLoaded<Standing>(
    useCallback((...callbacks) => standingWith(serviceType)(...callbacks), [serviceType]),
  )
  return {
    standing,
    onClickSubscribeNow: () =>
      NavigationService.navigate('SubscribeNow', { serviceType, onSubscribed: standing.reload }),
    onStopAutoRenew() {
      const commission_id = standing.data?.assignedSubscription?.commission_id
      SubscriptionApi.stopAutoRenewSubscription(
        { company_id: companyId(), driver_id: driverId(), commission_id },
        standing.reload,
      )
    },
  }
}
