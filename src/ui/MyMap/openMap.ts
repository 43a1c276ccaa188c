import 'maplibre-gl/dist/maplibre-gl.css'
import { LngLat, Map as MapLibre, Marker, NavigationControl, setWorkerUrl } from 'maplibre-gl'
import workerUrl from 'maplibre-gl/dist/maplibre-gl-worker.mjs?worker&url'
import { device } from '#/platform/device'

// The map library is large. Only this file may import it, and screens load this file only after they have been drawn.
setWorkerUrl(workerUrl)

/** Most pixels drawn per layout unit. The driver would see no difference with more, but the phone would get hot. */
const SHARPEST = 2

/** What the driver can do with the map by touch. */
export type Handling = {
  rotateEnabled?: boolean
  scrollEnabled?: boolean
  /** Shows buttons to zoom with. */
  zoomControlEnabled?: boolean
  /** The map does not react to any touch. */
  cacheEnabled?: boolean
}

/**
 * An iPhone forgets the picture of a map that another screen or another application has hidden. It would show none until
 * the driver moves, so there the map is drawn anew with the next frame.
 */
function restorePicture(map: MapLibre): void {
  if (device.isIOS) map.triggerRepaint()
}

/**
 * Keeps the map as large as its container. While another screen hides the map, the container has no size, and the map
 * stays as it was. To draw it again then would delay that screen, and the return from it.
 */
function followSize(map: MapLibre, container: HTMLElement): void {
  const sizeOf = () => `${container.clientWidth} ${container.clientHeight}`
  let drawn = sizeOf()
  const observer = new ResizeObserver(() => {
    if (!container.clientWidth) return
    if (sizeOf() === drawn) return restorePicture(map)
    drawn = sizeOf()
    map.resize().redraw()
  })
  observer.observe(container)
  const restore = () => restorePicture(map)
  document.addEventListener('visibilitychange', restore)
  map.once('remove', () => {
    observer.disconnect()
    document.removeEventListener('visibilitychange', restore)
  })
}

/** Opens a map without land and streets. It can be moved and drawn on at once; the rest is added when it has loaded. */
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
    // Otherwise the names would fade in again at each new position of the driver, and the phone would draw all the time.
    fadeDuration: 0,
  })
  followSize(map, container)
  if (!rotateEnabled) map.touchZoomRotate.disableRotation()
  if (zoomControlEnabled) map.addControl(new NavigationControl({ showCompass: false }))
  return { map, Marker, LngLat }
}

export type OpenMap = ReturnType<typeof openMap>
