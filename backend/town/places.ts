import { nearestSpot, pointOn, stretches } from './directions.ts'
import { streets } from './streets.ts'
import { type Place, placeAt, pointAt } from './town.ts'
import { townPlaces } from './townPlaces.ts'

const TOWN = 'Larkhaven'

/** Farther from a street, in metres, nobody has an address. */
const FARTHEST = 500

/** House numbers count the blocks of a street in hundreds. */
const HOUSES = 100

export function addressOf(place: Place): string | undefined {
  const { stretch, share, metresAway } = nearestSpot(place)
  if (metresAway > FARTHEST) return undefined
  const house = HOUSES * stretch.block + Math.min(Math.floor(share * HOUSES), HOUSES - 1)
  return `${house} ${stretch.street.name}, ${TOWN}`
}

/** Where a named place or a house stands. */
export function findPlace(name: string): Place | undefined {
  const known = townPlaces.find(place => place.name === name)
  if (known) return known
  const [, house, street] = /^(\d+) (.+)$/.exec(name) ?? []
  const block = Math.floor(Number(house) / HOUSES)
  const stretch = stretches.find(each => each.street.name === street && each.block === block)
  return stretch && placeAt(pointOn(stretch, (Number(house) % HOUSES) / HOUSES))
}

type Suggestion = Partial<Place> & { place_id: string; primary_text: string; full_text: string }

/** Of a house only `findPlace` tells where it stands. */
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

/** The places and houses that a typed text may mean, the nearest first. */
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
