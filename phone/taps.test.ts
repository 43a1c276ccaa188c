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

/** A button of 100 by 100, drawn at a place of the page. */
function draw(name: string, x: number, y: number): HTMLElement {
  const button = document.createElement('button')
  button.style.cssText = `position: fixed; left: ${x}px; top: ${y}px; width: 100px; height: 100px`
  button.onclick = () => pressed(name)
  document.body.append(button)
  return button
}

/** Lets the page notice what has been drawn, and forget the last tap. */
const rest = (time = 120) => new Promise(done => setTimeout(done, time))

let hours = 0

/** Long after all that an earlier test has pressed. */
const later = () => performance.now() + ++hours * 3_600_000

type Finger = { at: number; x?: number; y?: number; pointerId?: number; isPrimary?: boolean }

function send(type: string, { at, x: clientX = 50, y: clientY = 50, pointerId = 1, ...more }: Finger): void {
  const place = { clientX, clientY, pointerId, isPrimary: true, bubbles: true, cancelable: true, ...more }
  const event = Object.defineProperty(new PointerEvent(type, place), 'timeStamp', { value: at })
  document.elementFromPoint(clientX, clientY)?.dispatchEvent(event)
}

function tap(finger: Finger): void {
  send('pointerdown', finger)
  send('click', finger)
}

test('what comes by itself takes no touch before the driver can have seen it', async () => {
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

test('a dialog that goes on to ask something else is not answered by the same hurried press', async () => {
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

/** The first tap, always on "first" at 50, 50, replaces it by "next", which is larger. */
const seconds = [
  { after: 100, x: 50, acts: false },
  { after: 1000, x: 70, acts: false },
  { after: 1300, x: 50, acts: true },
  // Beside the button that was pressed.
  { after: 100, x: 150, acts: true },
]

test.for(seconds)('$after ms after a press at 50, one at $x acts: $acts', async ({ after, x, acts }) => {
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
})

test('deliberate fast work on what was there before loses nothing', async () => {
  for (const x of [0, 100, 200]) draw(`key ${x}`, x, 0)
  await rest()
  const at = later()
  const way = [95, 105, 105, 195, 205, 105]
  for (const [step, x] of way.entries()) tap({ at: at + step * 80, x })
  expect(pressed).toHaveBeenCalledTimes(way.length)
})

test('a finger presses while another one rests', async () => {
  draw('call', 0, 0)
  await rest()
  const at = later()
  send('pointerdown', { at, x: 300, y: 300 })
  const second = { at, pointerId: 2, isPrimary: false }
  send('pointerdown', second)
  send('pointerup', { ...second, x: 90 })
  await rest()
  expect(pressed).not.toHaveBeenCalled()
  send('pointerdown', second)
  send('pointerup', { ...second, x: 55 })
  await expect.poll(() => pressed.mock.calls).toEqual([['call']])
})
