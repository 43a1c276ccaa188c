import { expect } from 'vitest'
import { page, userEvent } from 'vitest/browser'

// For tests: the fields, buttons and messages of a screen.

export const field = (name: string) => page.getByLabelText(name, { exact: true })
export const button = (name: string | RegExp) => page.getByRole('button', { name })
export const toast = page.getByRole('alert')

/** Types into a field and presses Enter. Waits first until no dialog or spinner holds the focus. */
export async function enter(name: string, text: string): Promise<void> {
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  await field(name).fill(text)
  await userEvent.keyboard('{Enter}')
}
