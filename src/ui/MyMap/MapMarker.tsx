import { type ReactNode, useLayoutEffect, useState } from 'react'
import { createPortal } from 'react-dom'
import { Image, type ImageURISource } from 'react-native'
import { type Coordinates, isKnownPlace } from '#/base/geo'
import type { MovingPlace } from './createMovingPlace'
import { useMap } from './mapContext'

type Props = {
  /** Nothing is drawn while it is not known. What moves lies on the road; other pictures stand on their foot. */
  coordinate: Partial<Coordinates> | MovingPlace | undefined
  image?: ImageURISource
  /** Read out. */
  title?: string
  children?: ReactNode
}

const isMoving = (coordinate: Props['coordinate']): coordinate is MovingPlace =>
  !!coordinate && 'follow' in coordinate

/** A picture, or any view, at a place of the map. */
export function MapMarker({ coordinate, image, title, children }: Props) {
  const { map, Marker } = useMap()
  const moving = isMoving(coordinate) ? coordinate : undefined
  const { latitude, longitude } = isMoving(coordinate) || !coordinate ? {} : coordinate
  const [marker] = useState(() => {
    const element = document.createElement('div')
    // Rounded to whole pixels, it would tremble on a map that moves in small steps.
    const look = { element, subpixelPositioning: true }
    return new Marker(
      moving ? { ...look, anchor: 'center', rotationAlignment: 'map' } : { ...look, anchor: 'bottom' },
    )
  })
  const element = marker.getElement()

  // Layout effects end before the map itself goes.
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
