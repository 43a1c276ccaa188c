/*
 * Answers a phone's questions about the map: its style and data, addresses, places, and the way
 * between two points. No answer here uses a driver, as the routes are open to anyone. Coordinates
 * come as separate text parameters and are turned into places first; directions and distances then
 * share one calculation. The only state is a switch per world, set at the desk, that decides which
 * map style is given out.
 */
import type { DeskAction } from '../../core/DeskAction.ts'
import { type ApiRequest, plain, problem } from '../../core/http.ts'
import type { Route } from '../../core/Route.ts'
import { perWorld } from '../../core/World.ts'
import { drive } from '../../town/directions.ts'
import { addressOf, findPlace, searchPlaces } from '../../town/places.ts'
import type { Place } from '../../town/town.ts'
import { townMap } from '../../town/townMap.ts'
import { townStyle } from '../../town/townStyle.ts'

type Params = ApiRequest['params']

/**
 * The role is a prefix of the parameter names: "from_" reads from_latitude and from_longitude, and
 * no role reads the plain names.
 */
const placeIn = (params: Params, role = ''): Place => ({
  latitude: Number(params[`${role}latitude`]),
  longitude: Number(params[`${role}longitude`]),
})

/** Reads places that are written as "latitude,longitude" and separated by "|". */
function waypointsIn({ waypoints }: Params): Place[] {
  // Splitting an empty text would still give one entry, so a call without waypoints is answered
  // before that.
  if (!waypoints) return []
  return String(waypoints)
    .split('|')
    .map(text => {
      // "1,2|3" gives the places 1, 2 and 3, 0: a missing longitude becomes 0.
      const [latitude, longitude] = text.split(',').map(Number)
      return { latitude: latitude ?? 0, longitude: longitude ?? 0 }
    })
}

const driveIn = (params: Params) =>
  drive(placeIn(params, 'from_'), placeIn(params, 'to_'), waypointsIn(params))

/** Drawing the town without a graphics card takes much time, so tests that are not about the map switch it off. */
const mapIn = perWorld(() => ({ isDrawn: true }))
/**
 * A complete style without sources or layers, so a map can open with nothing to load or draw.
 */
const emptyStyle = { version: 8, sources: {}, layers: [] }

export const townActions: DeskAction[] = [
  {
    name: 'map',
    label: 'Draw the town on maps that open from now on',
    fields: world => ({ on: mapIn(world).isDrawn ? 'Y' : 'N' }),
    run(world, { on }) {
      // Only the style route reads this.
      mapIn(world).isDrawn = on === 'Y'
    },
  },
]

const ask = { method: 'GET', for: 'anyone' } as const
const place = ['latitude', 'longitude']
const road = ['from_latitude', 'from_longitude', 'to_latitude', 'to_longitude']

/** The map of the town, and the answers of a map service about it. */
export const townRoutes: Route[] = [
  // These calls come whenever the map is drawn, and would fill the desk's log.
  {
    ...ask,
    path: 'map/style.json',
    writesLog: true,
    answer: world => plain(mapIn(world).isDrawn ? townStyle : emptyStyle),
  },
  { ...ask, path: 'map/town.json', writesLog: true, answer: () => plain(townMap) },
  {
    ...ask,
    path: 'map/address',
    needs: place,
    answer: (_, { params }) => plain({ address: addressOf(placeIn(params)) }),
  },
  {
    ...ask,
    path: 'map/places',
    needs: [...place, 'text'],
    answer(_, { params }) {
      const places = searchPlaces(String(params.text), placeIn(params))
      // The list is put in as JSON text within the JSON answer, so the receiver has to parse it a
      // second time. The path in map/directions is sent in the same way.
      return plain({ places: JSON.stringify(places), provider: 'town' })
    },
  },
  {
    ...ask,
    path: 'map/place',
    needs: ['place_id'],
    answer(_, { params }) {
      const found = findPlace(String(params.place_id))
      return found
        ? plain({ latitude: found.latitude, longitude: found.longitude })
        : problem(404, `There is no place ${params.place_id}`)
    },
  },
  {
    ...ask,
    path: 'map/directions',
    needs: road,
    answer(_, { params }) {
      const { path, distance, duration } = driveIn(params)
      return plain({ path: JSON.stringify(path), distance, duration })
    },
  },
  {
    ...ask,
    path: 'map/distance',
    needs: road,
    answer(_, { params }) {
      const { distance, duration } = driveIn(params)
      return plain({ estimated_distance: distance, estimated_time: duration })
    },
  },
]
