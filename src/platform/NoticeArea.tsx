import { type ReactNode, useLayoutEffect, useState } from 'react'
import { createPortal } from 'react-dom'
import type { View } from 'react-native'
import { isCovered, onCoverChange } from './cover'

/** Pixels: the heights of a header, and of the main button at the foot of most screens with the room around it. */
const HEADER = 56
const FOOT = 76

/** What no notice may cover. */
const keptFree = new Set<Element>()

let area: HTMLElement | undefined

/** The height at which the notices end. They stand as low as they can without covering what is kept free. */
function footOf(notices: HTMLElement[]): number {
  const { innerHeight } = window
  const lowest = innerHeight - FOOT
  const left = Math.min(...notices.map(({ offsetLeft }) => offsetLeft))
  const right = Math.max(...notices.map(({ offsetLeft, offsetWidth }) => offsetLeft + offsetWidth))
  // Where they lie now tells how high they are together. What moves them up as they appear does not count here.
  const height = lowest - Math.min(...notices.map(({ offsetTop }) => offsetTop))
  const places = [...keptFree]
    .map(element => element.getBoundingClientRect())
    .filter(place => place.height > 0 && place.left < right && place.right > left)
    .toSorted((one, other) => other.bottom - one.bottom)
  let foot = lowest
  for (const { top, bottom } of places) if (top < foot && bottom > foot - height) foot = top
  return foot > height ? foot : lowest
}

function place(): void {
  if (!area) return
  // A request has its answer buttons at the bottom, so notices go to the top while it shows.
  area.style.justifyContent = isCovered() ? 'flex-start' : 'flex-end'
  area.style.paddingTop = isCovered() ? `calc(env(safe-area-inset-top) + ${HEADER}px)` : ''
  area.style.paddingBottom = isCovered() ? '' : `${FOOT}px`
  const notices = [...area.children] as HTMLElement[]
  if (isCovered() || notices.length === 0) return
  area.style.paddingBottom = `${window.innerHeight - footOf(notices)}px`
}

function createArea() {
  const created = document.createElement('div')
  created.style.cssText =
    'position:fixed;inset:0;z-index:10000;display:flex;flex-direction:column;pointer-events:none'
  onCoverChange(place)
  window.addEventListener('resize', place)
  return created
}

function findArea(): HTMLElement {
  area ??= createArea()
  if (!area.isConnected) document.body.append(area)
  return area
}

/** Keeps notices off a view that the driver needs just when one shows. Returns a function that ends this. */
export function keepFree(view: View | null): () => void {
  const element = view as unknown as Element | null
  if (element) keptFree.add(element)
  place()

  return () => {
    if (element) keptFree.delete(element)
  }
}

/**
 * Draws notices over everything, open dialogs included. They stand above the main button at the bottom, or under the
 * header while a request shows. Several notices are stacked.
 */
export function NoticeArea({ children }: { children: ReactNode }) {
  const [home] = useState(findArea)
  useLayoutEffect(place)
  return createPortal(children, home)
}
