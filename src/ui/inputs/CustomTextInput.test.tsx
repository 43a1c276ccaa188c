/*
 * Uses the text fields in a real browser as a driver would, with keys, touches and pasted texts.
 * `Owner` acts as a form: it hands each text that the field lets through to `heard` and gives it
 * back as `value`. So a test can compare what the field shows with what the form gets, which
 * differ for commas and dial codes. Other tests render the field directly and pass the props
 * themselves.
 */
import { useState } from 'react'
import type { TextInput } from 'react-native'
import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { getCountryList } from '#/config/look/countries'
import { AlertDialog } from '#/ui/dialogs/AlertDialog'
import { CustomTextInput, type TextFieldProps } from './CustomTextInput'
import { EditTextInput } from './EditTextInput'
import { countryField } from './useDialCode'

const heard = vi.fn()

/** A field whose value is kept outside, as in all forms. */
function Owner({ value: first = '', ...props }: TextFieldProps) {
  const [value, setValue] = useState(first)
  const keep = (text: string) => {
    heard(text)
    setValue(text)
  }
  return <CustomTextInput label="Field" {...props} value={value} onChangeText={keep} />
}

const field = () => page.getByRole('textbox', { name: 'Field' })

// `heard` is shared by the whole module, so calls left from one test would break the check in
// another that nothing was heard. The spied getters of `EditionConfig` must also be real again for
// the next test.
afterEach(() => {
  heard.mockClear()
  vi.restoreAllMocks()
})

test.for([
  { inputType: 'numeric', value: '1.5', typed: '.' },
  { inputType: 'email-address', value: 'ada@home.org', typed: ' ' },
] as const)('$inputType: a refused "$typed" leaves the text as it was', async ({ typed, ...props }) => {
  await render(<Owner {...props} />)
  await field().click()
  await userEvent.keyboard(`{End}${typed}`)
  await expect.element(field()).toHaveValue(props.value)
  expect(heard).not.toHaveBeenCalled()

  // The field still works after the refusal, and the next character goes behind the old text:
  // '1.5' becomes '1.57'.
  await userEvent.keyboard('7')
  await expect.element(field()).toHaveValue(`${props.value}7`)
})

test('a comma stays in the field as typed, and the form gets the plain number', async () => {
  await render(<Owner inputType="numeric" maxLength={4} />)
  await field().click()
  await userEvent.keyboard('3,55')
  await expect.element(field()).toHaveValue('3,55')
  expect(heard).toHaveBeenLastCalledWith('3.55')
  // With three digits behind it, the comma separates thousands: '3,55' is 3.55, but '3,123' is
  // 3123. The limit of four counts the plain number, so the field may show five characters here.
  await userEvent.keyboard('{Backspace}{Backspace}{Backspace},123')
  await expect.element(field()).toHaveValue('3,123')
  expect(heard).toHaveBeenLastCalledWith('3123')
})

const unitedStates = getCountryList().find(({ shortName }) => shortName === 'US')

function PhoneField() {
  const [country, setCountry] = useState(unitedStates)
  return (
    <>
      <Owner inputType="phone-pad" {...countryField(country, setCountry)} />
      <input aria-label="Next" />
    </>
  )
}

const dialCode = (code: string) => page.getByRole('button', { name: `Select Country / Region ${code}` })

async function pasteNumber(text: string) {
  await render(<PhoneField />)
  await field().fill(text)
}

test('a number that is pasted with its dial code chooses its country, and the code does not stay in it', async () => {
  await pasteNumber('+91 98765 43210')
  await expect.element(dialCode('+91')).toBeVisible()
  expect(heard).toHaveBeenLastCalledWith('9876543210')
  // The form has the number without its code at once; the field itself is checked after the driver
  // has left it.
  await page.getByRole('textbox', { name: 'Next' }).click()
  await expect.element(field()).toHaveValue('9876543210')
  // Now it is a number of India, whatever else he types.
  await field().fill('98765')
  await expect.element(dialCode('+91')).toBeVisible()
})

test('a dial code may also be typed before a number, and with it goes its country', async () => {
  await pasteNumber('9876543210')
  await userEvent.keyboard('{Home}+91')
  await expect.element(dialCode('+91')).toBeVisible()
  expect(heard).toHaveBeenLastCalledWith('9876543210')
  // The three presses delete '1', '9' and '+', so the dial code must still be in the text while
  // the driver is in the field. Without it, the country from before, +1, comes back.
  await userEvent.keyboard('{Backspace}{Backspace}{Backspace}')
  await expect.element(dialCode('+1')).toBeVisible()
  expect(heard).toHaveBeenLastCalledWith('9876543210')
})

test('where the country is fixed, a number of another one stays whole, so that the form refuses it', async () => {
  vi.spyOn(EditionConfig, 'disabledCountrySelection', 'get').mockReturnValue(true)
  // The country stays +1, so '+91' is not its dial code and only the spaces go. The number below
  // begins with the country's own code and loses it.
  await pasteNumber('+91 98765 43210')
  expect(heard).toHaveBeenLastCalledWith('+919876543210')
  await field().fill('+1 202 555 0188')
  expect(heard).toHaveBeenLastCalledWith('2025550188')
  await expect.element(dialCode('+1')).toBeVisible()
})

test('if the form clears a field, its label shows in it again', async () => {
  const { rerender } = await render(<CustomTextInput label="Amount" disabledFloating value="" />)
  const amount = page.getByPlaceholder('Amount')
  await amount.fill('12')
  // No handler is passed, so the test plays the form: it hands the typed text back as `value`,
  // lets the driver leave the field and then clears it from outside.
  await rerender(<CustomTextInput label="Amount" disabledFloating value="12" />)
  await userEvent.tab()
  await rerender(<CustomTextInput label="Amount" disabledFloating value="" />)
  await expect.element(amount).toBeVisible()
})

test('without a `value` the field keeps its text itself', async () => {
  await render(<CustomTextInput label="Field" inputType="numeric" />)
  await field().fill('12')
  await userEvent.keyboard('x')
  await expect.element(field()).toHaveValue('12')
})

test('the older field cuts a number at the first letter', async () => {
  const onChangeText = vi.fn()
  await render(<EditTextInput label="Field" hasCountry inputType="phone-pad" onChangeText={onChangeText} />)
  // The digits behind the letter go too: the result is '98' and not '9876'.
  await field().fill('98x76')
  expect(onChangeText).toHaveBeenCalledWith('98')
})

test('a field with several lines is high enough to show them all', async () => {
  await render(<Owner multiline value={'1 Harbour Street\nthe second door\non the left'} />)
  await expect.element(field()).toBeVisible()
  // If the text were higher than the field, `scrollHeight` would exceed `clientHeight` and a part
  // of it would be hidden.
  const { scrollHeight, clientHeight } = field().element()
  expect(scrollHeight).toBeLessThanOrEqual(clientHeight)
})

test('screen readers say the error together with its field', async () => {
  const { rerender } = await render(<CustomTextInput label="Field" />)
  await expect.element(field()).toBeValid()
  await rerender(<CustomTextInput label="Field" error="Please enter a number" />)
  await expect.element(field()).toBeInvalid()
  await expect.element(field()).toHaveAccessibleDescription('Please enter a number')
})

test('a field that is not editable shows its value as a text to press', async () => {
  const pick = vi.fn()
  const { rerender } = await render(
    <CustomTextInput label="Gender" isOptional={false} editable={false} onPress={pick} />,
  )
  await page.getByRole('button', { name: 'Gender', exact: true }).click()
  await expect.element(page.getByText('Gender', { exact: true })).toBeVisible()
  await rerender(
    <CustomTextInput label="Gender" isOptional={false} editable={false} value="Male" onPress={pick} />,
  )
  await page.getByRole('button', { name: 'Gender, Male' }).click()
  // The star of a required field comes with the value: while there was none, the text was exactly
  // 'Gender'.
  await expect.element(page.getByText('Gender *')).toBeVisible()
  expect(pick).toHaveBeenCalledTimes(2)
  expect(page.getByRole('textbox').elements()).toHaveLength(0)
})

test.for([
  { fixed: false, editable: true, opens: 1 },
  { fixed: true, editable: true, opens: 0 },
  { fixed: false, editable: false, opens: 0 },
])('country fixed by the edition $fixed, editable $editable', async ({ fixed, editable, opens }) => {
  vi.spyOn(EditionConfig, 'disabledCountrySelection', 'get').mockReturnValue(fixed)
  const onClickCountry = vi.fn()
  await render(
    <CustomTextInput label="Phone" hasCountry editable={editable} onClickCountry={onClickCountry} />,
  )
  // The element's own click is used because the locator's click waits for a button to be enabled,
  // and would time out on a disabled one instead of showing that nothing opens.
  const block = page.getByRole('button', { name: 'Select Country / Region' })
  ;(block.element() as HTMLElement).click()
  expect(onClickCountry).toHaveBeenCalledTimes(opens)
})

test('`onRef` is called once with the field, when it is mounted', async () => {
  const onRef = vi.fn<(field: TextInput) => void>()
  const { rerender } = await render(<CustomTextInput label="Field" onRef={onRef} />)
  await rerender(<CustomTextInput label="Field" onRef={onRef} value="a" />)
  expect(onRef).toHaveBeenCalledTimes(1)
  onRef.mock.calls[0]?.[0].focus()
  await expect.element(field()).toHaveFocus()
})

test('typing continues a text after an interruption, but replaces it if the driver had left the field', async () => {
  await render(
    <>
      <AlertDialog onRef={AlertDialog.register} />
      <CustomTextInput label="Reason" />
      <CustomTextInput label="Amount" />
    </>,
  )
  const reason = page.getByRole('textbox', { name: 'Reason' })
  await reason.click()
  await userEvent.keyboard('Flat')
  // The dialog takes the focus while the text is unfinished. When it closes, the focus returns and
  // the caret must be behind 'Flat', with nothing selected.
  AlertDialog.show({ title: 'A toll?' })
  await expect.element(page.getByRole('dialog')).toBeVisible()
  AlertDialog.hide()
  await expect.element(reason).toHaveFocus()
  await userEvent.keyboard(' tyre')
  await expect.element(reason).toHaveValue('Flat tyre')

  // Imitates a switch to another window: the field loses the focus while the page has none itself.
  // The spy is removed before the next click, which happens in a page with focus again.
  const pageFocus = vi.spyOn(document, 'hasFocus').mockReturnValue(false)
  ;(reason.element() as HTMLInputElement).blur()
  pageFocus.mockRestore()
  await reason.click()
  await userEvent.keyboard('s')
  await expect.element(reason).toHaveValue('Flat tyres')

  // This time the driver goes to another field himself, so on his return 'Fuel' replaces 'Flat
  // tyres'.
  await page.getByRole('textbox', { name: 'Amount' }).click()
  await reason.click()
  await userEvent.keyboard('Fuel')
  await expect.element(reason).toHaveValue('Fuel')
})

test('in a field with several lines, typing always continues the text', async () => {
  const onChangeText = vi.fn()
  await render(<CustomTextInput multiline label="Review" value="He was" onChangeText={onChangeText} />)
  await page.getByRole('textbox', { name: 'Review' }).click()
  await userEvent.keyboard('!')
  expect(onChangeText).toHaveBeenCalledWith('He was!')
})
