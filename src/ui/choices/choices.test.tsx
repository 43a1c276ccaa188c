/*
 * Checks in a browser what a driver can choose in `RadioGroup` and `SingleSelectSheet`, and which
 * record the caller then gets. The tests find options by role and compare records by content or by
 * identity, depending on what matters. They share the application's store and one `onSubmitClick`
 * mock, so hooks reset both between tests.
 */
import { View } from 'react-native'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { setSessionField, store } from '#/core/store/store'
import { Snackbar } from '#/ui/dialogs/Snackbar'
import { RadioGroup } from './RadioGroup'
import { SingleSelectSheet } from './SingleSelectSheet'

const radio = (name: string) => page.getByRole('radio', { name })
/**
 * Reads the page once without waiting, so a test polls it where a new rendering may still be under
 * way. An empty list means that no option is checked.
 */
const chosen = () =>
  page
    .getByRole('radio', { checked: true })
    .elements()
    .map(option => option.textContent)

const savings = { id: 1, name: 'Savings' }
const chequings = { id: 2, name: 'Chequings' }
const accounts = [savings, chequings]

afterEach(() => store.dispatch(setSessionField('secondary_company_currency', undefined)))

test("a radio group keeps the driver's choice until `selected` changes", async () => {
  const onItemSelected = vi.fn()
  const group = (selected?: typeof savings) => (
    <RadioGroup items={accounts} itemKey="name" selected={selected} onItemSelected={onItemSelected} />
  )
  const { rerender } = await render(group())
  expect(chosen()).toEqual([])
  await radio('Savings').click()
  // A press on the option that is already chosen is reported again.
  await radio('Savings').click()
  expect(onItemSelected.mock.calls).toEqual([[savings], [savings]])

  await rerender(group({ ...chequings }))
  await expect.poll(chosen).toEqual(['Chequings'])
  await radio('Savings').click()
  // Another copy with equal content is no change of `selected`, so the press on Savings outlasts
  // this rendering.
  await rerender(group({ ...chequings }))
  expect(chosen()).toEqual(['Savings'])
})

// The click goes straight to the element, because the locator's own `click` would wait for the
// disabled option to become enabled.
test('a disabled radio group ignores presses', async () => {
  await render(<RadioGroup items={['Male', 'Female']} selected="Male" disabled />)
  ;(radio('Female').element() as HTMLElement).click()
  expect(chosen()).toEqual(['Male'])
})

const onSubmitClick = vi.fn()
/**
 * `Snackbar` is mounted too, since `Snackbar.show` shows nothing without it.
 */
const sheet = (preSelectedItem?: typeof savings, data: object[] = accounts) => (
  <View>
    <SingleSelectSheet
      title="Select account"
      data={data as (typeof savings)[]}
      keyName="id"
      value="name"
      preSelectedItem={preSelectedItem}
      onSubmitClick={onSubmitClick}
    />
    <Snackbar />
  </View>
)
const submit = () => page.getByRole('button', { name: 'SUBMIT' }).click()

beforeEach(() => {
  onSubmitClick.mockClear()
})

test('a sheet hands over the record pressed last, or the preselected one', async () => {
  // A copy that is not in `accounts`: `toBe` then proves that the sheet returns the preselected
  // object itself, not the equal row of its data.
  const first = { ...chequings }
  const { unmount } = await render(sheet(first))
  expect(chosen()).toEqual(['Chequings'])
  await submit()
  expect(onSubmitClick.mock.lastCall?.[0]).toBe(first)
  await unmount()

  await render(sheet(first))
  await radio('Savings').click()
  expect(chosen()).toEqual(['Savings'])
  await submit()
  expect(onSubmitClick.mock.lastCall?.[0]).toBe(savings)
})

test('a sheet asks for a choice if none was made', async () => {
  await render(sheet())
  await submit()
  await expect.element(page.getByRole('alert')).toHaveTextContent('Please select an item')
  expect(onSubmitClick).not.toHaveBeenCalled()
})

test('fares show beside the names if the company has a second currency', async () => {
  const rides = [
    { id: 1, name: 'Sedan', totalFare: 10 },
    { id: 2, name: 'Van', totalFare: 0 },
  ]
  const { unmount } = await render(sheet(undefined, rides))
  await expect.element(radio('Sedan')).toHaveTextContent(/^Sedan$/)
  await unmount()

  // With a rate of 2, Sedan's fare of 10 reads "USD 20". Van's fare is 0, so its name stands
  // alone.
  const currency = { currency_code: 'usd', currency_exchange_rate: 2 }
  store.dispatch(setSessionField('secondary_company_currency', currency))
  await render(sheet(undefined, rides))
  await expect.element(radio('Sedan')).toHaveTextContent(/^Sedan USD 20$/)
  await expect.element(radio('Van')).toHaveTextContent(/^Van$/)
})
