import { findPlace } from '../town/places.ts'
import { corner, REACH } from '../town/streets.ts'
import { asText, type Place, placeAt, pointAt, town } from '../town/town.ts'
import type { DeskAction } from './DeskAction.ts'
import { success } from './http.ts'
import type { Route } from './Route.ts'
import type { World } from './World.ts'
import { perWorld } from './World.ts'

const LAST_CHANGE = 1_767_225_600

const blocks = (west: number, south: number, east: number, north: number): Place[] =>
  [corner(west, south), corner(east, south), corner(east, north), corner(west, north)].map(placeAt)

const oldTown = blocks(-REACH, -REACH, 2, REACH)

const [airportEast, airportNorth] = pointAt(findPlace('Lark Island Airport') ?? town)

/** Fares depend on the zones in which a trip begins and ends. */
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

/** Around the stadium more people want to go home than there are cars. */
const surgeArea = blocks(-REACH, -5, -3, -2)

const surgeIn = perWorld(() => ({ isOn: true }))

const SURGE = 1.5

/** By how much the price of a trip that begins there is multiplied. */
export function surgeAt(world: World, place: Place): number {
  const surge = surgeIn(world)
  const isBetween = (role: keyof Place) => {
    const ends = surgeArea.map(end => end[role])
    return place[role] >= Math.min(...ends) && place[role] <= Math.max(...ends)
  }
  return surge.isOn && isBetween('latitude') && isBetween('longitude') ? SURGE : 1
}

/** The server writes coordinates as texts here. */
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
    answer: () => success({ service_area: [{ id: 1, area_geofence: asText(oldTown) }] }),
  },
]

export const areaActions: DeskAction[] = [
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
