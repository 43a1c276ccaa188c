import type { Map as MapLibre } from 'maplibre-gl'
import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { InteractionManager, type View } from 'react-native'
import type { Coordinates } from '#/base/geo'
import { untilLoaded } from '#/platform/untilLoaded'
import { onceDrawn } from '#/ui/onceDrawn'
import { allEdges, type MapRef } from './createMapRef'
import { drawBase } from './drawBase'
import type { MapProps, Region } from './MapProps'
import type { OpenMap } from './openMap'

function regionOf(map: MapLibre): Region {
  const { lat, lng } = map.getCenter()
  const bounds = map.getBounds()
  return {
    latitude: lat,
    longitude: lng,
    latitudeDelta: bounds.getNorth() - bounds.getSouth(),
    longitudeDelta: bounds.getEast() - bounds.getWest(),
  }
}

/** Metres. Within this distance the map does not count as moved away. */
const NEAR = 100

/** Milliseconds within which the phone gives a visible map its drawing context back, if it does so at all. */
const UNTIL_BACK = 500

/**
 * Milliseconds until the next try if the browser gives the page no drawing context. It refuses them for two minutes if
 * several have been lost one soon after the other.
 */
const REFUSAL = 20_000

/**
 * Calls back once a new map can be opened in place of one that has lost its drawing context: as soon as the phone has a
 * context again, or when it seems to have forgotten it. A hidden page draws no frame, so that time begins when the driver
 * looks. Returns a function that cancels this.
 */
function whenDrawable(lost: MapLibre, act: () => void): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined
  const frame = requestAnimationFrame(() => {
    timer = setTimeout(act, UNTIL_BACK)
  })
  // The map itself is removed soon, and says nothing from then on.
  const canvas = lost.getCanvas()
  canvas.addEventListener('webglcontextrestored', act)
  return () => {
    cancelAnimationFrame(frame)
    clearTimeout(timer)
    canvas.removeEventListener('webglcontextrestored', act)
  }
}

export type OpenMapProps = MapProps & {
  /** The place at which the map opens: the driver's, or another one that matters. */
  place: Coordinates
  mapRef: MapRef
  /** Called when the map has stopped moving and shows another place. */
  onAway: () => void
  /** Called when the map cannot draw any more, and a new one is needed in its place. */
  onLost: () => void
}

/**
 * Opens the map in its container once the screen has been drawn. Returns the map as soon as markers and lines can be
 * added.
 */
export function useOpenMap(container: RefObject<View | null>, props: OpenMapProps): OpenMap | undefined {
  const [open, setOpen] = useState<OpenMap>()
  const latest = useRef(props)
  useLayoutEffect(() => {
    latest.current = props
  })

  useEffect(() => {
    const leaving = new AbortController()
    const { signal } = leaving
    let stopWaiting = () => {}

    async function load(): Promise<void> {
      await InteractionManager.runAfterInteractions()
      const { openMap } = await untilLoaded(() => import('./openMap'), signal)
      // The screen may be closing: its views are removed shortly before this effect is cleaned up.
      if (signal.aborted || !container.current) return
      const { place, zoom = 17, mapRef, customMapStyle } = latest.current
      const opened = openMap(container.current as unknown as HTMLElement, latest.current)
      const { map, LngLat } = opened
      signal.addEventListener('abort', () => {
        mapRef.detach()
        // To remove a map takes long. A request may just be opening, so let its popup be drawn first.
        onceDrawn(() => map.remove())
      })
      // To save memory, phones take the context away while another application is in front. The library says the same after
      // its workers have died. What is drawn on such a map is gone, and to draw more throws.
      map.once('webglcontextlost', () => {
        if (signal.aborted) return
        flushSync(() => setOpen(undefined))
        mapRef.detach({ isLost: true })
        leaving.abort()
        stopWaiting = whenDrawable(map, () => latest.current.onLost())
      })
      map.setPadding(allEdges(latest.current.padding))
      await map.once('style.load')
      signal.throwIfAborted()
      map.on('move', () => latest.current.onRegionChange?.())
      map.on('moveend', () => {
        const { place, onRegionChangeComplete, onAway } = latest.current
        onRegionChangeComplete?.(regionOf(map))
        const distance = map.getCenter().distanceTo(new LngLat(place.longitude, place.latitude))
        if (Math.trunc(distance) > NEAR) onAway()
      })
      map.on('drag', () => latest.current.onPanDrag?.())
      map.on('click', () => latest.current.onPress?.())
      mapRef.attach(map, { center: place, zoom, pitch: 10, heading: 10 })
      setOpen(opened)
      latest.current.onMapReady?.()
      await drawBase(map, signal, customMapStyle)
    }

    load().catch(error => {
      if (signal.aborted) return
      console.error('The map could not be opened', error)
      if (error.name !== 'GPUInitializationError') return
      const timer = setTimeout(() => latest.current.onLost(), REFUSAL)
      stopWaiting = () => clearTimeout(timer)
    })
    return () => {
      leaving.abort()
      stopWaiting()
    }
  }, [container])

  return open
}
