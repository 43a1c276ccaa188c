import { type Coordinates, isKnownPlace } from '#/base/geo'
import type { RouteName } from '#/core/navigation/RouteParams'
import { store } from '#/core/store/store'
import { device } from '#/platform/device'
import { type Edges, type MapRef, widest } from '#/ui/MyMap/createMapRef'
import { createRoad, type Road, type Stop } from './createRoad'

/** Two buttons stand above each other in the lower corners of a job's map, and one in the middle. */
const BUTTONS: Edges = { bottom: 96, left: 102, right: 102 }

/** The room on a map around the driver and his next stop. */
export function roomAroundRoad(): Edges {
  const edge = device.isIOS ? 90 : 200
  return { top: edge, bottom: edge, left: edge, right: edge }
}

/**
 * The driver's way to his next stop, and the view of it: where `room` gives the edges, his map keeps him, his road and
 * the stop in view.
 */
export function createWay(
  screen: RouteName,
  onChange: (road: Road) => void,
  room: () => Edges | undefined = roomAroundRoad,
) {
  let path: Road['path'] = []
  const road = createRoad(screen, found => {
    path = found.path
    onChange(found)
  })
  let map: MapRef | undefined
  let way: { stop: Stop; course: string; from?: Coordinates } | undefined

  function show(isNew: boolean): void {
    const edges = room()
    if (!map || !way?.from || !edges) return
    const { stop, from } = way
    const target = { latitude: Number(stop.latitude), longitude: Number(stop.longitude) }
    map.keepInView(isKnownPlace(target) ? [from, target, ...path] : [from], widest(edges, BUTTONS), isNew)
  }

  return {
    /** Leads the driver on from where he is now. */
    async lead(stop: Stop, from = store.getState().session.current_location?.region): Promise<void> {
      const course = JSON.stringify(stop)
      const isNew = course !== way?.course
      const isShown = !!way?.from
      if (way && isNew) road.clear()
      way = { stop, course, from }
      show(isNew || !isShown)
      await road.lead(stop, from)
      if (way.course === course) show(false)
    },

    /** Takes the map on which the way is drawn. */
    attach(ref: MapRef | undefined): void {
      if (ref === map) return
      map = ref
      show(true)
    },
  }
}
