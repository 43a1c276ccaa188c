/** Milliseconds that a driver needs to see what has come by itself, and to hold back his finger. */
const UNSEEN = 500

/** Milliseconds after a press in which a hurried second one may follow. It comes within half a second. */
export const HURRY = 700

/** How far from the first the hurried press may land, in layout units. */
const NEAR = 48

/** How far a finger may slip where it may also scroll, in layout units. */
const SLIP = 15

/** Milliseconds in which a tap is answered, unless the answer has to come from elsewhere. */
const ANSWER = 100

type Place = { clientX: number; clientY: number }

/** What a finger came down on, where and when. */
type Press = { id: number; path: EventTarget[]; pressed?: Element; box?: DOMRect; place: Place; at: number }

const PRESSABLE = '[tabindex], button, a, input, select, textarea'

/** A button that no finger can scroll: whatever one does there is meant for the button. */
const FIXED_BUTTON = ':is(button, [role=button]):not([data-scrolls] *)'

/** What of a path, from the inside out, takes a press. */
const pressableOn = (path: EventTarget[]) =>
  path.find((one): one is Element => one instanceof Element && one.matches(PRESSABLE))

const isNear = (one: Place, other: Place, distance: number) =>
  Math.hypot(one.clientX - other.clientX, one.clientY - other.clientY) <= distance

/** The fingers on the screen. */
const fingers = new Map<number, Press>()

type Lifted = Press & { end: PointerEvent }

/** The one that was lifted last, until it has made its click. */
let lifted: Lifted | undefined

/** Presses of which the browser may make no click, by what their touch began on. */
const due = new Map<EventTarget, Lifted>()

/** The last click that a finger made. */
let tap: Event | undefined

/** What was pressed last: nothing else that appears in its place was meant by the next, hurried press. */
let spot: { pressed: Element; box: DOMRect; place: Place; at: number; heldUntil: number } | undefined

/** When parts of the page came, or came back to the front, and whether the driver has asked for them by a tap. */
const arrivals = new WeakMap<Node, { at: number; isAnswer: boolean }>()

/** The timer that runs while the page answers a tap. */
let answer: ReturnType<typeof setTimeout> | undefined

const page = new MutationObserver(changes => {
  const arrival = { at: performance.now(), isAnswer: !!answer }
  for (const { attributeName, target, addedNodes } of changes) {
    for (const node of addedNodes) arrivals.set(node, arrival)
    const isUncovered = attributeName === 'aria-hidden' && (target as Element).ariaHidden !== 'true'
    // A button with another name does something else, and a dialog asks something else.
    const isRenamed = attributeName === 'aria-label'
    if (isUncovered || isRenamed) arrivals.set(target, arrival)
  }
})

/** How a part of the page, or anything around it, has come. */
function arrivalsOf(part: Element) {
  const found = []
  for (let layer: Node | null = part; layer; layer = layer.parentNode) found.push(arrivals.get(layer) ?? [])
  return found.flat()
}

/** Whether the driver had seen a part of the page, as it is now, when his finger came down. */
const wasSeen = (part: Element, at: number) =>
  arrivalsOf(part).every(arrival => arrival.at <= at && (arrival.isAnswer || at - arrival.at >= UNSEEN))

/** The frame around what has the focus is for keys. After a finger it would look like a choice that has been made. */
const FRAME = '[data-touched] :focus-visible:not(input, textarea)'

const noteTouch = (isByFinger: boolean) =>
  document.documentElement.toggleAttribute('data-touched', isByFinger)

function onPointerDown(event: PointerEvent): void {
  noteTouch(event.pointerType === 'touch')
  // Below zero is the number for whatever no pointing device did.
  if (event.pointerId < 0) return
  if (event.isPrimary) {
    fingers.clear()
    due.clear()
  }
  const path = event.composedPath()
  const pressed = pressableOn(path)
  const box = pressed?.getBoundingClientRect()
  // A busy page hears of a finger late.
  fingers.set(event.pointerId, { id: event.pointerId, path, pressed, box, place: event, at: event.timeStamp })
}

/** What comes at once now has been asked for. */
function expectAnswer(): void {
  clearTimeout(answer)
  answer = setTimeout(() => {
    answer = undefined
  }, ANSWER)
}

/**
 * Whether a finger that is lifted has pressed something of which the browser makes no click, or not always. It takes a
 * press that slips for a swipe, and one soon after a swipe for the end of that. Of two fingers it makes none.
 */
function isPress({ pressed, box, place }: Press, end: PointerEvent): boolean {
  if (!pressed || !box || end.pointerType !== 'touch' || pressed.matches(':disabled')) return false
  // Two fingers on one thing, such as a map, make one gesture.
  if ([...fingers.values()].some(other => other.pressed === pressed)) return false
  const hasSlipped = !isNear(end, place, SLIP)
  if (!pressed.matches(FIXED_BUTTON)) return !end.isPrimary && !hasSlipped
  const { x, y } = pressed.getBoundingClientRect()
  // What came along with the finger was drawn, not pressed.
  if (hasSlipped && Math.hypot(x - box.x, y - box.y) > SLIP) return false
  const { clientX, clientY } = hasSlipped ? end : place
  return pressed.contains(document.elementFromPoint(clientX, clientY))
}

function onPointerUp(event: PointerEvent): void {
  const press = fingers.get(event.pointerId)
  fingers.delete(event.pointerId)
  lifted = press && { ...press, end: event }
  if (!press || !lifted) return
  // A swipe is meant as much as a tap.
  if (!isNear(event, press.place, SLIP)) expectAnswer()
  const [touched] = press.path
  if (touched && isPress(press, event)) due.set(touched, lifted)
}

/** As with a click of the browser, whoever follows the touch has heard before that it has ended. */
function onTouchEnd(event: TouchEvent): void {
  const { target } = event
  const press = target && due.get(target)
  if (!press) return
  due.delete(target)
  // Else the browser may make a click as well. Of a finger that has slipped it makes none, and nobody can prevent it.
  if (event.cancelable) event.preventDefault()
  lifted = press
  const { pressed, end } = press
  const { clientX, clientY, pointerId, pointerType } = end
  const place = { clientX, clientY, pointerId, pointerType }
  if (pressed instanceof HTMLElement) pressed.focus({ preventScroll: true, focusVisible: false })
  pressed?.dispatchEvent(
    new PointerEvent('click', { bubbles: true, cancelable: true, composed: true, ...place }),
  )
}

function onPointerCancel({ pointerId }: PointerEvent): void {
  fingers.delete(pointerId)
}

/** Whether a press is the hurried second one on a spot where something else lay at the first. */
function isLeftOver(pressed: Element, { place, at }: Press): boolean {
  if (!spot || at >= spot.heldUntil) return false
  const { pressed: before, at: pressedAt, box } = spot
  const { clientX: x, clientY: y } = place
  if (x < box.left || x > box.right || y < box.top || y > box.bottom || !isNear(place, spot.place, NEAR))
    return false
  if (before.contains(pressed)) return arrivalsOf(pressed).some(arrival => arrival.at > pressedAt)
  return !before.contains(document.elementFromPoint(spot.place.clientX, spot.place.clientY))
}

function onClick(event: MouseEvent & Partial<PointerEvent>): void {
  const begun = lifted
  lifted = undefined
  // A key, a screen reader and a script click without any finger.
  const byFinger = !!begun && (event.pointerId ?? begun.id) === begun.id
  tap = byFinger ? event : undefined
  const pressed = pressableOn(event.composedPath())
  if (byFinger && pressed) {
    if (!begun.path.includes(pressed) || !wasSeen(pressed, begun.at) || isLeftOver(pressed, begun)) {
      event.preventDefault()
      event.stopImmediatePropagation()
      return
    }
    const at = begun.end.timeStamp
    // A busy phone answers late, and an impatient driver taps again before he can have seen the answer.
    const heldUntil = Math.max(at + HURRY, performance.now() + UNSEEN)
    spot = { pressed, box: pressed.getBoundingClientRect(), place: begun.place, at, heldUntil }
  }
  expectAnswer()
}

/**
 * A finger presses what the driver has seen under it, as on a phone: what it came down on, if it is lifted there. What
 * comes by itself takes none before he can have seen it, and after a press its spot takes none for anything else until a
 * hurried second one is over.
 */
export function holdTapsToTheirStart(): void {
  window.addEventListener('pointerdown', onPointerDown, true)
  window.addEventListener('pointerup', onPointerUp, true)
  window.addEventListener('pointercancel', onPointerCancel, true)
  window.addEventListener('touchend', onTouchEnd, { passive: false })
  window.addEventListener('click', onClick, true)
  window.addEventListener('keydown', () => noteTouch(false), true)
  page.observe(document, { childList: true, subtree: true, attributeFilter: ['aria-hidden', 'aria-label'] })
  const rules = document.createElement('style')
  rules.textContent = `${FIXED_BUTTON} { touch-action: pinch-zoom } ${FRAME} { outline: none !important }`
  document.head.append(rules)
}

/** For whoever follows a finger: once that has done something, it presses nothing any more. */
export const endPresses = (): void => fingers.clear()

/** Whether a touch began on something that the driver had seen, and that still means the same. */
export const isMeant = ({ target, timestamp }: { target: unknown; timestamp: number }): boolean =>
  wasSeen(target as Element, timestamp)

/** Whether a finger made this click, and not a key, a switch, a voice or a screen reader. */
export const isTap = (click: Event): boolean => click === tap
