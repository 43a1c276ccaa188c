import { findPlace } from '../town/places.ts'
import { corner, REACH } from '../town/streets.ts'
import { asText, type Place, placeAt, pointAt, town } from '../town/town.ts'
import type { DeskAction } from './DeskAction.ts'
import { driverWithId, perDriver, worksFor } from './drivers.ts'
import { success } from './http.ts'
import type { Route } from './Route.ts'
import { SERVICE } from './services.ts'
import type { World } from './World.ts'
import { perWorld } from './World.ts'

const LAST_CHANGE = 1_767_225_600

const blocks = (west: number, south: number, east: number, north: number): Place[] =>
  [corner(west, south), corner(east, south), corner(east, north), corner(west, north)].map(placeAt)

const oldTown = blocks(-REACH, -REACH, 2, REACH)

/** The service areas of couriers. A courier is told of an open order if its vendor is in one of his areas. */
const serviceAreas = [
  { id: 1, title: 'Old Town', area: oldTown },
  { id: 2, title: 'East Side', area: blocks(2, -REACH, REACH, REACH) },
]

const servedBy = perDriver(() => ({ areas: serviceAreas.slice(0, 1) }))

const BOTH = 'both'

/** Whether a place lies in the rectangle around these corners. */
function isWithin(corners: Place[], place: Place): boolean {
  const isBetween = (role: keyof Place) => {
    const ends = corners.map(end => end[role])
    return place[role] >= Math.min(...ends) && place[role] <= Math.max(...ends)
  }
  return isBetween('latitude') && isBetween('longitude')
}

export const serviceAreaAt = (place: Place) => serviceAreas.find(({ area }) => isWithin(area, place))?.id

const [airportEast, airportNorth] = pointAt(findPlace('Lark Island Airport') ?? town)

/** The zones of the company. A fare depends on those in which the trip begins and ends. */
const zones = [
  { zone_id: 1, title: 'Old Town', area: oldTown },
  {
    zone_id: 2,
    title: 'Airport',
    area: [
      [-900, -300],
      [300, -300],
      [300, 500],
      [-900, 500],
    ].map(([east = 0, north = 0]) => placeAt([airportEast + east, airportNorth + north])),
  },
]

/** The area around the stadium, where more people want to go home than there are cars. */
const surgeArea = blocks(-REACH, -5, -3, -2)

const surgeIn = perWorld(() => ({ isOn: true }))

const SURGE = 1.5

/** The factor for the price of a trip that begins there. */
export function surgeAt(world: World, place: Place): number {
  return surgeIn(world).isOn && isWithin(surgeArea, place) ? SURGE : 1
}

/** In these replies the server sends coordinates as texts. */
const asTexts = ({ latitude, longitude }: Place) => ({
  latitude: String(latitude),
  longitude: String(longitude),
})

export const areaRoutes: Route[] = [
  {
    method: 'GET',
    path: 'v3.2/zone/list',
    needs: ['last_updated_at'],
    answer(_, { params }) {
      const isKnown = Number(params.last_updated_at) === LAST_CHANGE
      return success({
        last_updated_at: LAST_CHANGE,
        zone: isKnown
          ? []
          : zones.map(({ area, ...zone }) => ({ ...zone, geofence_area: area.map(asTexts) })),
      })
    },
  },
  {
    method: 'GET',
    path: 'v3/surgeprice/location_surge',
    needs: ['company_id'],
    answer: world => success({ SurgeLocation: surgeIn(world).isOn ? [{ geofence: surgeArea }] : [] }),
  },
  {
    method: 'GET',
    path: 'v3.2/partner/service_area/:driver_id',
    answer(_world, _request, driver) {
      const areas = worksFor(driver, SERVICE.food) ? servedBy(driver).areas : []
      return success({ service_area: areas.map(({ id, area }) => ({ id, area_geofence: asText(area) })) })
    },
  },
]

export const areaActions: DeskAction[] = [
  {
    name: 'service-area',
    label: "Set a courier's service areas",
    fields: () => ({ driver: '1', areas: BOTH }),
    choices: { areas: [BOTH, ...serviceAreas.map(({ title }) => title), 'none'] },
    run(world, { driver, areas }) {
      servedBy(driverWithId(world, driver)).areas = serviceAreas.filter(
        ({ title }) => areas === BOTH || areas === title,
      )
    },
  },
  {
    name: 'surge',
    label: 'Set the surge at the stadium',
    fields: world => ({ on: surgeIn(world).isOn ? 'Y' : 'N' }),
    run(world, { on }) {
      const surge = surgeIn(world)
      surge.isOn = on === 'Y'
    },
  },
]
