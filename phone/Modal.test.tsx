/*
 * Checks two things that depend on how modals are created and closed: which one lies on top, and
 * who may have the focus during a fade.
 */
import { Modal, StyleSheet, View } from 'react-native'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'

const modals = (...open: string[]) =>
  ['Hint', 'Notice'].map(name => (
    <Modal key={name} visible={open.includes(name)} transparent aria-label={name}>
      <View style={StyleSheet.absoluteFill} />
    </Modal>
  ))

/**
 * Asks the page what a finger near the corner would hit, and names the modal around it.
 */
const touched = () => document.elementFromPoint(5, 5)?.closest('[aria-label]')?.ariaLabel

test('the modal that has opened last is on top, whatever the order in the code', async () => {
  const { rerender } = await render(modals())
  // "Hint" comes first in the code, so the first pair opens against that order and the second
  // along with it.
  for (const [first, last] of [
    ['Notice', 'Hint'],
    ['Hint', 'Notice'],
  ] as const) {
    await rerender(modals(first))
    await rerender(modals(first, last))
    await expect.element(page.getByRole('dialog')).toHaveAccessibleName(last)
    await expect.poll(touched).toBe(last)
    await rerender(modals())
  }
})

test('while a modal fades out, a field below it can already have the focus', async () => {
  const screen = (visible: boolean) => (
    <>
      <input aria-label="Below" />
      <Modal visible={visible} animationType="fade">
        <button type="button">Inside</button>
      </Modal>
    </>
  )
  const { rerender } = await render(screen(true))
  // The modal must hold the focus first, or the test would not show that it lets go.
  await expect.element(page.getByRole('button', { name: 'Inside' })).toHaveFocus()
  await rerender(screen(false))
  const field = page.getByLabelText('Below').element() as HTMLElement
  // Nothing waits for the fade to end, so the modal is still in the page here.
  field.focus()
  expect(document.activeElement).toBe(field)
})
