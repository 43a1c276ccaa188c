/*
 * Types, pastes and touches in a real browser and reads the result from the cells. `Owner` holds
 * the code as a form would, so a change goes out through `onChangeCode` and comes back as `code`
 * before the cells show it.
 */
import { useState } from 'react'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { CodeCells } from './CodeCells'

function Owner() {
  const [code, setCode] = useState('')
  return <CodeCells label="Code" code={code} onChangeCode={setCode} />
}

const field = () => page.getByRole('textbox', { name: 'Code' })

/** The characters in the cells, from left to right. */
const cells = () =>
  [...document.querySelectorAll('[aria-hidden=true]')]
    .sort((one, other) => one.getBoundingClientRect().left - other.getBoundingClientRect().left)
    .map(cell => cell.textContent)

test('a code fills the cells from the left, also in a right-to-left layout', async () => {
  // `cells` sorts by the position on the screen, so a row mirrored by this layout would put '2' to
  // the left of '1'.
  document.dir = 'rtl'
  await render(<Owner />)
  await field().click()
  await userEvent.keyboard('12')
  await expect.poll(cells).toEqual(['1', '2', '', ''])
  await userEvent.keyboard('{Backspace}345')
  await expect.poll(cells).toEqual(['1', '3', '4', '5'])
  document.dir = ''
})

test('a code that is suggested by the phone or pasted fills all cells at once', async () => {
  await render(<Owner />)
  await expect.element(field()).toHaveAttribute('autocomplete', 'one-time-code')
  // Spaces go before the cut to four: ' 12 3456' becomes '123456' and then '1234'. Cut first, it
  // would leave only '12'.
  await field().fill(' 12 3456')
  await expect.poll(cells).toEqual(['1', '2', '3', '4'])
})

test('typing always goes on after the last character, wherever the driver touches the field', async () => {
  await render(<Owner />)
  await field().click()
  await userEvent.keyboard('12')
  await field().click({ position: { x: 5, y: 20 } })
  await userEvent.keyboard('3')
  await expect.poll(cells).toEqual(['1', '2', '3', ''])
  await userEvent.keyboard('{ArrowLeft}4')
  await expect.poll(cells).toEqual(['1', '2', '3', '4'])
})

// '12' is not full, so the caret goes behind it and '9' lands in the third cell. '1234' is
// selected on focus, so '9' replaces all of it.
test.for([
  { typed: '12', shown: ['1', '2', '9', ''] },
  { typed: '1234', shown: ['9', '', '', ''] },
])(
  'back in the field after $typed, typing continues an incomplete code but replaces a complete one',
  async ({ typed, shown }) => {
    await render(<Owner />)
    await field().fill(typed)
    field().element().blur()
    await field().click()
    // The field selects its text a moment after it got the focus.
    await new Promise(done => setTimeout(done))
    await userEvent.keyboard('9')
    await expect.poll(cells).toEqual(shown)
  },
)
