import { type Coordinates, isKnownPlace } from '#/base/geo'
import type { RouteName } from '#/core/navigation/RouteParams'
import { store } from '#/core/store/store'
import { device } from '#/platform/device'
import { type Edges, type MapRef, widest } from '#/ui/MyMap/createMapRef'
import { createRoad, type Road, type Stop } from './createRoad'

/** The room for the buttons over a job's map: two above each other in each lower corner, and one in the middle. */
const BUTTONS: Edges = { bottom: 96, left: 102, right: 102 }

/** The free space that the map keeps around the driver and his next stop. */
export function roomAroundRoad(): Edges {
  const edge = device.isIOS ? 90 : 200
  return { top: edge, bottom: edge, left: edge, right: edge }
}

/**
 * Finds the driver's way to his next stop, and keeps him, his road and the stop in view on the map. `room` gives the
 * free space around them. If it gives none, the map does not move.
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
    /** Updates the way for the place where the driver is now. */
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

    /** Takes the map that shows the way. */
    attach(ref: MapRef | undefined): void {
      if (ref === map) return
      map = ref
      show(true)
    },
  }
}
