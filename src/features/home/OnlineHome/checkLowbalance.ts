import { store } from '#/app/core/store/store'
import { goOffline } from '#/live/channel/goOffline'
import { DriverHomeApi, type Eligibility } from '#/net/clients/DriverHomeApi'

const NOT_ALLOWED = 4002

/** Some replies come without the plan. */
const isBarred = ({ limit_crossed, subscription }: Eligibility) =>
  limit_crossed === 'Y' || subscription?.is_expired === 'Y' || subscription?.is_assigned === 'N'

/** Takes the driver offline if he may no longer work the service. */
export function checkLowbalance(service: number): void {
  DriverHomeApi.checkLowBalanceAPI(
    { service_type: service, driver_id: store.getState().session.user?.id },
    reply => {
      if (reply && isBarred(reply)) goOffline()
    },
    errorCode => {
      if (errorCode === NOT_ALLOWED) goOffline()
    },
  )
}
