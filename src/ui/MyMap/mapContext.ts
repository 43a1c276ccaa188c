import { createContext, useContext } from 'react'
import type { OpenMap } from './openMap'

export const MapContext = createContext<OpenMap | undefined>(undefined)

/** The map on which a marker, a line or an area is drawn. */
export function useMap(): OpenMap {
  const map = useContext(MapContext)
  if (!map) throw new Error('This is drawn on a map: make it a child of MyMap')
  return map
}
