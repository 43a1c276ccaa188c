import { type ReactNode, useLayoutEffect, useState } from 'react'
import { createPortal } from 'react-dom'
import { Image, type ImageURISource } from 'react-native'
import { type Coordinates, isKnownPlace } from '#/base/geo'
import type { MovingPlace } from './createMovingPlace'
import { useMap } from './mapContext'

type Props = {
  /**
   * Where the marker is. If that is not known, nothing is drawn. A moving place is in the middle of the picture, as for a
   * car; a fixed one at its lower edge, as for a pin.
   */
  coordinate: Partial<Coordinates> | MovingPlace | undefined
  image?: ImageURISource
  /** For screen readers. */
  title?: string
  children?: ReactNode
}

const isMoving = (coordinate: Props['coordinate']): coordinate is MovingPlace =>
  !!coordinate && 'follow' in coordinate

/** Shows a picture or any view at a place on the map. */
export function MapMarker({ coordinate, image, title, children }: Props) {
  const { map, Marker } = useMap()
  const moving = isMoving(coordinate) ? coordinate : undefined
  const { latitude, longitude } = isMoving(coordinate) || !coordinate ? {} : coordinate
  const [marker] = useState(() => {
    const element = document.createElement('div')
    // If its position were rounded to whole pixels, the marker would shake on a map that moves in small steps.
    const look = { element, subpixelPositioning: true }
    return new Marker(
      moving ? { ...look, anchor: 'center', rotationAlignment: 'map' } : { ...look, anchor: 'bottom' },
    )
  })
  const element = marker.getElement()

  // A layout effect, because it is cleaned up before the map itself is removed.
  useLayoutEffect(() => {
    const show = (place: Coordinates, heading = 0) => {
      marker.setLngLat([place.longitude, place.latitude]).setRotation(heading)
      if (!element.isConnected) marker.addTo(map)
    }
    if (moving) return moving.follow(show)
    const place = { latitude, longitude }
    if (isKnownPlace(place)) show(place)
    else marker.remove()
  }, [map, marker, element, moving, latitude, longitude])

  useLayoutEffect(() => {
    element.role = title ? 'img' : null
    element.ariaLabel = title ?? null
    element.ariaHidden = title ? null : 'true'
  }, [element, title])

  useLayoutEffect(() => () => void marker.remove(), [marker])

  return createPortal(
    <>
      {children}
      {image && <Image source={image} style={{ width: image.width, height: image.height }} />}
    </>,
    element,
  )
}
