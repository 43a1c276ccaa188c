import { useState } from 'react'
import { I18nManager, TextInput } from 'react-native'
import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { sendToBrowser } from './testing/sendToBrowser'

test('the letters are always large enough that an iPhone does not enlarge the page', async () => {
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

test('in a right-to-left language an empty field already runs from right to left', async () => {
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
])(
  'the text is selected, so that typing replaces it, unless "%s" was typed first',
  async (early, expected) => {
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
  },
)

test('what the driver types right after a tap replaces the text, however busy the phone is', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  await render(<TextInput aria-label="Amount" defaultValue="5" selectTextOnFocus />)
  const field = page.getByRole('textbox')
  await field.click()
  await userEvent.keyboard('2')
  vi.runAllTimers()
  await userEvent.keyboard('3')
  await expect.element(field).toHaveValue('23')
})

test('the Enter key counts, although the keyboard still underlines the last word', async () => {
  const submit = vi.fn()
  function Field() {
    const [text, setText] = useState('')
    const send = () => {
      submit(text)
      setText('')
    }
    return <TextInput aria-label="Message" value={text} onChangeText={setText} onSubmitEditing={send} />
  }
  await render(<Field />)
  const field = page.getByRole('textbox')
  await field.click()
  await sendToBrowser('Input.imeSetComposition', {
    text: 'Two minutes',
    selectionStart: 11,
    selectionEnd: 11,
  })
  await expect.element(field).toHaveValue('Two minutes')
  await userEvent.keyboard('{Enter}')
  expect(submit).toHaveBeenCalledExactlyOnceWith('Two minutes')
  await expect.element(field).not.toHaveFocus()
  await expect.element(field).toHaveValue('')
})
