/*
 * Feeds `createMovementCheck` with positions along a straight road, steps a faked clock forward
 * and looks for the question in the real alert dialog. The tests share the dialog, the store and
 * the edition's settings, so these are set up anew before each one. `startStop` shows whether an
 * answer reached the waiting timer.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { setSessionField, store } from '#/core/store/store'
import { AlertDialog } from '#/ui/dialogs/AlertDialog'
import { createMovementCheck } from './createMovementCheck'

const edition: { waitingTimerPopupInterval?: number } = EditionConfig

const startStop = vi.fn()
const standing = "It seems you haven't moved for a while"
const moving = 'It seems you are moving'

/** A place so many metres along the road. */
const at = (metres: number, accuracy = 5) => ({ latitude: 30 + metres / 111_000, longitude: -40, accuracy })

const create = (waits = false) => createMovementCheck({ isWaiting: () => waits, startStop })

beforeEach(async () => {
  edition.waitingTimerPopupInterval = 30
  store.dispatch(setSessionField('user', { id: 7, first_name: 'Ada' }))
  startStop.mockClear()
  await render(<AlertDialog onRef={AlertDialog.register} />)
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
})
afterEach(() => {
  AlertDialog.hide()
  vi.useRealTimers()
})

const question = (text: string) => page.getByText(new RegExp(`^Hey Ada, ${text}`))

test.each([
  {
    does: 'stands still without the waiting timer',
    waits: false,
    road: [0, 4],
    after: 30_000,
    text: standing,
  },
  { does: 'drives off while the waiting timer runs', waits: true, road: [0, 70], after: 200, text: moving },
])('asks a driver who $does', async ({ waits, road, after, text }) => {
  const check = create(waits)
  for (const metres of road) check.collect(at(metres))
  // The first position starts the 30 seconds, and the second does not restart them. With the timer
  // running, 70 metres exceed the 50 of `DRIVES_OFF`, which cuts the wait to 200 milliseconds.
  vi.advanceTimersByTime(after - 1)
  expect(question(text).query()).toBeNull()
  vi.advanceTimersByTime(1)
  await expect.element(question(text)).toBeVisible()
  await page.getByRole('button', { name: 'Yes' }).click()
  expect(startStop).toHaveBeenCalledOnce()
  check.stop()
})

// At 20 metres the first driver passes the limit of 10, so his list is emptied and the 40 stands
// alone, too little for a question. In the last case the jump of 300 metres would count as driving
// off if vague positions were kept.
test.each([
  { does: 'drives without the waiting timer', waits: false, road: [0, 20, 40] },
  { does: 'stands still while the waiting timer runs', waits: true, road: [0, 5, 9] },
  { does: 'has sent only one position', waits: false, road: [0] },
  { does: 'waits under a roof, where his position jumps', waits: true, road: [0, 300, 90], accuracy: 800 },
])('leaves a driver alone who $does', async ({ waits, road, accuracy }) => {
  const show = vi.spyOn(AlertDialog, 'show')
  const check = create(waits)
  for (const metres of road) check.collect(at(metres, accuracy))
  vi.advanceTimersByTime(60_000)
  expect(show).not.toHaveBeenCalled()
  show.mockRestore()
})

test('a question that is closed without an answer is asked again later, but not while it is open', async () => {
  const check = create()
  const stand = () => {
    check.collect(at(0))
    check.collect(at(1))
    vi.advanceTimersByTime(30_000)
  }
  const show = vi.spyOn(AlertDialog, 'show')
  stand()
  await expect.element(question(standing)).toBeVisible()
  // `places` is undefined while the question is open, so these positions are dropped and start no
  // timer.
  stand()
  expect(show).toHaveBeenCalledOnce()

  AlertDialog.hide()
  vi.advanceTimersByTime(1000)
  await expect.element(question(standing)).not.toBeInTheDocument()
  stand()
  expect(show).toHaveBeenCalledTimes(2)
  show.mockRestore()
})

test('the question about waiting closes once the driver moves on, but not if only his position wavers', async () => {
  const check = create()
  for (const metres of [0, 4]) check.collect(at(metres))
  vi.advanceTimersByTime(30_000)
  await expect.element(question(standing)).toBeVisible()
  check.collect(at(8))
  vi.advanceTimersByTime(1000)
  await expect.element(question(standing)).toBeVisible()
  // The distance counts from 0, where the list began: 8 is within the 10 metres, 14 is not, though
  // only 6 from the last position.
  check.collect(at(14))
  await expect.element(question(standing)).not.toBeInTheDocument()
  expect(startStop).not.toHaveBeenCalled()

  // Three positions, because 300 may only empty a list that begins with 14. Then 301 and 302 make
  // the pair that a check needs.
  for (const metres of [300, 301, 302]) check.collect(at(metres))
  vi.advanceTimersByTime(30_000)
  await expect.element(question(standing)).toBeVisible()
  check.stop()
})

test('nobody is asked if the edition does not want it', () => {
  edition.waitingTimerPopupInterval = undefined
  const show = vi.spyOn(AlertDialog, 'show')
  const check = create()
  check.collect(at(0))
  check.collect(at(1))
  // If `collect` went on without the setting, the delay would fall back to 0 and the question
  // would come at once.
  vi.advanceTimersByTime(600_000)
  expect(show).not.toHaveBeenCalled()
  show.mockRestore()
})
