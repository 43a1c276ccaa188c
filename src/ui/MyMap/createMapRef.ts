import type { CameraOptions, Map as MapLibre } from 'maplibre-gl'
import { type Coordinates, isKnownPlace } from '#/base/geo'
import { GLIDE } from './createMovingPlace'

/** Zoom levels as phones count them: at 0 the world is 256 points wide. Angles are in degrees. */
export type Camera = { center?: Coordinates; zoom?: number; pitch?: number; heading?: number }

/** Widths in layout units. */
export type Edges = { top?: number; bottom?: number; left?: number; right?: number }

/** What the owner of a map steers it with. */
export type MapRef = ReturnType<typeof createMapRef>

const ANIMATION = 500

/** Here the world is twice as wide at each level. */
const toLevel = (zoom: number) => zoom - 1

/** Where only one place is to be seen, the map comes no nearer. */
const NEAREST = 17

/** Edges may take so much of the map; the places need the rest. */
const MOST_EDGE = 0.7

/** What a pin, or a car that is turned to any side, needs of the map around its place. */
const MARKER: Required<Edges> = { top: 42, bottom: 36, left: 36, right: 36 }

/** Levels. Places that could be shown so much nearer are lost in the middle of the map. */
const TOO_FAR = 2

export const allEdges = ({ top = 0, bottom = 0, left = 0, right = 0 }: Edges = {}) => ({
  top,
  bottom,
  left,
  right,
})

function toOptions({ center, zoom, pitch, heading }: Camera): CameraOptions {
  return {
    ...(isKnownPlace(center) && { center: [center.longitude, center.latitude] }),
    ...(zoom !== undefined && { zoom: toLevel(zoom) }),
    ...(pitch !== undefined && { pitch }),
    ...(heading !== undefined && { bearing: heading }),
  }
}

/** The map's own edges may leave no room at all. */
const shareThatFits = (edges: number, room: number) => (room > 0 ? Math.min(1, room / edges) : 0)

/** The canvas keeps its size behind another screen, its place does not. */
function sizeOf(map: MapLibre) {
  const { width, height } = map.getCanvas()
  return { width: width / map.getPixelRatio(), height: height / map.getPixelRatio() }
}

/** Edges for which a small map has no room shrink. */
function fittingEdges(map: MapLibre, edges: Edges): Required<Edges> {
  const { top, bottom, left, right } = allEdges(edges)
  const own = allEdges(map.getPadding())
  const size = sizeOf(map)
  const height = size.height - own.top - own.bottom
  const width = size.width - own.left - own.right
  const down = shareThatFits(top + bottom, MOST_EDGE * height)
  const across = shareThatFits(left + right, MOST_EDGE * width)
  return { top: top * down, bottom: bottom * down, left: left * across, right: right * across }
}

/** The edges, each at least as wide as the other's. */
export const widest = (edges: Edges, least: Edges): Edges => {
  const [wanted, needed] = [allEdges(edges), allEdges(least)]
  return {
    top: Math.max(wanted.top, needed.top),
    bottom: Math.max(wanted.bottom, needed.bottom),
    left: Math.max(wanted.left, needed.left),
    right: Math.max(wanted.right, needed.right),
  }
}

function boundsOf(places: readonly Coordinates[]): [Position, Position] {
  const latitudes = places.map(place => place.latitude)
  const longitudes = places.map(place => place.longitude)
  return [
    [Math.min(...longitudes), Math.min(...latitudes)],
    [Math.max(...longitudes), Math.max(...latitudes)],
  ]
}

type Position = [longitude: number, latitude: number]

function fitTo(map: MapLibre, places: readonly Coordinates[], edges: Edges, duration: number): void {
  const padding = fittingEdges(map, edges)
  map.fitBounds(boundsOf(places), { padding, maxZoom: toLevel(NEAREST), linear: true, duration })
}

/** Whether the edge of the map cuts what is drawn at the place. */
function isCut(map: MapLibre, { longitude, latitude }: Coordinates): boolean {
  const { x, y } = map.project([longitude, latitude])
  const { width, height } = sizeOf(map)
  const { top, bottom, left, right } = fittingEdges(map, MARKER)
  // A place that was fitted to the edge stands there but for a rounding.
  return x < left - 1 || y < top - 1 || x > width - right + 1 || y > height - bottom + 1
}

function isTooFar(map: MapLibre, places: readonly Coordinates[], edges: Edges): boolean {
  const nearest = map.cameraForBounds(boundsOf(places), {
    padding: fittingEdges(map, edges),
    maxZoom: toLevel(NEAREST),
  })
  return (nearest?.zoom ?? 0) > map.getZoom() + TOO_FAR
}

/** It may be used before the map has loaded: the map then opens as it was last told. */
export function createMapRef() {
  let map: MapLibre | undefined
  let wish: (() => void) | undefined
  let isHeld = false
  /** What the map keeps in view. While there is anything, it does not follow the driver. */
  let kept: { places: readonly Coordinates[]; edges: Edges } | undefined
  let isUnchecked = false
  /** At which zoom the map goes with the driver, from `follow` until anything else moves it. */
  let zoomWithDriver: number | undefined

  const steer = (move: (map: MapLibre) => void) => {
    if (map) move(map)
    else wish = () => map && move(map)
  }

  function animateCamera(camera: Camera, { duration = ANIMATION } = {}): void {
    steer(opened => {
      // Behind another screen nobody sees the way there.
      const isSeen = opened.getContainer().checkVisibility()
      opened.easeTo({ ...toOptions(camera), duration: isSeen ? duration : 0 })
    })
  }

  /** Shows the places that are to be kept in view, if the map does not show them well already. */
  function check(isNew = false): void {
    if (!map || !kept) return
    isUnchecked = !isNew && map.isMoving()
    if (isUnchecked) return
    const { places, edges } = kept
    const opened = map
    if (!isNew && !places.some(place => isCut(opened, place)) && !isTooFar(opened, places, edges)) return
    fitTo(opened, places, edges, opened.getContainer().checkVisibility() ? ANIMATION : 0)
  }

  return {
    /** Moves the camera; what is not given stays. */
    animateCamera,

    /**
     * The driver drives there. The map joins him on his way, but not out of the hands of one who moves it himself; from
     * then on it goes with him.
     */
    follow(camera: Camera): void {
      if (!map || isHeld || kept || zoomWithDriver === camera.zoom) return
      animateCamera(camera, { duration: GLIDE })
      zoomWithDriver = camera.zoom
    },

    /** The driver's marker has moved a step. The map makes the same, or the marker would tremble on it. */
    step(center: Coordinates): void {
      if (!map || zoomWithDriver === undefined || map.isMoving()) return
      const zoom = zoomWithDriver
      map.jumpTo(toOptions({ center }))
      zoomWithDriver = zoom
    },

    /**
     * Shows all of these places, with so much room around them, and from then on keeps them in view. Told of them again,
     * the map rests until one would be cut or all are far away. Only a new view takes it back from a driver who has
     * turned to his own place.
     */
    keepInView(places: readonly Partial<Coordinates>[], edges: Edges, isNew: boolean): void {
      const known = places.filter(isKnownPlace)
      if (known.length === 0 || !(isNew || kept)) return
      kept = { places: known, edges: widest(edges, MARKER) }
      check(isNew)
    },

    /** The driver wants to see himself, whatever was to be kept in view. */
    turnToDriver(camera: Camera): void {
      kept = undefined
      animateCamera(camera)
    },

    setCamera(camera: Camera): void {
      steer(opened => opened.jumpTo(toOptions(camera)))
    },

    /** For the map itself, which has opened there: from now on it does as it is told. */
    attach(opened: MapLibre, camera: Camera): void {
      map = opened
      map.on('movestart', ({ originalEvent }) => {
        isHeld = !!originalEvent
        zoomWithDriver = undefined
      })
      map.on('moveend', () => {
        isHeld = false
        if (isUnchecked) check()
      })
      // A panel beneath it has grown, or the phone has been turned.
      map.on('resize', () => {
        isUnchecked = true
      })
      map.jumpTo(toOptions(camera))
      wish?.()
      wish = undefined
      if (kept) fitTo(map, kept.places, kept.edges, 0)
    },

    /** For the map itself, when it closes. */
    detach(): void {
      map = undefined
    },
  }
}
