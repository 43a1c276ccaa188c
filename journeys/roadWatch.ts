import type { Page } from 'playwright'
import { expect } from './journey'

type Leg = 'pickup' | 'destination'

type Seen = {
  /** How often the camera has come to another zoom since the last step. */
  zooms: number
  faults: string[]
  /** Where the driver is going. Absent while the map need not show that. */
  leg: Leg | undefined
}

/**
 * Runs in the page and looks at each drawn frame, as the driver does: at the pins and the car on the map, and at the
 * buttons that nothing covers. What keeps its place for a few frames counts as being at rest.
 */
function watch(): void {
  const REST = 5
  const isInList = (element: Element | null): boolean =>
    !!element && (/auto|scroll/.test(getComputedStyle(element).overflowY) || isInList(element.parentElement))
  const seen: Seen = { zooms: 0, faults: [], leg: undefined }
  Object.assign(window, { seen })

  const isSame = (one: number, other: number, part: number) => Math.abs(one - other) <= part * Math.abs(other)
  const placeOf = (element: Element) => element.getBoundingClientRect()
  const report = (fault: string) => {
    if (!seen.faults.includes(fault)) seen.faults.push(fault)
  }

  let width = 0
  let calm = 0
  let settled = 0
  let isZooming = false
  const hiddenFor = new Map<string, number>()

  /** What keeps the driver from seeing a marker, if anything. */
  function findCover(marker: Element, edge: DOMRect): string | undefined {
    const { left, top, right, bottom } = placeOf(marker)
    if (left < edge.left || top < edge.top || right > edge.right || bottom > edge.bottom)
      return 'The edge of the map'
    const inFront = document.elementFromPoint((left + right) / 2, (top + bottom) / 2)
    const button = inFront?.closest('[role=button], button')
    return button && !marker.contains(button) ? `"${button.ariaLabel ?? button.textContent}"` : undefined
  }

  function lookAtMap(): void {
    const map = [...document.querySelectorAll('.maplibregl-map')].findLast(each => each.checkVisibility())
    const markers = [...(map?.querySelectorAll<HTMLElement>('.maplibregl-marker') ?? [])]
    // A pin stands above its place, while the car is centred on it. That tells them apart.
    const pins = markers.filter(marker => marker.style.transform.includes('-100%'))
    const isPickup = (pin: Element) => /pick/i.test(pin.querySelector('img')?.src ?? '')
    const [pickup, destination] = [pins.find(isPickup), pins.find(pin => !isPickup(pin))]
    if (!map || !pickup || !destination) return

    // Both pins keep their places in the town, so their distance on the screen changes only with the zoom.
    const [from, to] = [placeOf(pickup), placeOf(destination)]
    const now = Math.hypot(from.x - to.x, from.bottom - to.bottom)
    calm = isSame(now, width, 0.001) ? calm + 1 : 0
    width = now
    // The map is tilted, so the distance also grows a little as the pins move down the screen.
    if (settled && !isZooming && !isSame(now, settled, 0.06)) {
      seen.zooms++
      isZooming = true
    }
    if (calm < REST) return
    settled = now
    isZooming = false

    const edge = placeOf(map)
    const car = markers.find(marker => !pins.includes(marker))
    const stops = { pickup, destination }
    const watched = { 'the car': car, 'the next stop': seen.leg && stops[seen.leg] }
    for (const [name, marker] of Object.entries(watched)) {
      const cover = marker && findCover(marker, edge)
      const frames = cover ? (hiddenFor.get(name) ?? 0) + 1 : 0
      hiddenFor.set(name, frames)
      // The map needs a moment until it shows a new next stop.
      if (frames > 10 * REST) report(`${cover} hides ${name}`)
    }
  }

  const buttons = new WeakMap<
    Element,
    { x: number; y: number; calm: number; rest?: { x: number; y: number } }
  >()

  function lookAtButtons(): void {
    for (const button of document.querySelectorAll(
      '[role=button]:not([aria-disabled=true]), button:enabled',
    )) {
      const { left, top, right, bottom } = placeOf(button)
      // The middle counts, so a button that only grows has not moved.
      const [x, y] = [(left + right) / 2, (top + bottom) / 2]
      const inFront = document.elementFromPoint(x, y)
      // A button in a list may move with the list.
      if (!inFront || !button.contains(inFront) || isInList(button)) continue
      // A screen that is about to fade in is transparent and stands a little aside.
      if (!button.checkVisibility({ opacityProperty: true })) continue
      const known = buttons.get(button)
      const isCalm = known && Math.hypot(known.x - x, known.y - y) < 0.5
      const next = { x, y, calm: isCalm ? known.calm + 1 : 0, rest: known?.rest }
      buttons.set(button, next)
      if (next.calm < REST) continue
      const { rest } = next
      if (rest && Math.hypot(rest.x - x, rest.y - y) > 2) {
        const name = button.ariaLabel ?? button.textContent
        report(`"${name}" moved from ${rest.x}, ${rest.y} to ${x}, ${y}`)
      }
      next.rest = { x, y }
    }
  }

  function look(): void {
    lookAtMap()
    lookAtButtons()
    requestAnimationFrame(look)
  }
  look()
}

/** Has the page watch what moves on it. Call the function that this gives at each step of a job. */
export async function watchRoad(page: Page) {
  await page.evaluate(watch)
  /** Checks that all was calm since the last step. From now on the driver is on his way to `leg`. */
  return async (leg?: Leg): Promise<void> => {
    const { zooms, faults } = await page.evaluate(leg => {
      const { seen } = window as unknown as { seen: Seen }
      const { zooms, faults } = seen
      Object.assign(seen, { zooms: 0, faults: [], leg })
      return { zooms, faults }
    }, leg)
    expect(faults).toEqual([])
    expect(zooms).toBeLessThanOrEqual(2)
  }
}
