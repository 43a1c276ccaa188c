import { type ReactNode, useState } from 'react'
import { createPortal } from 'react-dom'

const createArea = () => {
  const area = document.createElement('div')
  area.style.cssText =
    'position:fixed;inset:0;z-index:10000;display:flex;flex-direction:column;justify-content:flex-end;pointer-events:none'
  return area
}

let area: HTMLElement | undefined

function findArea(): HTMLElement {
  area ??= createArea()
  if (!area.isConnected) document.body.append(area)
  return area
}

/** Draws along the bottom edge, over everything, open dialogs included. Several notices stand on each other. */
export function NoticeArea({ children }: { children: ReactNode }) {
  const [place] = useState(findArea)
  return createPortal(children, place)
}
