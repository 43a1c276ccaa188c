import 'maplibre-gl/dist/maplibre-gl.css'
import { LngLat, Map as MapLibre, Marker, NavigationControl, setWorkerUrl } from 'maplibre-gl'
import workerUrl from 'maplibre-gl/dist/maplibre-gl-worker.mjs?worker&url'

// The library is large: nothing else may import it, so that it loads after the screen.
setWorkerUrl(workerUrl)

/** More points to a layout unit than a driver sees would only heat the phone. */
const SHARPEST = 2

/** What a hand can do with the map; all of it where nothing is said. */
export type Handling = {
  rotateEnabled?: boolean
  scrollEnabled?: boolean
  /** Shows buttons to zoom with. */
  zoomControlEnabled?: boolean
  /** Makes it a still picture. */
  cacheEnabled?: boolean
}

/**
 * Keeps the map as large as its place. On a screen that another one covers it has no size and stays as it was: drawn
 * anew, it would hold up that screen and the way back.
 */
function followSize(map: MapLibre, container: HTMLElement): void {
  const sizeOf = () => `${container.clientWidth} ${container.clientHeight}`
  let drawn = sizeOf()
  const observer = new ResizeObserver(() => {
    if (!container.clientWidth || sizeOf() === drawn) return
    drawn = sizeOf()
    map.resize().redraw()
  })
  observer.observe(container)
  map.once('remove', () => observer.disconnect())
}

/** A map without land and streets, to be steered and drawn on at once. */
export function openMap(container: HTMLElement, handling: Handling) {
  const { rotateEnabled = true, scrollEnabled = true, zoomControlEnabled, cacheEnabled } = handling
  const map = new MapLibre({
    container,
    style: { version: 8, sources: {}, layers: [] },
    interactive: !cacheEnabled,
    dragPan: scrollEnabled,
    dragRotate: rotateEnabled,
    attributionControl: { compact: true, customAttribution: [] },
    pixelRatio: Math.min(devicePixelRatio, SHARPEST),
    renderWorldCopies: false,
    trackResize: false,
    // The names would fade in anew at each of the driver's positions, and keep the phone drawing.
    fadeDuration: 0,
  })
  followSize(map, container)
  if (!rotateEnabled) map.touchZoomRotate.disableRotation()
  if (zoomControlEnabled) map.addControl(new NavigationControl({ showCompass: false }))
  return { map, Marker, LngLat }
}

export type OpenMap = ReturnType<typeof openMap>
