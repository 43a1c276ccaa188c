import { afterEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { hasUnsaved } from './unsaved'

afterEach(() => document.body.replaceChildren())

/** Opens a screen with a field, and fills it as the application itself would do. */
function openField(html: string, value = ''): HTMLInputElement {
  document.body.innerHTML = html
  const field = document.body.firstElementChild as HTMLInputElement
  if (value) field.value = value
  return field
}

test.each(['<input>', '<textarea></textarea>'])(
  'a text typed into %s is unsaved while it stands there',
  async html => {
    const field = openField(html, 'His name')
    expect(hasUnsaved()).toBe(false)
    await userEvent.type(field, 's')
    expect(hasUnsaved()).toBe(true)
    field.value = ''
    expect(hasUnsaved()).toBe(false)
    await userEvent.type(field, 's')
    field.remove()
    expect(hasUnsaved()).toBe(false)
  },
)

test('a switch that he has pressed is no text', async () => {
  await userEvent.click(openField('<input type=checkbox>'))
  expect(hasUnsaved()).toBe(false)
})
