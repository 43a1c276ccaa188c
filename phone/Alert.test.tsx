/*
 * Opens alerts in a real browser and checks how they answer to keys, touches and their buttons.
 * `alert` is a locator that looks for the open alert at each use, so it serves all tests, provided
 * that no alert is left over from the one before. Escape plays the back button of a phone.
 */
import { Alert, BackHandler, Modal, TextInput } from 'react-native'
import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'

const alert = page.getByRole('alertdialog')

afterEach(() => {
  // The last test leaves its alert open, and a failed one may do so too.
  for (const dialog of document.querySelectorAll('dialog')) dialog.remove()
})

test('an alert shows its texts, and only its button closes it', async () => {
  const onPress = vi.fn()
  // Stands for the screen below, which would handle the back button itself. It must hear nothing
  // while the alert is open, and the Escape after the closing shows that it was listening.
  const screenBack = vi.fn(() => true)
  const subscription = BackHandler.addEventListener('hardwareBackPress', screenBack)
  Alert.alert('Unexpected error', 'Line one\n\nLine two', [{ text: 'Close', onPress }])
  await expect.element(alert).toHaveAccessibleName('Unexpected error')
  // The empty line between the two texts counts as a single space here.
  await expect.element(alert).toHaveAccessibleDescription('Line one Line two')

  // Browsers close a dialog at the second Escape, even if the page prevents it. The alert must then open again.
  await userEvent.keyboard('{Escape}{Escape}{Escape}')
  await userEvent.click(document.documentElement, { position: { x: 5, y: 5 } })
  await expect.element(alert).toBeVisible()
  expect(screenBack).not.toHaveBeenCalled()

  await alert.getByRole('button', { name: 'Close' }).click()
  expect(onPress).toHaveBeenCalledTimes(1)
  await expect.element(alert).not.toBeInTheDocument()
  await userEvent.keyboard('{Escape}')
  expect(screenBack).toHaveBeenCalledTimes(1)
  subscription.remove()
})

test('a cancelable alert is also closed by the back button and by a touch outside', async () => {
  const onDismiss = vi.fn()
  const show = () => Alert.alert('Title', undefined, undefined, { cancelable: true, onDismiss })
  show()
  await expect.element(alert.getByRole('button', { name: 'OK' })).toBeVisible()
  await userEvent.keyboard('{Escape}')
  await expect.element(alert).not.toBeInTheDocument()
  show()
  // This point is within the alert, near its corner, and must not count as outside.
  await userEvent.click(alert, { position: { x: 20, y: 10 } })
  await expect.element(alert).toBeVisible()
  await userEvent.click(document.documentElement, { position: { x: 5, y: 5 } })
  await expect.element(alert).not.toBeInTheDocument()
  // Once for Escape and once for the touch outside.
  expect(onDismiss).toHaveBeenCalledTimes(2)
})

test('an alert is above an open modal, and gets all key presses', async () => {
  await render(
    <Modal>
      <TextInput aria-label="Name" />
    </Modal>,
  )
  await page.getByRole('textbox', { name: 'Name' }).click()
  const pressed: string[] = []
  Alert.alert('First', '', [{ text: 'One', onPress: () => pressed.push('one') }])
  Alert.alert('Second', '', [
    { text: 'No', onPress: () => pressed.push('no') },
    { text: 'Yes', onPress: () => pressed.push('yes') },
  ])
  // The second alert is on top and its first button has the focus, so Tab leads from No to Yes.
  // The next Enter then meets One in the first alert, hence 'yes' before 'one'.
  await userEvent.keyboard('{Tab}{Enter}')
  await userEvent.keyboard('{Enter}')
  expect(pressed).toEqual(['yes', 'one'])
  await expect.element(page.getByRole('textbox', { name: 'Name' })).toHaveFocus()
})

test('a long text begins at its beginning, and the button stays in sight', async () => {
  Alert.alert('Title', 'Line\n'.repeat(100))
  // A browser may scroll to a focused button, and the heading would then be out of sight.
  await expect.element(alert.getByRole('heading')).toBeInViewport()
  await expect.element(alert.getByRole('button')).toBeInViewport()
})
