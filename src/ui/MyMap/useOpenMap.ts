import type { Map as MapLibre } from 'maplibre-gl'
import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react'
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

export type OpenMapProps = MapProps & {
  /** The place at which the map opens: the driver's, or another one that matters. */
  place: Coordinates
  mapRef: MapRef
  /** Called when the map has stopped moving and shows another place. */
  onAway: () => void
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
      map.setPadding(allEdges(latest.current.padding))
      await map.once('style.load')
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
      if (!signal.aborted) console.error('The map could not be opened', error)
    })
    return () => leaving.abort()
  }, [container])

  return open
}
