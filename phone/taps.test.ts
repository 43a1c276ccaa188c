import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { holdTapsToTheirStart } from './taps'

const pressed = vi.fn()

beforeAll(holdTapsToTheirStart)

beforeEach(() => {
  pressed.mockClear()
})

afterEach(() => {
  document.body.replaceChildren()
})

/** Draws a button of 100 by 100 pixels. */
function draw(name: string, x: number, y: number): HTMLElement {
  const button = document.createElement('button')
  button.style.cssText = `position: fixed; left: ${x}px; top: ${y}px; width: 100px; height: 100px`
  button.onclick = () => pressed(name)
  document.body.append(button)
  return button
}

/** Waits until the page has noticed what was drawn, and no longer counts changes as the answer to the last tap. */
const rest = (time = 120) => new Promise(done => setTimeout(done, time))

let hours = 0

/** A time long after all presses of earlier tests. */
const later = () => performance.now() + ++hours * 3_600_000

type Finger = { at: number; x?: number; y?: number; pointerId?: number; isPrimary?: boolean }

function send(type: string, { at, x: clientX = 50, y: clientY = 50, pointerId = 1, ...more }: Finger): void {
  const options = { pointerId, pointerType: 'touch', isPrimary: true, bubbles: true, cancelable: true }
  const place = { clientX, clientY, ...options, ...more }
  const event = Object.defineProperty(new PointerEvent(type, place), 'timeStamp', { value: at })
  document.elementFromPoint(clientX, clientY)?.dispatchEvent(event)
}

/**
 * Lifts a finger. As in the browser, `touchend` goes to the element on which the touch began, wherever the finger is now.
 */
function lift(began: Element | null, finger: Finger, type = 'pointerup'): void {
  send(type, finger)
  began?.dispatchEvent(new Event('touchend', { bubbles: true, cancelable: true }))
}

function tap(finger: Finger): void {
  const under = document.elementFromPoint(finger.x ?? 50, finger.y ?? 50)
  send('pointerdown', finger)
  lift(under, finger)
}

test('a button that appears by itself ignores touches until the driver can have seen it', async () => {
  draw('old', 200, 0)
  await rest()
  const came = performance.now()
  const layer = document.createElement('div')
  document.body.append(layer)
  layer.append(draw('new', 0, 0))
  await rest()
  tap({ at: came - 100 })
  tap({ at: came + 400 })
  expect(pressed).not.toHaveBeenCalled()
  tap({ at: came + 1000 })
  expect(pressed).toHaveBeenCalledExactlyOnceWith('new')

  layer.ariaHidden = 'true'
  await rest()
  const cameBack = performance.now()
  layer.ariaHidden = 'false'
  await rest()
  tap({ at: cameBack + 400 })
  expect(pressed).toHaveBeenCalledTimes(1)
  document.querySelector<HTMLElement>('div button')?.click()
  expect(pressed).toHaveBeenCalledTimes(2)
})

test('if a dialog goes on to another question, a quick second tap does not answer that one', async () => {
  const dialog = document.createElement('div')
  dialog.ariaModal = 'true'
  dialog.ariaLabel = 'One?'
  const no = draw('no', 0, 200)
  dialog.append(no)
  document.body.append(dialog)
  no.onclick = () => {
    pressed(dialog.ariaLabel)
    dialog.ariaLabel = 'Another?'
  }
  await rest(520)
  const at = performance.now()
  tap({ at, y: 250 })
  await rest()
  tap({ at: at + 400, y: 250 })
  expect(pressed.mock.calls).toEqual([['One?']])
})

/** Second taps. The first one is always on the button "first" at 50, 50, and replaces it by the larger button "next". */
const seconds = [
  { after: 100, x: 50, acts: false },
  { after: 600, x: 70, acts: false },
  // A driver who goes on at once presses as quickly as this.
  { after: 800, x: 50, acts: true },
  // Outside the button that was pressed first.
  { after: 100, x: 150, acts: true },
]

test.for(seconds)(
  '$after ms after a tap at 50, a second one at $x counts: $acts',
  async ({ after, x, acts }) => {
    const first = draw('first', 0, 0)
    first.addEventListener('click', () => {
      first.remove()
      draw('next', 0, 0).style.width = '300px'
    })
    await rest()
    const at = later()
    tap({ at })
    tap({ at: at + after, x })
    expect(pressed.mock.calls.flat()).toEqual(acts ? ['first', 'next'] : ['first'])
  },
)

test('on a slow phone, an impatient second tap does not press a button that the driver has not seen yet', async () => {
  const first = draw('first', 0, 0)
  first.addEventListener('click', () => {
    first.remove()
    draw('next', 0, 0)
  })
  await rest(1300)
  const now = performance.now()
  tap({ at: now - 700 })
  await rest(0)
  tap({ at: now + 200 })
  expect(pressed.mock.calls.flat()).toEqual(['first'])
  tap({ at: now + 1000 })
  expect(pressed.mock.calls.flat()).toEqual(['first', 'next'])
})

test('quick taps on buttons that were there before all count', async () => {
  for (const x of [0, 100, 200]) draw(`key ${x}`, x, 0)
  await rest()
  const at = later()
  const way = [95, 105, 105, 195, 205, 105]
  for (const [step, x] of way.entries()) tap({ at: at + step * 80, x })
  expect(pressed).toHaveBeenCalledTimes(way.length)
})

test('a button that gets another name counts as a new one', async () => {
  const button = draw('step', 0, 0)
  button.ariaLabel = 'Arrived'
  await rest(520)
  const at = performance.now()
  button.ariaLabel = 'Pick up'
  await rest()
  // Three taps too early: just before the change, just after it, and before the driver can have read the new name.
  for (const time of [at - 50, at + 50, at + 400]) tap({ at: time })
  expect(pressed).not.toHaveBeenCalled()
  tap({ at: at + 1000 })
  expect(pressed).toHaveBeenCalledOnce()
})

/** Movements of a finger. Each begins on the button "first", with the button "other" beside it. */
const ways = [
  { what: 'slips on the button', to: { x: 95, y: 10 }, presses: ['first'] },
  { what: 'slips a little over the edge', from: { x: 95 }, to: { x: 105 }, presses: ['first'] },
  { what: 'slips to another button', to: { x: 150 }, presses: [] },
  { what: 'slips in a list', to: { x: 95, y: 10 }, isListed: true, presses: [] },
  { what: 'takes the button along', to: { x: 80 }, by: 30, presses: [] },
  { what: 'is taken for a scroll', to: { x: 55 }, end: 'pointercancel', presses: [] },
]

test.for(ways)(
  'a finger that $what presses $presses',
  async ({ from, to, isListed, by = 0, end, presses }) => {
    const first = draw('first', 0, 0)
    draw('other', 100, 0)
    if (isListed) {
      const list = document.createElement('div')
      list.dataset.scrolls = ''
      document.body.append(list)
      list.append(first)
    }
    await rest()
    const at = later()
    send('pointerdown', { at, ...from })
    first.style.left = `${by}px`
    lift(first, { at, ...to }, end)
    expect(pressed.mock.calls.flat()).toEqual(presses)
  },
)

test.for([1, 2])(
  'finger %i can press a button while another finger is elsewhere on the screen',
  async presser => {
    const call = draw('call', 0, 0)
    await rest()
    const at = later()
    const finger = (pointerId: number) => ({ at, pointerId, isPrimary: pointerId === 1 })
    for (const id of [1, 2]) send('pointerdown', { ...finger(id), ...(id !== presser && { x: 300, y: 300 }) })
    lift(call, { ...finger(presser), x: 60 })
    expect(pressed).toHaveBeenCalledOnce()
  },
)

test('after a touch, the element with the focus has no frame until a key is pressed', async () => {
  draw('question', 0, 0)
  const answer = draw('answer', 200, 0)
  await rest()
  tap({ at: later() })
  answer.focus()
  const frame = () => getComputedStyle(answer).outlineStyle
  expect(frame()).toBe('none')
  answer.dispatchEvent(new KeyboardEvent('keydown', { key: 'Tab', bubbles: true }))
  expect(frame()).not.toBe('none')
})
