/*
 * Gathers the routes, desk actions and panels of the back end into one list of features. The desk
 * collects its actions from this list and builds its page from it, so an action that is not
 * reachable from here cannot be run there. The services are entered as features, and their offers,
 * where they have some, also go to the autopilot. The order counts, both for the desk's page and
 * because the desk takes the first action that has the requested name.
 */
import { areaActions, areaRoutes } from './core/areas.ts'
import { brokerActions } from './core/broker.ts'
import { carActions, carRoutes } from './core/car.ts'
import { companyActions, companyRoutes } from './core/company.ts'
import { disturbanceActions } from './core/disturbances.ts'
import type { Feature } from './core/Feature.ts'
import { mannerActions } from './core/manner.ts'
import { storeRoutes } from './core/objectStore.ts'
import { pushActions, pushRoutes } from './core/push.ts'
import { riderRoutes } from './core/riders.ts'
import { subscriptionRoutes } from './core/subscriptions.ts'
import { userRoutes } from './core/users.ts'
import { vehicleRoutes } from './core/vehicles.ts'
import { walletActions, walletPanel } from './core/wallets.ts'
import { account } from './features/account/account.ts'
import { auth } from './features/auth/auth.ts'
import { cargo, pastCargo } from './features/cargo/cargo.ts'
import { earnings } from './features/earnings/earnings.ts'
import { food } from './features/food/food.ts'
import { pastOrder } from './features/food/orders.ts'
import { home } from './features/home/home.ts'
import { outside } from './features/outside/outside.ts'
import { parcel, pastParcel } from './features/parcel/parcel.ts'
import { payments } from './features/payments/payments.ts'
import { registration } from './features/registration/registration.ts'
import { rental } from './features/rental/rental.ts'
import { pastRental } from './features/rental/rentals.ts'
import { street } from './features/taxi/street.ts'
import { taxi } from './features/taxi/taxi.ts'
import { pastTrip } from './features/taxi/trips.ts'
import { wallet } from './features/wallet/wallet.ts'
import { autopilotWith } from './jobs/autopilot.ts'
import { recollectWith } from './jobs/history.ts'
import { jobActions, jobPanel } from './jobs/jobActions.ts'
import { jobRoutes } from './jobs/jobRoutes.ts'

/**
 * Kept apart from the other features because the list is used twice below: whole, and for the
 * offers alone. A service added here gets into both, but its past jobs must be added to the call
 * of `recollectWith` by hand.
 */
const services = [taxi, street, rental, parcel, cargo, food]

// biome-ignore format: a line for each folder, so that additions do not collide
const areas: Feature[] = [
  home,
  account,
  auth,
  earnings,
  wallet,
  payments,
  outside,
]

// Runs for its effect, once, when this module is first imported. `street` is the one service
// without an entry of its own here.
recollectWith([pastTrip, pastRental, pastParcel, pastCargo, pastOrder])

/** Everything that the back end does, in the order in which the desk shows it. */
export const features: Feature[] = [
  // First, because newcomers wait until the company has let them in.
  registration,
  ...services,
  { title: 'Any job', routes: [...jobRoutes, ...riderRoutes], actions: jobActions, panels: [jobPanel] },
  { title: 'Car', routes: [...carRoutes, ...vehicleRoutes], actions: carActions },
  autopilotWith(services.flatMap(({ offer }) => offer ?? [])),
  ...areas,
  {
    title: 'Accounts',
    routes: [...userRoutes, ...subscriptionRoutes],
    actions: walletActions,
    panels: [walletPanel],
  },
  {
    title: 'Network',
    routes: [...pushRoutes, ...storeRoutes],
    actions: [...disturbanceActions, ...brokerActions, ...pushActions],
  },
  {
    title: 'Company',
    routes: [...companyRoutes, ...areaRoutes],
    actions: [...areaActions, ...companyActions, ...mannerActions],
  },
]
