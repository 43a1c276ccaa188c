import { type ReactNode, useEffect, useLayoutEffect, useState } from 'react'
import { createPortal } from 'react-dom'
import { isCovered, onCoverChange } from './cover'

/** Pixels: the heights of a header, and of the main button at the foot of most screens with the room around it. */
const HEADER = 56
const FOOT = 76
/** Milliseconds between two looks whether something has come up beneath the notices. */
const BETWEEN_LOOKS = 200

/**
 * What the driver may have to touch next. An open dialog belongs to it with its whole box, because that takes the focus.
 * A map and what scrolls take it, too, but the driver needs no certain place there. What he has just pressed does not take
 * it, because it rests for a moment.
 */
const NEEDED = 'input, textarea, button, a, [aria-disabled=true], [tabindex="0"]:not(canvas, [data-scrolls])'

let area: HTMLElement | undefined
/** Pixels from the foot of the screen to the notices. */
let rise = FOOT
/** Whether the driver has scrolled since the last look. */
let hasScrolled = false

/** Where the screen shows what the driver needs. What lies beneath a dialog does not count. */
function placesInSight(within: DOMRect, left: number, right: number): DOMRect[] {
  // The browser is asked only about what the notices might cover: in a long list that saves a slow phone most of the time.
  const isInReach = (place: DOMRect) =>
    place.height > 0 &&
    place.left < right &&
    place.right > left &&
    place.top < within.bottom &&
    place.bottom > within.top
  const isInSight = (element: Element, { left, width, top, height }: DOMRect) => {
    const middle = Math.min(top + height / 2, within.bottom - 1)
    const shown = document.elementsFromPoint(left + width / 2, middle).find(each => !area?.contains(each))
    return element.contains(shown ?? null)
  }
  return [...document.querySelectorAll(NEEDED)]
    .map(element => ({ element, place: element.getBoundingClientRect() }))
    .filter(({ element, place }) => isInReach(place) && !area?.contains(element) && isInSight(element, place))
    .map(({ place }) => place)
}

/**
 * How high the notices can stand without covering what the driver needs: as low as possible. Once they stand somewhere, they
 * move only if they cover something there. If there is no free place, a touch has to close them.
 */
function findPlace(notices: HTMLElement[], frame: DOMRect): number {
  const left = frame.left + Math.min(...notices.map(({ offsetLeft }) => offsetLeft))
  const right =
    frame.left + Math.max(...notices.map(({ offsetLeft, offsetWidth }) => offsetLeft + offsetWidth))
  // What moves them up as they appear does not count here.
  const height = frame.height - rise - Math.min(...notices.map(({ offsetTop }) => offsetTop))
  const taken = placesInSight(frame, left, right)
    .map(({ top, bottom }) => ({ from: frame.bottom - bottom, to: frame.bottom - top }))
    .toSorted((one, other) => one.to - other.to)
  const isFree = (from: number) =>
    from + height < frame.height && !taken.some(place => place.from < from + height && place.to > from)
  const higher = taken.map(({ to }) => to).filter(from => from > FOOT)
  return [rise, FOOT, ...higher, 0].find(isFree) ?? FOOT
}

function place(): void {
  hasScrolled = false
  if (!area) return
  const notices = [...area.children] as HTMLElement[]
  if (notices.length === 0) rise = FOOT
  // A request has its answer buttons at the bottom, so notices go to the top while it shows.
  area.style.justifyContent = isCovered() ? 'flex-start' : 'flex-end'
  area.style.paddingTop = isCovered() ? `calc(env(safe-area-inset-top) + ${HEADER}px)` : ''
  area.style.paddingBottom = isCovered() ? '' : `${rise}px`
  if (isCovered() || notices.length === 0) return
  rise = findPlace(notices, area.getBoundingClientRect())
  area.style.paddingBottom = `${rise}px`
}

/** While the driver scrolls, notices stay where they are. Else they would jump with each row that passes beneath them. */
function look(): void {
  if (hasScrolled) hasScrolled = false
  else place()
}

function createArea() {
  const created = document.createElement('div')
  created.style.cssText =
    'position:fixed;inset:0;z-index:10000;display:flex;flex-direction:column;pointer-events:none'
  onCoverChange(place)
  window.addEventListener('resize', place)
  const noteScroll = () => {
    hasScrolled = true
  }
  window.addEventListener('scroll', noteScroll, { capture: true, passive: true })
  return created
}

function findArea(): HTMLElement {
  area ??= createArea()
  if (!area.isConnected) document.body.append(area)
  return area
}

/**
 * Draws notices over everything, open dialogs included. They stand above the main button at the bottom, or elsewhere if they
 * would cover what the driver needs. While a request shows, they are under the header. Several notices are stacked.
 */
export function NoticeArea({ children }: { children: ReactNode }) {
  const [home] = useState(findArea)
  useLayoutEffect(place)
  useEffect(() => {
    const looking = setInterval(look, BETWEEN_LOOKS)
    return () => {
      clearInterval(looking)
      place()
    }
  }, [])
  return createPortal(children, home)
}
