import { I18nManager, TextInput } from 'react-native'
import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'

test('letters are never so small that an iPhone enlarges the page for them', async () => {
  await render(
    <>
      <TextInput aria-label="small" style={{ fontSize: 13 }} />
      <TextInput aria-label="plain" />
      <TextInput aria-label="large" style={[{ fontSize: 13 }, { fontSize: 20 }]} />
    </>,
  )
  const sizes = page
    .getByRole('textbox')
    .elements()
    .map(field => getComputedStyle(field).fontSize)
  expect(sizes).toEqual(['16px', '16px', '20px'])
})

test('from right to left an empty field already runs as its first letter will', async () => {
  vi.spyOn(I18nManager, 'isRTL', 'get').mockReturnValue(true)
  await render(
    ['', 'عادة', 'Ada'].map(value => <TextInput key={value} value={value} placeholder="الاسم *" />),
  )
  const fields = page.getByRole('textbox').elements()
  expect(fields.map(field => getComputedStyle(field).direction)).toEqual(['rtl', 'rtl', 'ltr'])
})

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

test.each([
  ['', '2'],
  ['7', '572'],
])('a text is selected for the next letter, unless "%s" was typed at once', async (early, expected) => {
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  await render(<TextInput aria-label="Amount" defaultValue="5" selectTextOnFocus />)
  const field = page.getByRole('textbox')
  const element = field.element() as HTMLInputElement
  element.focus()
  element.setSelectionRange(1, 1)
  if (early) await userEvent.keyboard(early)
  vi.runAllTimers()
  await userEvent.keyboard('2')
  await expect.element(field).toHaveValue(expected)
})

test('what is typed right after a tap takes the place of the text, however busy the phone is', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  await render(<TextInput aria-label="Amount" defaultValue="5" selectTextOnFocus />)
  const field = page.getByRole('textbox')
  await field.click()
  await userEvent.keyboard('2')
  vi.runAllTimers()
  await userEvent.keyboard('3')
  await expect.element(field).toHaveValue('23')
})
