/*
 * Keeps a list of saved places for each driver and answers the calls that add, list, change and
 * remove them. Changing and removing both go through replace, which differs only in whether it
 * gets a new place to put in. Lists are not altered in place: a new array is stored for the driver
 * each time.
 */
import type { Driver } from '../../core/drivers.ts'
import { type ApiRequest, refusal, success } from '../../core/http.ts'
import type { Route } from '../../core/Route.ts'
import type { World } from '../../core/World.ts'
import { perWorld } from '../../core/World.ts'

type SavedPlace = { id: number; type: number; address: string; latitude: number; longitude: number }

/** The places that drivers want to find again. */
const savedPlacesIn = perWorld(() => ({ count: 0, byDriver: new Map<Driver, SavedPlace[]>() }))

/**
 * The empty list for a driver without places is not stored, so whoever adds one must set the list
 * in the map.
 */
const placesOf = (world: World, driver: Driver) => savedPlacesIn(world).byDriver.get(driver) ?? []

const placeIn = ({ type, location, latitude, longitude }: ApiRequest['params']) => ({
  type: Number(type),
  address: String(location),
  latitude: Number(latitude),
  longitude: Number(longitude),
})

/** Replaces a saved place by others, or removes it if there are none. It must be in this driver's list. */
function replace(world: World, driver: Driver, locationId: unknown, ...others: SavedPlace[]) {
  const places = placesOf(world, driver)
  const index = places.findIndex(({ id }) => String(id) === String(locationId))
  if (index < 0) return refusal('You have no such place')
  savedPlacesIn(world).byDriver.set(driver, places.toSpliced(index, 1, ...others))
  return success({ location_id: places[index]?.id })
}

const fields = ['type', 'location', 'latitude', 'longitude']
const own = 'v3.2/passenger/locations/:user_id'

export const savedPlaceRoutes: Route[] = [
  {
    method: 'POST',
    path: 'v3.2/passenger/locations',
    needs: ['user_id', ...fields],
    answer(world, { params }, driver) {
      // The count is shared by all drivers of a world and never goes down, so the id of a removed
      // place is not given out again.
      const id = ++savedPlacesIn(world).count
      savedPlacesIn(world).byDriver.set(driver, [...placesOf(world, driver), { id, ...placeIn(params) }])
      return success({ location_id: id })
    },
  },
  {
    method: 'GET',
    path: own,
    answer: (world, _, driver) => success({ location: placesOf(world, driver) }),
  },
  {
    method: 'PUT',
    path: own,
    needs: ['location_id', ...fields],
    // The new entry takes over the id from the call and the old position in the list.
    answer: (world, { params }, driver) =>
      replace(world, driver, params.location_id, { id: Number(params.location_id), ...placeIn(params) }),
  },
  {
    method: 'DELETE',
    path: own,
    needs: ['location_id'],
    answer: (world, { params }, driver) => replace(world, driver, params.location_id),
  },
]
