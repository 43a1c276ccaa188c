/*
 * Opens the list screen alone and checks what it hands to `onSelect` and whether it goes back.
 * `open` fills in a title and the spy, and `press` clicks a text and then moves the fake clock on.
 * The cases cover single and multiple choice, the typed answer for "Other", refused confirmations
 * and an empty list.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { mountAlone } from '#/testing/mount'
import { MultiSelectList } from './MultiSelectList'

/**
 * One value is a number on purpose: results and preselected values are texts, so 3 must match "3".
 */
const list = [
  { value: '7', label: 'Child seat' },
  { value: 3, label: 'Ramp' },
  { value: '-1', label: 'Other' },
]
const onSelect = vi.fn()
const goBack = vi.spyOn(NavigationService, 'goBack')

/**
 * The given params come last, so a test can override the title or the spy.
 */
const open = (params: RouteParams['MultiSelectList']) =>
  mountAlone(<MultiSelectList route={{ params: { title: 'Extras', onSelect, ...params } }} />)

/** Presses the entry or button with this text, and waits until the next press is accepted. */
async function press(name: string) {
  await page.getByText(name, { exact: true }).click()
  // The timers are fake, so the wait between two presses passes only when it is advanced here.
  await vi.advanceTimersByTimeAsync(2000)
}

beforeEach(() => {
  // Only these two timers are replaced; the rest of the clock stays real.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onSelect.mockClear()
  goBack.mockReset()
})
afterEach(() => vi.useRealTimers())

// The value keeps the order in which entries were pressed, while the labels follow the order of
// the list. Pressing "Ramp" twice with "3,7" chosen first leaves "7" and then appends, which gives
// "7,3", yet the labels stay "Child seat", "Ramp".
test.for([
  { single: true, value: undefined, presses: ['Ramp'], result: { value: '3', label: ['Ramp'] } },
  { single: true, value: '7', presses: ['Child seat'], result: { value: '7', label: ['Child seat'] } },
  { single: false, value: '3,7', presses: [], result: { value: '3,7', label: ['Child seat', 'Ramp'] } },
  {
    single: false,
    value: '',
    presses: ['Ramp', 'Child seat'],
    result: { value: '3,7', label: ['Child seat', 'Ramp'] },
  },
  {
    single: false,
    value: '3,7',
    presses: ['Ramp', 'Ramp'],
    result: { value: '7,3', label: ['Child seat', 'Ramp'] },
  },
  { single: false, value: '3', presses: ['Other'], result: { value: '3,-1', label: ['Ramp', 'Other'] } },
])('single $single, $value chosen, $presses pressed', async ({ single, value, presses, result }) => {
  await open({ list, single, value })
  for (const name of presses) await press(name)
  await press('DONE')
  // The second press must change nothing: `onSelect` and `goBack` are each expected once.
  await press('DONE')
  expect(onSelect.mock.calls).toEqual([[result]])
  expect(goBack).toHaveBeenCalledTimes(1)
})

test('in a list for a single choice the driver must press an entry, even if one was chosen before', async () => {
  await open({ list, single: true, value: '7' })
  await expect.element(page.getByRole('radio', { name: 'Child seat' })).toBeChecked()
  await press('DONE')
  expect(onSelect).not.toHaveBeenCalled()
  expect(goBack).not.toHaveBeenCalled()
  await expect.element(page.getByRole('alert')).toHaveTextContent('Please select atleast on option')
})

// `single` is left out here, so the list takes several choices, and pressing "Ramp" removes the
// only one.
test('if the driver has cleared all entries, DONE does nothing', async () => {
  await open({ list, value: '3' })
  await press('Ramp')
  await press('DONE')
  expect(onSelect).not.toHaveBeenCalled()
  expect(goBack).not.toHaveBeenCalled()
  expect(page.getByRole('alert').elements()).toHaveLength(0)
})

test('in a list for a single choice the driver can choose "Other" and type an answer', async () => {
  await open({ list, single: true })
  await press('Other')
  const words = page.getByRole('textbox', { name: 'Specify here' })
  // Spaces alone do not count as an answer.
  await words.fill('  ')
  await press('DONE')
  await expect.element(page.getByRole('alert')).toHaveTextContent('Please specify other')

  // Another entry replaces "Other", so the text field must disappear.
  await press('Ramp')
  expect(words.elements()).toHaveLength(0)
  await press('Other')
  await words.fill(' Roof box ')
  await press('DONE')
  // The answer is handed over exactly as typed, with its outer spaces, as both value and label.
  expect(onSelect.mock.calls).toEqual([[{ value: ' Roof box ', label: [' Roof box '] }]])
})

test('an empty list says so', async () => {
  await open({})
  await expect.element(page.getByText('No data found')).toBeVisible()
  await expect.element(page.getByRole('button', { name: 'DONE' })).toBeVisible()
})
