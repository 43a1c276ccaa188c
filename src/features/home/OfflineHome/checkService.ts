import type { Coordinates } from '#/base/geo'
import type { Id } from '#/base/ids'
import { TRIP_TYPE_FOOD_DELIVERY } from '#/config/codes/Constants'
import { store } from '#/core/store/store'
import { workInHand } from '#/live/inHand/heldJobs'
import { isServedAt, untilRegionsKnown } from '#/live/location/operationArea'
import { DriverHomeApi } from '#/net/clients/DriverHomeApi'
import { isRefusal, NoAnswer } from '#/net/request/answerOf'
import { hasPlanEnded } from '#/rules/driverServices'
import { isBoundToArea } from '#/rules/foodAreas'
import { eligibilityErrors, type ServiceEligibilityError } from './ServiceEligibilityError'

export type CheckResult = {
  errors: ServiceEligibilityError[]
  /** False if the server has refused a question of the check, or not answered it. Then the service is not chosen. */
  isComplete: boolean
}

/** Returns the places where the driver may be now, or nothing until the phone knows. */
type Where = () => readonly Coordinates[] | undefined

/**
 * Read anew before each call: if the driver has signed out meanwhile, a call would tell him that his session has
 * expired.
 */
function driver(): Id {
  const { id } = store.getState().session.user ?? {}
  if (!id) throw new NoAnswer()
  return id
}

/** As long as the driver's position is not known, he counts as inside the region. */
async function findRegionErrors(service: number, where: Where): Promise<ServiceEligibilityError[]> {
  if (!(await untilRegionsKnown())) throw new NoAnswer()
  const places = where()
  return !places || isServedAt(places, [service]) ? [] : [eligibilityErrors.outOfRegion()]
}

const checkForLowBalance = (service: number) =>
  new Promise<CheckResult>(resolve => {
    const answer = (isComplete: boolean, ...errors: ServiceEligibilityError[]) =>
      resolve({ errors, isComplete })
    DriverHomeApi.checkLowBalanceAPI(
      { service_type: service, driver_id: driver() },
      reply => {
        if (!reply) return answer(true, eligibilityErrors.lowBalance())
        if (reply.limit_crossed === 'Y') return answer(true, eligibilityErrors.limitCrossed())
        answer(true)
      },
      errorCode =>
        answer(
          false,
          errorCode === undefined ? eligibilityErrors.notChecked() : eligibilityErrors.lowBalance(),
        ),
    )
  })

async function checkDriving(service: number, where: Where): Promise<CheckResult> {
  const errors: ServiceEligibilityError[] = []
  const plan = await DriverHomeApi.getSubscriptionAssigned({ service_type_id: service, driver_id: driver() })
  if (!plan?.commission_id) errors.push(eligibilityErrors.noSubscription())
  else if (hasPlanEnded(plan)) errors.push(eligibilityErrors.subscriptionExpired())
  const balance = await checkForLowBalance(service)
  // Asked last, because the phone may need a moment to find its position.
  const ofRegion = await findRegionErrors(service, where)
  return { ...balance, errors: [...errors, ...ofRegion, ...balance.errors] }
}

/** Rejects if no answer came. */
const hasServiceArea = () =>
  new Promise<boolean>((resolve, reject) => {
    DriverHomeApi.getServiceAreaList(
      driver(),
      reply => resolve(!!reply?.service_area?.length),
      errorCode => (errorCode === undefined ? reject(new NoAnswer()) : resolve(false)),
    )
  })

async function checkFood(where: Where): Promise<CheckResult> {
  const config = store.getState().session.company_config?.delivery_config
  const errors: ServiceEligibilityError[] = []
  if (isBoundToArea() && !(await hasServiceArea())) errors.push(eligibilityErrors.noServiceArea())

  if (config?.partner_subscription_enable === 'Y') {
    const reply = await DriverHomeApi.getPartnerSubscriptionAssigned(driver())
    if (!reply?.current_plan?._id) errors.push(eligibilityErrors.noFoodSubscription())
    errors.push(...(await findRegionErrors(TRIP_TYPE_FOOD_DELIVERY, where)))
  }
  return { errors, isComplete: true }
}

/** Finds the reasons that keep the driver from working a service, in the order in which they are checked. */
export async function checkService(service: number, where: Where): Promise<CheckResult> {
  // The driver must be able to finish work that he has begun.
  if (workInHand().some(({ type }) => type === service)) return { errors: [], isComplete: true }
  try {
    return await (service === TRIP_TYPE_FOOD_DELIVERY ? checkFood(where) : checkDriving(service, where))
  } catch (failure) {
    const error = isRefusal(failure) ? eligibilityErrors.noSubscription() : eligibilityErrors.notChecked()
    return { errors: [error], isComplete: false }
  }
}
