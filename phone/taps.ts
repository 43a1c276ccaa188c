/** Milliseconds that a driver needs to notice something that has appeared by itself, and to stop his finger. */
const UNSEEN = 500

/**
 * Milliseconds after a press in which another one may be the second half of a double tap. That is long enough, because
 * the second half follows within half a second.
 */
export const HURRY = 700

/** How far apart the two taps of a double tap may be, in layout units. */
const NEAR = 48

/** How far a finger may move, in layout units, before it counts as scrolling and not as a press. */
const SLIP = 15

/**
 * Milliseconds after a tap in which changes of the page count as its result. A result that comes later had to wait for
 * the server, for example.
 */
const ANSWER = 100

type Place = { clientX: number; clientY: number }

/** A touch: on what, where and when it began. */
type Press = { id: number; path: EventTarget[]; pressed?: Element; box?: DOMRect; place: Place; at: number }

const PRESSABLE = '[tabindex], button, a, input, select, textarea'

/** A button outside any scrolling content. There a finger can only want to press, even if it moves a little. */
const FIXED_BUTTON = ':is(button, [role=button]):not([data-scrolls] *)'

/** The innermost element of a path that can be pressed. */
const pressableOn = (path: EventTarget[]) =>
  path.find((one): one is Element => one instanceof Element && one.matches(PRESSABLE))

const isNear = (one: Place, other: Place, distance: number) =>
  Math.hypot(one.clientX - other.clientX, one.clientY - other.clientY) <= distance

/** The fingers on the screen. */
const fingers = new Map<number, Press>()

type Lifted = Press & { end: PointerEvent }

/** The finger that was lifted last, until its click has come. */
let lifted: Lifted | undefined

/** Presses for which the browser might send no click, by the element on which the touch began. */
const due = new Map<EventTarget, Lifted>()

/** The last click, if it came from a finger. */
let tap: Event | undefined

/** The last press. If another button appears in the same place, the second half of a double tap must not press that. */
let spot: { pressed: Element; box: DOMRect; place: Place; at: number; heldUntil: number } | undefined

/** When parts of the page appeared, or showed again, and whether that was the result of a tap. */
const arrivals = new WeakMap<Node, { at: number; isAnswer: boolean }>()

/** Runs as long as changes of the page count as the result of a tap. */
let answer: ReturnType<typeof setTimeout> | undefined

const page = new MutationObserver(changes => {
  const arrival = { at: performance.now(), isAnswer: !!answer }
  for (const { attributeName, target, addedNodes } of changes) {
    for (const node of addedNodes) arrivals.set(node, arrival)
    const isUncovered = attributeName === 'aria-hidden' && (target as Element).ariaHidden !== 'true'
    // With a new name, a button does something else and a dialog asks something else. So it counts as new.
    const isRenamed = attributeName === 'aria-label'
    if (isUncovered || isRenamed) arrivals.set(target, arrival)
  }
})

/** The arrivals of a part of the page and of all that is around it. */
function arrivalsOf(part: Element) {
  const found = []
  for (let layer: Node | null = part; layer; layer = layer.parentNode) found.push(arrivals.get(layer) ?? [])
  return found.flat()
}

/** Whether the driver can have seen a part of the page, in its present form, when his finger touched the screen. */
const wasSeen = (part: Element, at: number) =>
  arrivalsOf(part).every(arrival => arrival.at <= at && (arrival.isAnswer || at - arrival.at >= UNSEEN))

/**
 * Elements that have the focus after a touch. They get no frame, because that would look as if they had been chosen. The
 * frame only helps drivers who use a keyboard.
 */
const FRAME = '[data-touched] :focus-visible:not(input, textarea)'

const noteTouch = (isByFinger: boolean) =>
  document.documentElement.toggleAttribute('data-touched', isByFinger)

function onPointerDown(event: PointerEvent): void {
  noteTouch(event.pointerType === 'touch')
  // A negative id means that the event does not come from a finger or a mouse.
  if (event.pointerId < 0) return
  if (event.isPrimary) {
    fingers.clear()
    due.clear()
  }
  const path = event.composedPath()
  const pressed = pressableOn(path)
  const box = pressed?.getBoundingClientRect()
  // Take the time stamp and not the present time, because a busy page gets the event late.
  fingers.set(event.pointerId, { id: event.pointerId, path, pressed, box, place: event, at: event.timeStamp })
}

/** Has changes of the page count as the result of a tap, for a moment. */
function expectAnswer(): void {
  clearTimeout(answer)
  answer = setTimeout(() => {
    answer = undefined
  }, ANSWER)
}

/**
 * Whether a lifted finger has pressed something though the browser may send no click for it. The browser takes a press
 * that slips for a swipe, and a press soon after a swipe for the end of that. If two fingers are on the screen, it sends
 * no click at all.
 */
function isPress({ pressed, box, place }: Press, end: PointerEvent): boolean {
  if (!pressed || !box || end.pointerType !== 'touch' || pressed.matches(':disabled')) return false
  // Two fingers on the same element, such as a map, are one gesture and no press.
  if ([...fingers.values()].some(other => other.pressed === pressed)) return false
  const hasSlipped = !isNear(end, place, SLIP)
  if (!pressed.matches(FIXED_BUTTON)) return !end.isPrimary && !hasSlipped
  const { x, y } = pressed.getBoundingClientRect()
  // If the element has moved along with the finger, the driver has dragged it and not pressed it.
  if (hasSlipped && Math.hypot(x - box.x, y - box.y) > SLIP) return false
  const { clientX, clientY } = hasSlipped ? end : place
  return pressed.contains(document.elementFromPoint(clientX, clientY))
}

function onPointerUp(event: PointerEvent): void {
  const press = fingers.get(event.pointerId)
  fingers.delete(event.pointerId)
  lifted = press && { ...press, end: event }
  if (!press || !lifted) return
  // Changes after a swipe are a result of it too, as after a tap.
  if (!isNear(event, press.place, SLIP)) expectAnswer()
  const [touched] = press.path
  if (touched && isPress(press, event)) due.set(touched, lifted)
}

/**
 * Sends the click itself where the browser might send none. It does so at the end of the touch, so that other code
 * learns of the end before the click, as usual.
 */
function onTouchEnd(event: TouchEvent): void {
  const { target } = event
  const press = target && due.get(target)
  if (!press) return
  due.delete(target)
  // Otherwise the browser might send a click as well. If the finger has slipped, it sends none, and the event cannot be
  // cancelled.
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

/** Whether a press is the second half of a double tap, in a place where something else was at the first tap. */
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
  // A key, a screen reader or a script can click too, without a finger.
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
    // On a busy phone the result comes late, and an impatient driver taps again before he can have seen it. So the spot
    // is held for longer.
    const heldUntil = Math.max(at + HURRY, performance.now() + UNSEEN)
    spot = { pressed, box: pressed.getBoundingClientRect(), place: begun.place, at, heldUntil }
  }
  expectAnswer()
}

/**
 * Makes sure that a finger only presses what the driver has seen under it. As on a phone, it presses the element on which
 * the touch began, if it is lifted there. Something that appears by itself cannot be pressed before he can have seen it.
 * And if another button appears where he has just pressed, it cannot be pressed until a double tap would be over.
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

/**
 * Call this when a finger's movement has done something, such as a swipe. The finger then presses nothing when it is
 * lifted.
 */
export const endPresses = (): void => fingers.clear()

/** Whether a touch began on something that the driver can have seen, and that has not changed since. */
export const isMeant = ({ target, timestamp }: { target: unknown; timestamp: number }): boolean =>
  wasSeen(target as Element, timestamp)

/** Whether this click came from a finger, and not from a key, a switch, a voice command or a screen reader. */
export const isTap = (click: Event): boolean => click === tap
