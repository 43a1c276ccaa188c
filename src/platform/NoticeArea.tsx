import { type ReactNode, useState } from 'react'
import { createPortal } from 'react-dom'
import { isCovered, onCoverChange } from './cover'

/** Pixels: the heights of a header, and of the main button at the foot of most screens with the room around it. */
const HEADER = 56
const FOOT = 76

function createArea() {
  const area = document.createElement('div')
  area.style.cssText =
    'position:fixed;inset:0;z-index:10000;display:flex;flex-direction:column;pointer-events:none'
  // A request has its answer buttons at the bottom, so notices go to the top while it shows.
  const place = () => {
    area.style.justifyContent = isCovered() ? 'flex-start' : 'flex-end'
    area.style.paddingTop = isCovered() ? `calc(env(safe-area-inset-top) + ${HEADER}px)` : ''
    area.style.paddingBottom = isCovered() ? '' : `${FOOT}px`
  }
  place()
  onCoverChange(place)
  return area
}

let area: HTMLElement | undefined

function findArea(): HTMLElement {
  area ??= createArea()
  if (!area.isConnected) document.body.append(area)
  return area
}

/**
 * Draws notices over everything, open dialogs included. They stand above the main button at the bottom, or under the
 * header while a request shows. Several notices are stacked.
 */
export function NoticeArea({ children }: { children: ReactNode }) {
  const [place] = useState(findArea)
  return createPortal(children, place)
}
