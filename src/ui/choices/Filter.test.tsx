/*
 * Runs the date filter in a browser with a fixed clock and checks what it hands to `onDone`.
 * `choose` mounts the screen and presses one option, `pick` fills one date through its dialog, and
 * `days` builds the expected limits.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { button, toast } from '#/testing/controls'
import { mountScreen } from '#/testing/mount'
import { Filter } from './Filter'

afterEach(() => void vi.useRealTimers())

async function choose(name: string) {
  // Months count from 0, so this is 10 March 2024. The time 15:30 shows that the result is rounded
  // to whole days.
  vi.setSystemTime(new Date(2024, 2, 10, 15, 30))
  const onDone = vi.fn()
  await mountScreen('Filter', Filter, { onDone })
  await page.getByRole('radio', { name }).click()
  return onDone
}

async function pick(label: string, day: string) {
  await button(label).first().click()
  await page.getByRole('dialog').getByLabelText(label).fill(day)
  await button('CONFIRM').click()
}

/**
 * Texts without a zone are read as local time. The end has no milliseconds, as in the filter's
 * result.
 */
const days = (start: string, end: string) => ({
  startDate: new Date(`${start}T00:00`),
  endDate: new Date(`${end}T23:59:59`),
})

test.each([
  ['TODAY', '2024-03-10', '2024-03-10', '10 Mar 24'],
  ['Last 7 Days', '2024-03-03', '2024-03-09', '03 Mar 24 - 09 Mar 24'],
  ['Last 30 Days', '2024-02-09', '2024-03-09', '09 Feb 24 - 09 Mar 24'],
])('%s runs from %s to %s', async (name, start, end, subTitle) => {
  const onDone = await choose(name)
  await button('CONTINUE').click()
  expect(onDone.mock.lastCall).toMatchObject([{ subTitle, ...days(start, end) }])
})

// The start is left at its default, 30 days before 10 March, which is 9 February in a leap year.
test('a range may be one day long', async () => {
  const onDone = await choose('Custom Range')
  await pick('End Date', '2024-02-09')
  await button('CONTINUE').click()
  expect(onDone.mock.lastCall).toMatchObject([
    { subTitle: '09 Feb - 09 Feb', ...days('2024-02-09', '2024-02-09') },
  ])
})

test('a start date after the end date is rejected', async () => {
  const onDone = await choose('Custom Range')
  await pick('End Date', '2024-03-01')
  await pick('Start Date', '2024-03-02')
  await button('CONTINUE').click()
  await expect.element(toast).toHaveTextContent('Start Date must be before End Date')
  expect(onDone).not.toHaveBeenCalled()
})
