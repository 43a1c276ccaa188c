import { RunSettings } from '#/base/BuildSettings'
import { type Coordinates, inFigures, type Waypoint } from '#/base/geo'
import { fetchUnlessSidelined } from './http'

/** Milliseconds to wait for an answer. */
const LONGEST_ANSWER = 15_000

async function ask<Answer>(question: string, params: Record<string, string | number | boolean>) {
  const { MAP_URL } = RunSettings
  if (!MAP_URL) throw new Error('The build names no service for maps')
  const texts = Object.entries(params).map(([name, value]) => [name, String(value)])
  const reply = await fetchUnlessSidelined(`${MAP_URL}/${question}?${new URLSearchParams(texts)}`, {
    signal: AbortSignal.timeout(LONGEST_ANSWER),
  })
  if (!reply.ok) throw new Error(`The service for maps answered ${reply.status}`)
  return (await reply.json()) as Answer
}

/** Start and end of a road, the company, and whether to ignore the current traffic. */
type Road = [
  from_latitude: number,
  from_longitude: number,
  to_latitude: number,
  to_longitude: number,
  company_id: string,
  notRealtime: boolean,
]

const paramsOf = ([from_latitude, from_longitude, to_latitude, to_longitude, company_id, not_realtime]: [
  ...Road,
  ...unknown[],
]) => ({ from_latitude, from_longitude, to_latitude, to_longitude, company_id, not_realtime })

/** Looks up addresses, places and roads at the map service. Lists come as JSON text. */
export const mapService = {
  getAddress: (latitude: number, longitude: number) =>
    ask<{ address?: string }>('address', { latitude, longitude }),

  getPlaces: (latitude: number, longitude: number, text: string, company_id: string) =>
    ask<{ places?: string; provider?: string }>('places', { latitude, longitude, text, company_id }),

  getPlaceDetail: (place_id: string, full_text: string, provider: string, company_id: string) =>
    ask<Coordinates>('place', { place_id, full_text, provider, company_id }),

  /** In metres and seconds. */
  getDirections: (...road: [...Road, waypoints: readonly Waypoint[]]) =>
    ask<{ path: string; distance: number; duration: number }>('directions', {
      ...paramsOf(road),
      waypoints: road[6].map(inFigures).join('|'),
    }),

  /** In metres and seconds. */
  getDistance: (...road: Road) =>
    ask<{ estimated_distance: number; estimated_time: number }>('distance', paramsOf(road)),
}
