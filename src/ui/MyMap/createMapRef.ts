import type { CameraOptions, Map as MapLibre } from 'maplibre-gl'
import { type Coordinates, isKnownPlace } from '#/base/geo'
import { GLIDE } from './createMovingPlace'

/** What the map shows. At zoom level 0 the world is 256 points wide, as usual on phones. Angles are in degrees. */
export type Camera = { center?: Coordinates; zoom?: number; pitch?: number; heading?: number }

/** Widths in layout units. */
export type Edges = { top?: number; bottom?: number; left?: number; right?: number }

/** The functions with which a screen moves its map. */
export type MapRef = ReturnType<typeof createMapRef>

const ANIMATION = 500

/** Converts a zoom level for the map library, which shows the world twice as wide at each level. */
const toLevel = (zoom: number) => zoom - 1

/**
 * The highest zoom level for places to be kept in view. It matters if there is only one place, or if they are close
 * together.
 */
const NEAREST = 17

/** The largest share of the map that edges may take, so that there is room for the places. */
const MOST_EDGE = 0.7

/** The room that a marker needs around its place: enough for a pin, and for a car that is turned in any direction. */
const MARKER: Required<Edges> = { top: 42, bottom: 36, left: 36, right: 36 }

/** If the places could be shown larger by this many zoom levels, the map zooms in. */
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

const viewOf = (map: MapLibre): CameraOptions => ({
  center: map.getCenter(),
  zoom: map.getZoom(),
  pitch: map.getPitch(),
  bearing: map.getBearing(),
})

/** The factor by which edges must shrink to fit. If there is no room at all, it is 0. */
const shareThatFits = (edges: number, room: number) => (room > 0 ? Math.min(1, room / edges) : 0)

/** The map's size. It is read from the canvas, because that keeps its size even while another screen hides the map. */
function sizeOf(map: MapLibre) {
  const { width, height } = map.getCanvas()
  return { width: width / map.getPixelRatio(), height: height / map.getPixelRatio() }
}

/** Shrinks the edges if the map is too small for them. */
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

/** For each side, the wider of the two edges. */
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

/** Whether a marker at this place would be cut off by the edge of the map. */
function isCut(map: MapLibre, { longitude, latitude }: Coordinates): boolean {
  const { x, y } = map.project([longitude, latitude])
  const { width, height } = sizeOf(map)
  const { top, bottom, left, right } = fittingEdges(map, MARKER)
  // Allow one pixel: a place that was fitted exactly to the edge may be off by a rounding error.
  return x < left - 1 || y < top - 1 || x > width - right + 1 || y > height - bottom + 1
}

function isTooFar(map: MapLibre, places: readonly Coordinates[], edges: Edges): boolean {
  const nearest = map.cameraForBounds(boundsOf(places), {
    padding: fittingEdges(map, edges),
    maxZoom: toLevel(NEAREST),
  })
  return (nearest?.zoom ?? 0) > map.getZoom() + TOO_FAR
}

/** The functions may be called before the map has loaded. The last movement is then done as it opens. */
export function createMapRef() {
  let map: MapLibre | undefined
  let wish: (() => void) | undefined
  let isHeld = false
  /** The places that the map keeps in view. As long as there are any, it does not follow the driver. */
  let kept: { places: readonly Coordinates[]; edges: Edges } | undefined
  let isUnchecked = false
  /**
   * The zoom level at which the map is following the driver. `undefined` if it is not, because something else has moved
   * it.
   */
  let zoomWithDriver: number | undefined
  let lastView: CameraOptions | undefined

  const steer = (move: (map: MapLibre) => void) => {
    if (map) move(map)
    else wish = () => map && move(map)
  }

  function animateCamera(camera: Camera, { duration = ANIMATION } = {}): void {
    steer(opened => {
      // Without animation if another screen hides the map.
      const isSeen = opened.getContainer().checkVisibility()
      opened.easeTo({ ...toOptions(camera), duration: isSeen ? duration : 0 })
    })
  }

  /** Moves the map so that it shows the kept places, unless it shows them well already. */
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
    /** Moves the map. Values that are not given stay as they are. */
    animateCamera,

    /**
     * Begins to follow the driver, who is moving to this place. Does nothing while he moves the map with his finger, or
     * while other places are kept in view.
     */
    follow(camera: Camera): void {
      if (!map || isHeld || kept || zoomWithDriver === camera.zoom) return
      animateCamera(camera, { duration: GLIDE })
      zoomWithDriver = camera.zoom
    },

    /** While it follows the driver, moves the map by the same steps as his marker. Otherwise the marker would shake. */
    step(center: Coordinates): void {
      if (!map || zoomWithDriver === undefined || map.isMoving()) return
      const zoom = zoomWithDriver
      map.jumpTo(toOptions({ center }))
      zoomWithDriver = zoom
    },

    /**
     * Shows all these places with the given room around them, and keeps them in view. Call it again when they have moved:
     * the map only moves if one would be cut off, or if they could be shown much larger. If the driver has gone back to
     * his own position, nothing happens unless `isNew` is set.
     */
    keepInView(places: readonly Partial<Coordinates>[], edges: Edges, isNew: boolean): void {
      const known = places.filter(isKnownPlace)
      if (known.length === 0 || !(isNew || kept)) return
      kept = { places: known, edges: widest(edges, MARKER) }
      check(isNew)
    },

    /** Shows the driver's own position, because he has asked for it. The map stops keeping other places in view. */
    turnToDriver(camera: Camera): void {
      kept = undefined
      animateCamera(camera)
    },

    setCamera(camera: Camera): void {
      steer(opened => opened.jumpTo(toOptions(camera)))
    },

    /** Only for the map itself: connects these functions to the map once it has opened. */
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
      // The map's size has changed, because a panel has grown or the phone was turned. So the kept places are checked
      // again at the `moveend` that follows.
      map.on('resize', () => {
        isUnchecked = true
      })
      map.jumpTo(lastView ?? toOptions(camera))
      lastView = undefined
      wish?.()
      wish = undefined
      if (kept) fitTo(map, kept.places, kept.edges, 0)
    },

    /** Only for the map itself, when it closes. After a lost map, the next one shows the same. */
    detach({ isLost = false } = {}): void {
      if (map && isLost) lastView = viewOf(map)
      map = undefined
      isHeld = false
    },
  }
}
