import 'maplibre-gl/dist/maplibre-gl.css'
import {
  AttributionControl,
  getGlobalDispatcher,
  LngLat,
  Map as MapLibre,
  Marker,
  NavigationControl,
  setWorkerUrl,
} from 'maplibre-gl'
import workerUrl from 'maplibre-gl/dist/maplibre-gl-worker.mjs?worker&url'
import { Linking } from 'react-native'
import { device } from '#/platform/device'
import { loadScripts } from '#/platform/loadScripts'
import { pauseBefore, tryLater } from '#/platform/reachability'
import { untilLoaded } from '#/platform/untilLoaded'

// The map library is large. Only this file may import it, and screens load this file only after they have been drawn.
setWorkerUrl(workerUrl)

/** What all maps share to read their tiles. Without it there is neither land nor street. */
const workers = getGlobalDispatcher()
let failures = 0
let isReplacing = false

/**
 * A browser asks for the workers' script only once, and if the network has lost it, they never answer. This has the
 * library replace them once the page has the script. Each map then opens anew, as after a lost drawing context.
 */
async function replaceSilent(): Promise<void> {
  await untilLoaded(() => loadScripts(() => workers.ensureWorkers(), [workerUrl]))
  isReplacing = false
}

workers.on('error', () => {
  // Each worker reports its own failure.
  if (isReplacing) return
  isReplacing = true
  // If the script itself is at fault, the maps must not open anew all the time.
  tryLater(replaceSilent, pauseBefore(failures++))
})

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

/**
 * The map's licence wants its credits to be read. So they are one low line at the map's edge, and the buttons that float
 * over a map begin above it. A link there must not replace the application.
 */
function showCredits(map: MapLibre): void {
  map.addControl(new AttributionControl({ compact: false, customAttribution: [] }))
  const credits = map.getContainer().querySelector<HTMLElement>('.maplibregl-ctrl-attrib')
  if (!credits) return
  Object.assign(credits.style, { fontSize: '10px', lineHeight: '14px' })
  // They run as their own language does. An English "©" would stand behind its name in a layout from right to left.
  credits.dir = 'auto'
  credits.addEventListener('click', event => {
    const link = event.target instanceof Element && event.target.closest('a')
    if (!link) return
    event.preventDefault()
    Linking.openURL(link.href)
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
    attributionControl: false,
    pixelRatio: Math.min(devicePixelRatio, SHARPEST),
    renderWorldCopies: false,
    trackResize: false,
    // Otherwise the names would fade in again at each new position of the driver, and the phone would draw all the time.
    fadeDuration: 0,
  })
  map.on('error', ({ error }) => console.log('A part of the map is missing', error))
  showCredits(map)
  followSize(map, container)
  if (!rotateEnabled) map.touchZoomRotate.disableRotation()
  if (zoomControlEnabled) map.addControl(new NavigationControl({ showCompass: false }))
  return { map, Marker, LngLat }
}

export type OpenMap = ReturnType<typeof openMap>
