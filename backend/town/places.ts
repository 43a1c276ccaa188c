import { nearestSpot, pointOn, stretches } from './directions.ts'
import { streets } from './streets.ts'
import { type Place, placeAt, pointAt } from './town.ts'
import { townPlaces } from './townPlaces.ts'

const TOWN = 'Larkhaven'

/** In metres. A place that is further from a street than this has no address. */
const FARTHEST = 500

/** How many house numbers each block of a street has. */
const HOUSES = 100

export function addressOf(place: Place): string | undefined {
  const { stretch, share, metresAway } = nearestSpot(place)
  if (metresAway > FARTHEST) return undefined
  const house = HOUSES * stretch.block + Math.min(Math.floor(share * HOUSES), HOUSES - 1)
  return `${house} ${stretch.street.name}, ${TOWN}`
}

/** Finds a place by its name, or a house by its address. */
export function findPlace(name: string): Place | undefined {
  const known = townPlaces.find(place => place.name === name)
  if (known) return known
  const [, house, street] = /^(\d+) (.+)$/.exec(name) ?? []
  const block = Math.floor(Number(house) / HOUSES)
  const stretch = stretches.find(each => each.street.name === street && each.block === block)
  return stretch && placeAt(pointOn(stretch, (Number(house) % HOUSES) / HOUSES))
}

type Suggestion = Partial<Place> & { place_id: string; primary_text: string; full_text: string }

/**
 * A suggestion for the search. It contains the position of a named place, but not that of a house: `findPlace` finds
 * that.
 */
function suggest(name: string): Suggestion {
  const known = townPlaces.find(place => place.name === name)
  if (!known) return { place_id: name, primary_text: name, full_text: `${name}, ${TOWN}` }
  const { latitude, longitude } = known
  return {
    place_id: name,
    primary_text: name,
    full_text: `${name}, ${addressOf(known)}`,
    latitude,
    longitude,
  }
}

/** The places and houses that match a typed text, the nearest first. */
export function searchPlaces(text: string, near: Place): Suggestion[] {
  const [, house, name = ''] = /^(\d*)\s*(.*)$/.exec(text.trim().toLowerCase()) ?? []
  if (!name) return []
  const isMeant = (each: { name: string }) => each.name.toLowerCase().includes(name)
  const names = [
    ...townPlaces.filter(isMeant).map(place => place.name),
    ...streets.filter(isMeant).map(street => `${house || HOUSES} ${street.name}`),
  ]
  const [east, north] = pointAt(near)
  const metresTo = (each: string) => {
    const [x, y] = pointAt(findPlace(each) ?? near)
    return Math.hypot(x - east, y - north)
  }
  return names
    .filter(findPlace)
    .sort((a, b) => metresTo(a) - metresTo(b))
    .map(suggest)
}
