import { useEffect, useState } from 'react'
import type { Id } from '#/base/ids'
import { COMMON_USER_TYPE_PASSENGER } from '#/config/codes/Constants'
import { isOn } from '#/config/codes/isOn'
import { store } from '#/core/store/store'
import { tripApi } from '#/net/clients/tripApi'
import { showFailureToast } from '#/ui/dialogs/toasts'

/**
 * What the driver learns about a rider before he accepts: how many trips he has made, and whether the company has
 * verified him.
 */
export function useRider(id: Id | undefined) {
  const [userTripsCount, setUserTripsCount] = useState<number>()
  const [isUserVerified, setIsUserVerified] = useState<boolean>()

  useEffect(() => {
    if (!id) return
    tripApi.getUserTripCount(
      { user_type: COMMON_USER_TYPE_PASSENGER, user_id: id },
      ({ count }) => setUserTripsCount(count === undefined ? undefined : Number(count)),
      showFailureToast,
    )
    if (store.getState().session.company_config?.module_config.verified_user_enabled === 'Y')
      tripApi.getTripUser(id, ({ user }) => setIsUserVerified(isOn(user.is_verified)))
  }, [id])

  return { userTripsCount, isUserVerified }
}
