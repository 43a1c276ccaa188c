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

/** The screens through which a job of one service goes. */
type JobRoutes = {
  /** Takes `{ body }`, as the reminder does. */
  popup: RouteName
  reminder?: RouteName
  /** Takes `{ trip: { id } }`; without params it shows the job that the phone keeps. */
  onTrip: RouteName
  /** Takes `{ trip }`. That of an order is where it is delivered, and takes `{ item }`. */
  end?: RouteName
  /** The driver carries several beside all else, and finds them in a list. */
  isFromList?: boolean
  /** The screen of the driver's own jobs and the open ones. Most services have theirs in the home itself. */
  list?: 'ScheduleMain' | 'FoodOrderTabs'
  /** The tab of his own jobs there; the open ones stand in the other. */
  ownTab: 0 | 1
}

const JOB_ROUTES: ByService<JobRoutes> = {
  [TRIP_TYPE_NORMAL]: {
    popup: 'NewRequestScreen',
    reminder: 'ScheduleReminder',
    onTrip: 'OnTrip',
    end: 'Ratings',
    list: 'ScheduleMain',
    ownTab: 1,
  },
  [TRIP_TYPE_RENTAL]: {
    popup: 'RentalNewRequest',
    onTrip: 'RentalOnTrip',
    end: 'RentalRatings',
    ownTab: 1,
  },
  [TRIP_TYPE_PARCEL_DELIVERY]: {
    popup: 'ParcelNewRequest',
    reminder: 'ParcelScheduleReminder',
    onTrip: 'ParcelOnTrip',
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

/** By the job's type, which the server may send as a text. */
export const routesOfJob = (type: Id | undefined): JobRoutes | undefined => rowOf(JOB_ROUTES, Number(type))

const allRoutes: readonly JobRoutes[] = Object.values(JOB_ROUTES)

/** The service of which the route shows a job that runs. */
export const serviceOnTrip = (route: string | undefined): Service | undefined =>
  SERVICES.find(type => JOB_ROUTES[type].onTrip === route)

/** The service whose list shows the driver's own jobs there. The screen opens with its first tab. */
export const serviceInList = (route: string | undefined, tab = 0): Service | undefined =>
  SERVICES.find(type => JOB_ROUTES[type].list === route && JOB_ROUTES[type].ownTab === tab)

/** Whether the route shows a request or a reminder that waits for the driver's answer. */
export const isRequestPopup = (route: string | undefined): boolean =>
  !!route && allRoutes.some(({ popup, reminder }) => route === popup || route === reminder)

/** Whether the route reminds the driver of a job that is his. It waits beneath the requests of others. */
export const isReminder = (route: string | undefined): boolean =>
  !!route && allRoutes.some(({ reminder }) => route === reminder)

/** Whether the route belongs to a job, from its request to its end. */
export const isJobScreen = (route: string): boolean =>
  isRequestPopup(route) || allRoutes.some(({ onTrip, end }) => route === onTrip || route === end)
