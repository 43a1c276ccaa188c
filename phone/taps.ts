/** Milliseconds that a driver needs to see what has come by itself, and to hold back his finger. */
const UNSEEN = 500

/** Milliseconds after a press in which a hurried second one may follow. */
const HURRY = 1200

/** How far from the first the hurried press may land, in layout units. */
const NEAR = 48

/** How far a finger may slip and still press, in layout units. */
const SLIP = 15

/** Milliseconds in which a tap is answered, unless the answer has to come from elsewhere. */
const ANSWER = 100

type Place = { clientX: number; clientY: number }

const PRESSABLE = '[tabindex], button, a, input, select, textarea'

/** What of a path, from the inside out, takes a press. */
const pressableOn = (path: EventTarget[]) =>
  path.find((one): one is Element => one instanceof Element && one.matches(PRESSABLE))

const isNear = (one: Place, other: Place, distance: number) =>
  Math.hypot(one.clientX - other.clientX, one.clientY - other.clientY) <= distance

/** What a press of the finger came down on, and what the browser calls that press. */
let press: { id: number; path: EventTarget[]; place: Place; at: number; isSeen: boolean } | undefined

/** What the first finger on the screen came down on. */
let first: EventTarget[] = []

/** The last click that a finger made. */
let tap: Event | undefined

/** What was pressed last: nothing else that appears in its place was meant by the next, hurried press. */
let spot: { pressed: Element; box: DOMRect; place: Place; at: number } | undefined

/** When parts of the page came, or came back to the front, and whether the driver has asked for them by a tap. */
const arrivals = new WeakMap<EventTarget, { at: number; isAnswer: boolean }>()

/** The timer that runs while the page answers a tap. */
let answer: ReturnType<typeof setTimeout> | undefined

const page = new MutationObserver(changes => {
  const arrival = { at: performance.now(), isAnswer: !!answer }
  for (const { attributeName, target, addedNodes } of changes) {
    for (const node of addedNodes) arrivals.set(node, arrival)
    const { ariaHidden, ariaModal } = target as Element
    const isUncovered = attributeName === 'aria-hidden' && ariaHidden !== 'true'
    // A dialog with another name asks something else.
    if (isUncovered || (attributeName === 'aria-label' && ariaModal)) arrivals.set(target, arrival)
  }
})

/** How a part of the page, or anything around it, has come. */
const arrivalsOf = (path: EventTarget[], part: Element) =>
  path.slice(path.indexOf(part)).flatMap(layer => arrivals.get(layer) ?? [])

function onPointerDown(event: PointerEvent): void {
  // Below zero is the number for whatever no pointing device did.
  if (event.pointerId < 0) return
  const path = event.composedPath()
  // A busy page hears of a finger late.
  const at = event.timeStamp
  const pressed = pressableOn(path)
  const layers = pressed ? arrivalsOf(path, pressed) : []
  const isSeen = layers.every(arrival => arrival.isAnswer || at - arrival.at >= UNSEEN)
  press = { id: event.pointerId, path, place: event, at, isSeen }
  if (event.isPrimary) first = path
}

/** What comes at once now has been asked for. */
function expectAnswer(): void {
  clearTimeout(answer)
  answer = setTimeout(() => {
    answer = undefined
  }, ANSWER)
}

/** While one finger rests on the screen, the browser makes no click of what another one taps. */
function onPointerUp(event: PointerEvent): void {
  const { target, pointerId, pointerType, clientX, clientY } = event
  // A swipe is meant as much as a tap.
  if (press && !isNear(event, press.place, SLIP)) expectAnswer()
  if (event.isPrimary || press?.id !== pointerId || !isNear(event, press.place, SLIP)) return
  const pressed = pressableOn(press.path)
  // Two fingers on one thing, such as a map, make one gesture.
  if (!pressed || first.includes(pressed)) return
  const place = { clientX, clientY, pointerId, pointerType }
  const click = new PointerEvent('click', { bubbles: true, cancelable: true, composed: true, ...place })
  // As with one finger, whoever follows the touch hears first that it has ended.
  setTimeout(() => press?.id === pointerId && target?.dispatchEvent(click))
}

/** Whether a press is the hurried second one on a spot where something else lay at the first. */
function isLeftOver(pressed: Element, { path, place, at }: NonNullable<typeof press>): boolean {
  if (!spot || at - spot.at >= HURRY) return false
  const { pressed: before, at: pressedAt, box } = spot
  const { clientX: x, clientY: y } = place
  if (x < box.left || x > box.right || y < box.top || y > box.bottom || !isNear(place, spot.place, NEAR))
    return false
  if (before.contains(pressed)) return arrivalsOf(path, pressed).some(arrival => arrival.at > pressedAt)
  return !before.contains(document.elementFromPoint(spot.place.clientX, spot.place.clientY))
}

function onClick(event: MouseEvent & Partial<PointerEvent>): void {
  const begun = press
  press = undefined
  // A key, a screen reader and a script click without any finger.
  const byFinger = !!begun && (event.pointerId ?? begun.id) === begun.id
  tap = byFinger ? event : undefined
  const pressed = pressableOn(event.composedPath())
  if (byFinger && pressed) {
    if (!begun.path.includes(pressed) || !begun.isSeen || isLeftOver(pressed, begun)) {
      event.preventDefault()
      event.stopImmediatePropagation()
      return
    }
    spot = { pressed, box: pressed.getBoundingClientRect(), place: begun.place, at: event.timeStamp }
  }
  expectAnswer()
}

/**
 * A finger presses what the driver has seen under it. The browser gives a tap to what lies there when the finger is
 * lifted; here it belongs to what the finger came down on, as on a phone. What comes by itself takes none before he can
 * have seen it, and after a press its spot takes none for anything else until a hurried second one is over.
 */
export function holdTapsToTheirStart(): void {
  window.addEventListener('pointerdown', onPointerDown, true)
  window.addEventListener('pointerup', onPointerUp, true)
  window.addEventListener('click', onClick, true)
  page.observe(document, { childList: true, subtree: true, attributeFilter: ['aria-hidden', 'aria-label'] })
}

/** Whether a finger made this click, and not a key, a switch, a voice or a screen reader. */
export const isTap = (click: Event): boolean => click === tap
