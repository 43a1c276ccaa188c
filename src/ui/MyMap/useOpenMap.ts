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

/** Metres. */
const NEAR = 100

export type OpenMapProps = MapProps & {
  /** Where the driver is, or what else the map is about. */
  place: Coordinates
  mapRef: MapRef
  /** The map has come to rest away from there. */
  onAway: () => void
}

/** Opens the map in its place once the screen stands, and hands it over as soon as it can be drawn on. */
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
      // A screen that closes takes its views away a moment before this effect hears of it.
      if (signal.aborted || !container.current) return
      const { place, zoom = 17, mapRef, customMapStyle } = latest.current
      const opened = openMap(container.current as unknown as HTMLElement, latest.current)
      const { map, LngLat } = opened
      signal.addEventListener('abort', () => {
        mapRef.detach()
        // The phone's graphics are slow to let go, and a request may be opening: its popup is drawn first.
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
