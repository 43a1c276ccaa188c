/*
 * Mounts the country screen afresh for each test and checks its search, its drawing of only a part
 * of the list, and its single result. The tests use the real country list, so the expected names
 * and codes depend on that data.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { NavigationService } from '#/core/navigation/NavigationService'
import { mountAlone } from '#/testing/mount'
import { SelectCountry } from './SelectCountry'

const onSelect = vi.fn()
const goBack = vi.spyOn(NavigationService, 'goBack')

const search = () => page.getByRole('searchbox', { name: 'Search here' })

/** The texts of the rows that are drawn. The button in the header has no text. */
const rows = () =>
  page
    .getByRole('button')
    .elements()
    .map(row => row.textContent)
    .filter(Boolean)

beforeEach(async () => {
  onSelect.mockClear()
  goBack.mockReset()
  await mountAlone(<SelectCountry route={{ params: { onSelect } }} />)
})

// Names match anywhere and in any case, so "IND" also finds the British Indian Ocean Territory.
// With the plus sign only codes containing "+44" match, while "44" also finds +244 and +1441. A
// space at the end is not trimmed, so "india " finds nothing.
test.for([
  ['IND', ['+246British Indian Ocean Territory', '+91India', '+62Indonesia']],
  ['+44', ['+44Guernsey', '+44Isle of Man', '+44Jersey', '+44United Kingdom']],
  ['44', ['+244Angola', '+1441Bermuda', '+44Guernsey', '+44Isle of Man', '+44Jersey', '+44United Kingdom']],
  ['india ', []],
] as const)('a search for "%s" finds %j', async ([text, found]) => {
  await search().fill(text)
  // The list follows the typed text with a delay, so the rows are polled.
  await expect.poll(rows).toEqual(found)
})

test('only the countries near the visible part are drawn, and each search scrolls back to the top', async () => {
  await expect.element(page.getByText('Afghanistan')).toBeVisible()
  expect(document.querySelectorAll('img').length).toBeLessThan(50)
  await search().fill('a')
  const last = () => page.getByRole('button').elements().at(-1)
  // Each turn scrolls to the last drawn row and waits until further rows are drawn below it.
  for (let turn = 0; turn < 3; turn++) {
    last()?.scrollIntoView()
    await expect.poll(() => (last()?.getBoundingClientRect().top ?? 0) > 800).toBe(true)
  }
  await search().fill('an')
  await expect.element(page.getByText('Afghanistan')).toBeInViewport()
})

test('two quick presses choose one country', async () => {
  for (const name of ['Albania', 'Algeria']) {
    const row = page.getByRole('button', { name }).element() as HTMLElement
    // Clicked directly, with no wait between the two rows, so the second click can come before the
    // screen has closed.
    row.click()
  }
  expect(onSelect).toHaveBeenCalledTimes(1)
  expect(onSelect.mock.lastCall?.[0]).toMatchObject({ shortName: 'AL', code: '+355', currency: 'ALL' })
  expect(goBack).toHaveBeenCalledTimes(1)
})
