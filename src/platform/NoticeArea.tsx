import { type ReactNode, useState } from 'react'
import { createPortal } from 'react-dom'
import { isCovered, onCoverChange } from './cover'

/** Pixels: the height of a header. */
const HEADER = 56

function createArea() {
  const area = document.createElement('div')
  area.style.cssText =
    'position:fixed;inset:0;z-index:10000;display:flex;flex-direction:column;pointer-events:none'
  // The buttons by which a request is answered stand at its foot.
  const place = () => {
    area.style.justifyContent = isCovered() ? 'flex-start' : 'flex-end'
    area.style.paddingTop = isCovered() ? `calc(env(safe-area-inset-top) + ${HEADER}px)` : ''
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
 * Draws along the bottom edge, over everything, open dialogs included; while a request shows, under its header. Several
 * notices stand on each other.
 */
export function NoticeArea({ children }: { children: ReactNode }) {
  const [place] = useState(findArea)
  return createPortal(children, place)
}
