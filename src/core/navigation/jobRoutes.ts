import type { Id } from '#/base/ids'
import {
  TRIP_TYPE_CARGO,
  TRIP_TYPE_FOOD_DELIVERY,
  TRIP_TYPE_NORMAL,
  TRIP_TYPE_PARCEL_DELIVERY,
  TRIP_TYPE_RENTAL,
} from '#/config/codes/Constants'
import { type ByService, rowOf, SERVICES, type Service } from '#/config/codes/services'
import type { RouteName } from './RouteParams'

/** The screens for the jobs of one service. */
type JobRoutes = {
  /** The screen of a request. Its params are `{ body }`, like those of the reminder. */
  popup: RouteName
  reminder?: RouteName
  /**
   * The screen of a running job. Its params are `{ trip: { id } }`; without them it shows the job that the driver is
   * working on.
   */
  onTrip: RouteName
  /** The screen of a job that the driver has yet to start. Its params are `{ trip: { id } }`. */
  upcoming?: 'UpcomingNormalOnTrip' | 'UpcomingRentalOnTrip' | 'UpcomingParcelOnTrip'
  /**
   * The screen after the end of a job. Its params are `{ trip }`. For a food order it is the screen of the delivery, with
   * the params `{ item }`.
   */
  end?: RouteName
  /** Set if the driver can have several such jobs at the same time, beside others. He opens them from a list. */
  isFromList?: boolean
  /**
   * The screen that lists the driver's own jobs and those open to all. Most services have that list on the home screen.
   */
  list?: 'ScheduleMain' | 'FoodOrderTabs'
  /** The tab with the driver's own jobs in that list. The other tab has those open to all. */
  ownTab: 0 | 1
}

const JOB_ROUTES: ByService<JobRoutes> = {
  [TRIP_TYPE_NORMAL]: {
    popup: 'NewRequestScreen',
    reminder: 'ScheduleReminder',
    onTrip: 'OnTrip',
    upcoming: 'UpcomingNormalOnTrip',
    end: 'Ratings',
    list: 'ScheduleMain',
    ownTab: 1,
  },
  [TRIP_TYPE_RENTAL]: {
    popup: 'RentalNewRequest',
    onTrip: 'RentalOnTrip',
    upcoming: 'UpcomingRentalOnTrip',
    end: 'RentalRatings',
    ownTab: 1,
  },
  [TRIP_TYPE_PARCEL_DELIVERY]: {
    popup: 'ParcelNewRequest',
    reminder: 'ParcelScheduleReminder',
    onTrip: 'ParcelOnTrip',
    upcoming: 'UpcomingParcelOnTrip',
    end: 'ParcelRatings',
    ownTab: 1,
  },
  [TRIP_TYPE_CARGO]: {
    popup: 'CargoNewRequest',
    onTrip: 'CargoOnTrip',
    end: 'CargoRatings',
    isFromList: true,
    ownTab: 0,
  },
  [TRIP_TYPE_FOOD_DELIVERY]: {
    popup: 'FoodNewRequest',
    onTrip: 'FoodLiveTask',
    end: 'FoodDeliverDetail',
    isFromList: true,
    list: 'FoodOrderTabs',
    ownTab: 0,
  },
}

/** The screens for a job of this type. The server may send the type as a text. */
export const routesOfJob = (type: Id | undefined): JobRoutes | undefined => rowOf(JOB_ROUTES, Number(type))

const allRoutes: readonly JobRoutes[] = Object.values(JOB_ROUTES)

/** The service whose running job this route shows. */
export const serviceOnTrip = (route: string | undefined): Service | undefined =>
  SERVICES.find(type => JOB_ROUTES[type].onTrip === route)

/** Whether the route shows a request or a reminder that waits for the driver's answer. */
export const isRequestPopup = (route: string | undefined): boolean =>
  !!route && allRoutes.some(({ popup, reminder }) => route === popup || route === reminder)

/** Whether the route reminds the driver of a job that he has already accepted. Reminders wait beneath new requests. */
export const isReminder = (route: string | undefined): boolean =>
  !!route && allRoutes.some(({ reminder }) => route === reminder)

/** Whether the route belongs to a job, from its request to its end. */
export const isJobScreen = (route: string): boolean =>
  isRequestPopup(route) || allRoutes.some(({ onTrip, end }) => route === onTrip || route === end)
