import type { CameraOptions, Map as MapLibre } from 'maplibre-gl'
import { type Coordinates, isKnownPlace } from '#/base/geo'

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

/** Edges for which a small map has no room shrink. The canvas keeps its size behind another screen, its place does not. */
function fittingEdges(map: MapLibre, edges: Edges): Required<Edges> {
  const { top, bottom, left, right } = allEdges(edges)
  const own = allEdges(map.getPadding())
  const canvas = map.getCanvas()
  const height = canvas.height / map.getPixelRatio() - own.top - own.bottom
  const width = canvas.width / map.getPixelRatio() - own.left - own.right
  const down = shareThatFits(top + bottom, MOST_EDGE * height)
  const across = shareThatFits(left + right, MOST_EDGE * width)
  return { top: top * down, bottom: bottom * down, left: left * across, right: right * across }
}

/** It may be used before the map has loaded: the map then opens as it was last told. */
export function createMapRef() {
  let map: MapLibre | undefined
  let wish: (() => void) | undefined
  let isHeld = false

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

  return {
    /** Moves the camera; what is not given stays. */
    animateCamera,

    /** Moves the camera as well, but not out of the hands of a driver who moves it himself. */
    follow(camera: Camera): void {
      if (map && !isHeld) animateCamera(camera)
    },

    setCamera(camera: Camera): void {
      steer(opened => opened.jumpTo(toOptions(camera)))
    },

    /** Shows all of these places, with so much room around them. */
    fitToCoordinates(
      coordinates: readonly Partial<Coordinates>[],
      { edgePadding = {}, animated = true }: { edgePadding?: Edges; animated?: boolean } = {},
    ): void {
      const places = coordinates.filter(isKnownPlace)
      if (places.length === 0) return
      const latitudes = places.map(place => place.latitude)
      const longitudes = places.map(place => place.longitude)
      steer(opened =>
        opened.fitBounds(
          [
            [Math.min(...longitudes), Math.min(...latitudes)],
            [Math.max(...longitudes), Math.max(...latitudes)],
          ],
          {
            padding: fittingEdges(opened, edgePadding),
            maxZoom: toLevel(NEAREST),
            linear: true,
            duration: animated ? ANIMATION : 0,
          },
        ),
      )
    },

    /** For the map itself, which has opened there: from now on it does as it is told. */
    attach(opened: MapLibre, camera: Camera): void {
      map = opened
      map.on('movestart', ({ originalEvent }) => {
        isHeld = !!originalEvent
      })
      map.on('moveend', () => {
        isHeld = false
      })
      map.jumpTo(toOptions(camera))
      wish?.()
      wish = undefined
    },

    /** For the map itself, when it closes. */
    detach(): void {
      map = undefined
    },
  }
}
