import { useState } from 'react'
import { BackHandler, Text } from 'react-native'
import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { HURRY } from '#/platform/taps'
import { contrast } from '#/testing/contrast'
import { WHOLLY } from '#/testing/wholly'
import { AlertDialog } from './AlertDialog'
import { BottomAlertDialog } from './BottomAlertDialog'
import { ProgressDialog } from './ProgressDialog'

const dialog = page.getByRole('dialog')
const button = (name: string) => page.getByRole('button', { name })
const tap = (name: string) => (button(name).element() as HTMLElement).click()
const touchOutside = () =>
  document.elementFromPoint(5, 5)?.dispatchEvent(new MouseEvent('click', { bubbles: true }))

/** A screen with a dialog of its own. */
function Host() {
  const [visible, setVisible] = useState(false)
  return (
    <>
      <Text role="button" onPress={() => setVisible(true)}>
        Open
      </Text>
      <AlertDialog visible={visible} cancelable title="Rate" onTouchOutside={() => setVisible(false)} />
    </>
  )
}

const mountDialogs = () =>
  render(
    <>
      <ProgressDialog onRef={ProgressDialog.register} />
      <AlertDialog onRef={AlertDialog.register} />
      <BottomAlertDialog onRef={BottomAlertDialog.register} />
    </>,
  )

afterEach(() => {
  vi.useRealTimers()
})

test.for([AlertDialog, BottomAlertDialog])('a question is never replaced before its answer', async Dialog => {
  await mountDialogs()
  const onClosed = vi.fn()
  const sure = { message: 'Sure?', negativeButton: { title: 'D', onPress: () => Dialog.hide() } }
  Dialog.show({
    title: 'One',
    message: 'First',
    cancelable: true,
    onClosed,
    negativeButton: {
      title: 'A',
      onPress() {
        Dialog.hide()
        Dialog.show(sure)
      },
    },
  })
  const takeBack = Dialog.show({ message: 'Second' })
  Dialog.show({ message: 'Third', negativeButton: { title: 'C' } })
  await expect.element(dialog).toHaveAccessibleName('One')
  takeBack()
  expect(onClosed).not.toHaveBeenCalled()

  // What an answer leads to comes before the questions that wait.
  await button('A').click()
  await expect.element(dialog).toHaveAccessibleName('Sure?')
  expect(onClosed).toHaveBeenCalledTimes(1)
  await button('D').click()
  await expect.element(dialog).toHaveAccessibleName('Third')
  expect(page.getByRole('heading').elements()).toHaveLength(0)

  // Nothing of the first is left: this one cannot be cancelled.
  await userEvent.keyboard('{Escape}')
  touchOutside()
  await expect.element(page.getByText('Third')).toBeVisible()
  Dialog.hide()
  await expect.element(dialog).not.toBeInTheDocument()
})

test('the positive button rests for two seconds, and in the next question until a hurried press is over', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  await mountDialogs()
  const [erase, confirm] = [vi.fn(), vi.fn()]
  AlertDialog.show({ message: 'Erase?', positiveButton: { title: 'Yes', onPress: erase } })
  await button('Yes').click()
  vi.advanceTimersByTime(1999)
  tap('Yes')
  expect(erase).toHaveBeenCalledTimes(1)

  vi.advanceTimersByTime(1)
  erase.mockImplementation(() => {
    AlertDialog.hide()
    AlertDialog.show({ message: 'Sure?', positiveButton: { title: 'Yes', onPress: confirm } })
  })
  await button('Yes').click()
  await expect.element(dialog).toHaveAccessibleName('Sure?')
  vi.advanceTimersByTime(HURRY - 1)
  tap('Yes')
  expect(confirm).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1)
  await button('Yes').click()
  expect([erase, confirm].map(press => press.mock.calls.length)).toEqual([2, 1])
})

test.for([
  { cancelable: true, leave: 'back' },
  { cancelable: true, leave: 'outside' },
  { cancelable: false, leave: 'back' },
  { cancelable: false, leave: 'outside' },
])('$leave, cancelable $cancelable: the host hears of it', async ({ cancelable, leave }) => {
  const onTouchOutside = vi.fn()
  const onDismiss = vi.fn()
  await render(
    <AlertDialog visible message="Low fuel" {...{ cancelable, onTouchOutside, onDismiss }}>
      <Text>Extra</Text>
    </AlertDialog>,
  )
  await expect.element(page.getByText('Extra')).toBeVisible()
  if (leave === 'back') await userEvent.keyboard('{Escape}')
  else touchOutside()
  expect(onTouchOutside).toHaveBeenCalledTimes(1)
  if (cancelable) {
    await expect.element(dialog).not.toBeInTheDocument()
    await expect.poll(() => onDismiss).toHaveBeenCalledTimes(1)
  } else {
    await expect.element(dialog).toBeVisible()
  }
})

test('a host can ask again after the driver has closed its dialog', async () => {
  await render(<Host />)
  for (let time = 0; time < 2; time++) {
    tap('Open')
    await expect.element(dialog).toBeVisible()
    await userEvent.keyboard('{Escape}')
    await expect.element(dialog).not.toBeInTheDocument()
  }
})

test('a long message scrolls and leaves the buttons on the screen', async () => {
  await mountDialogs()
  AlertDialog.show({ title: 'Terms', message: 'word '.repeat(2000), positiveButton: { title: 'OKAY' } })
  await expect.element(button('OKAY')).toBeInViewport(WHOLLY)
  await expect.element(page.getByRole('heading', { name: 'Terms' })).toBeInViewport(WHOLLY)
})

test('the latest dialog lies on top and alone answers the back button', async () => {
  await mountDialogs()
  BottomAlertDialog.show({ title: 'Below', cancelable: true })
  await expect.element(page.getByText('Below')).toBeVisible()
  // Mounted before the bottom dialog, shown after it.
  AlertDialog.show({ title: 'Above', cancelable: true })
  await expect.element(dialog).toHaveAccessibleName('Above')
  const above = dialog.element()
  expect(above.contains(document.elementFromPoint(5, 5))).toBe(true)

  await userEvent.keyboard('{Escape}')
  await expect.element(dialog).toHaveAccessibleName('Below')
  await expect.element(page.getByText('Above')).not.toBeInTheDocument()
  await userEvent.keyboard('{Escape}')
  await expect.element(dialog).not.toBeInTheDocument()
})

test('the spinner keeps no count and lets nothing through', async () => {
  await mountDialogs()
  const screen = vi.fn(() => true)
  const subscription = BackHandler.addEventListener('hardwareBackPress', screen)
  ProgressDialog.show()
  ProgressDialog.show()
  await expect.element(page.getByRole('progressbar')).toBeVisible()
  await userEvent.keyboard('{Escape}')
  touchOutside()
  await expect.element(page.getByRole('progressbar')).toBeVisible()
  expect(screen).not.toHaveBeenCalled()
  subscription.remove()

  ProgressDialog.hide()
  await expect.element(dialog).not.toBeInTheDocument()
})

test('the bottom dialog shows a view of the caller alone, and its close icon only when it can be closed', async () => {
  await mountDialogs()
  BottomAlertDialog.show({ title: 'Maps', extraView: <Text>Choose</Text>, positiveButton: { title: 'Yes' } })
  await expect.element(page.getByText('Choose')).toBeVisible()
  expect(page.getByText('Maps').elements()).toHaveLength(0)
  expect(button('Yes').elements()).toHaveLength(0)

  BottomAlertDialog.hide()
  BottomAlertDialog.show({ title: 'Cancel trip', positiveButton: { title: 'Yes', disabled: true } })
  await expect.element(button('YES')).toBeDisabled()
  expect(button('Close').elements()).toHaveLength(0)

  BottomAlertDialog.show({ title: 'Cancel trip', cancelable: true })
  await button('Close').click()
  await expect.element(dialog).not.toBeInTheDocument()
})

test('the negative button has a contrast of 4.5 to 1', async () => {
  await mountDialogs()
  AlertDialog.show({ message: 'Go offline?', negativeButton: { title: 'NO' } })
  await expect.element(button('NO')).toBeVisible()
  const { color } = getComputedStyle(page.getByText('NO', { exact: true }).element())
  const { backgroundColor } = getComputedStyle(button('NO').element())
  expect(contrast(color, backgroundColor)).toBeGreaterThanOrEqual(4.5)
})
