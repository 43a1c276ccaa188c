/*
 * Drives the swipe button in a real browser with mouse events made by hand, whose time stamps
 * decide whether a swipe counts as meant. The timers are faked, so the pause after an accepted
 * swipe ends only when a test calls `rest`. The other tests cover keys and screen readers, the
 * room for translated titles, and where the thumb lies at rest.
 */
import { View } from 'react-native'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { HURRY, holdTapsToTheirStart } from '#/platform/taps'
import type { StringTable } from '#/strings/StringTable'
import { SwipeButton } from './SwipeButton'

holdTapsToTheirStart()

beforeEach(() => {
  // Only these two are faked, so `performance.now()`, from which `drag` takes its times, goes on
  // as usual.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
})
afterEach(() => {
  vi.useRealTimers()
})

/** Waits until the button accepts the next swipe. */
const rest = () => vi.advanceTimersByTime(HURRY)

const control = page.getByRole('button')

/** Drags the thumb over a share of the width. Unless told otherwise, it begins long after the button was drawn. */
function drag(share: number, begin = performance.now() + 3_600_000): void {
  let now = begin
  const { x, y, width } = control.element().getBoundingClientRect()
  const send = (type: string, step: number, buttons = 1) => {
    const place = { clientX: x + 10 + width * share * step, clientY: y + 10 }
    const event = new MouseEvent(type, { ...place, buttons, bubbles: true })
    // Of two moves at the same instant only one would count.
    now += 16
    // `timeStamp` is a read-only getter of the prototype, so an own property has to cover it.
    control.element().dispatchEvent(Object.defineProperty(event, 'timeStamp', { value: now }))
  }
  send('mousedown', 0)
  for (const step of [0.2, 0.6, 1]) send('mousemove', step)
  send('mouseup', 1, 0)
}

test('takes a swipe over most of its width, but no tap, no short swipe and no hurried second one', async () => {
  const onSwipe = vi.fn()
  const draw = (disabled: boolean, title = 'SWIPE TO ARRIVED') => (
    <View style={{ width: 390 }}>
      <SwipeButton title={title} color="green" disabled={disabled} onSwipe={onSwipe} />
    </View>
  )
  const screen = await render(draw(false))
  // Until the layout has been measured the track is endless and no swipe is long enough, so the
  // drag is repeated until one counts.
  await expect
    .poll(() => {
      drag(0.8)
      return onSwipe.mock.calls.length
    })
    .toBe(1)
  // The faked clock has not moved since the accepted swipe, so the press guard still holds this
  // one back.
  drag(0.8)
  expect(onSwipe).toHaveBeenCalledOnce()
  rest()
  onSwipe.mockClear()
  await control.click()
  // If the thumb is 50 wide, the track is 390 - 40 - 50 = 300 and a swipe must pass 210: half the
  // width gives 195, while 0.8 gives 312, which is cut to 300.
  drag(0.5)
  expect(onSwipe).not.toHaveBeenCalled()
  drag(0.8)
  expect(onSwipe).toHaveBeenCalledOnce()
  rest()
  await screen.rerender(draw(true))
  drag(0.8)
  expect(onSwipe).toHaveBeenCalledOnce()

  // The driver swipes on as the next step appears, before he can have read it.
  const came = performance.now()
  await screen.rerender(draw(false, 'SWIPE TO PICK UP'))
  // The presses fall 84 ms before and 416 ms after `came`, as `drag` adds 16 ms before its first
  // event. Both are too early for the new title.
  for (const begin of [came - 100, came + 400]) drag(0.8, begin)
  expect(onSwipe).toHaveBeenCalledOnce()
  drag(0.8)
  expect(onSwipe).toHaveBeenCalledTimes(2)
})

test('a key or a screen reader can press it, but not a tap or a key that is held down', async () => {
  const onSwipe = vi.fn()
  await render(<SwipeButton title="SWIPE TO ARRIVED" color="green" disabled={false} onSwipe={onSwipe} />)
  await userEvent.keyboard('{Tab}')
  await expect.element(control).toHaveFocus()
  await userEvent.keyboard('{Enter}')
  rest()
  await userEvent.keyboard(' ')
  expect(onSwipe).toHaveBeenCalledTimes(2)
  // Without this pause the guard could swallow the next presses, and the test would not show that
  // they are refused for their own sake.
  rest()
  control.element().dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', repeat: true, bubbles: true }))
  await control.click()
  expect(onSwipe).toHaveBeenCalledTimes(2)
  ;(control.element() as HTMLElement).click()
  // `click()` called on the element involves no pointer, much as when a screen reader presses it,
  // so it counts where the real click before it did not.
  expect(onSwipe).toHaveBeenCalledTimes(3)
})

const modules = import.meta.glob<Record<string, StringTable>>(
  ['/src/strings/EnglishStrings.ts', '/src/strings/tables/*Strings*.ts'],
  { eager: true },
)

test.each([320, 360])(
  'in a width of %i each language has room for the time until a booked job',
  async width => {
    const all = Object.values(modules)
      .flatMap(module => Object.values(module))
      .filter(({ let_s_pick }) => let_s_pick)
      .map(({ btnSwipe, let_s_pick, in: within = 'in' }) =>
        `${btnSwipe} ${let_s_pick} ${within} 01:04:59 hrs`.toUpperCase(),
      )
    const titles = [...new Set(all)]
    // Keeps the test from passing with few or no titles if the glob or the filter finds too
    // little.
    expect(titles.length).toBeGreaterThan(11)
    await render(
      <View style={{ width }}>
        {titles.map(title => (
          <SwipeButton key={title} disabled title={title} color="green" onSwipe={vi.fn()} />
        ))}
      </View>,
    )
    const cutOff = () =>
      titles.filter(title => {
        const text = page.getByText(title).first().element()
        return text.scrollWidth > text.clientWidth || text.scrollHeight > text.clientHeight
      })
    // Polled because the smaller letters come only after the layout is measured. At 320 the title
    // gets three lines of them; 360 is not below the limit and keeps two lines of the usual size.
    await expect.poll(cutOff).toEqual([])
  },
)

test('the thumb keeps clear of the edge, where a swipe would go back', async () => {
  await render(<SwipeButton title="SWIPE TO ARRIVED" color="green" disabled={false} onSwipe={vi.fn()} />)
  const [rail, thumb] = [control.element(), control.element().lastElementChild]
  expect(thumb?.getBoundingClientRect().x).toBe(rail.getBoundingClientRect().x + 40)
})
