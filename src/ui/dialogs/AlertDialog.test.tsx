/*
 * Tests the three dialogs as a driver meets them: which question shows, what closes it and which
 * presses count. Most tests call `mountDialogs` first and then use the `show` and `hide` of the
 * dialog itself; others render an `AlertDialog` that is steered by its `visible` prop. Escape
 * plays the part of the back button, and `touchOutside` that of a finger on the dimmed screen.
 */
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
/**
 * Clicks the element at once. The locator's `click` would wait until a guarded button is enabled
 * again, so it could not show that a press is ignored.
 */
const tap = (name: string) => (button(name).element() as HTMLElement).click()
/**
 * The point lies in the corner, away from the dialog's box, and the click goes to whatever is on
 * top there. It has to bubble, because React listens at the root and not at the element.
 */
const touchOutside = () =>
  document.elementFromPoint(5, 5)?.dispatchEvent(new MouseEvent('click', { bubbles: true }))

/** A screen with a dialog of its own. */
function Host() {
  // `onTouchOutside` has to set this back to false. If it stayed true, the next press on Open
  // would change nothing and the dialog would not return.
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

/**
 * The test of the latest dialog needs `AlertDialog` before `BottomAlertDialog` here. In the
 * reverse order, the order of mounting alone could put the right one on top.
 */
const mountDialogs = () =>
  render(
    <>
      <ProgressDialog onRef={ProgressDialog.register} />
      <AlertDialog onRef={AlertDialog.register} />
      <BottomAlertDialog onRef={BottomAlertDialog.register} />
    </>,
  )

// Done here and not at the end of the test, so that the real timers also come back after a failed
// expectation.
afterEach(() => {
  vi.useRealTimers()
})

test.for([AlertDialog, BottomAlertDialog])(
  'a question stays until the driver has answered it',
  async Dialog => {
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
          // Closes the first question before the next is shown. Third is already waiting at this
          // moment, yet Sure? has to come before it.
          Dialog.hide()
          Dialog.show(sure)
        },
      },
    })
    // `show` returns a function that takes back just this question. Second is still waiting then,
    // so it never appears, and the open question stays as it is.
    const takeBack = Dialog.show({ message: 'Second' })
    Dialog.show({ message: 'Third', negativeButton: { title: 'C' } })
    await expect.element(dialog).toHaveAccessibleName('One')
    takeBack()
    expect(onClosed).not.toHaveBeenCalled()

    // A question that follows from an answer comes before those that were already waiting.
    await button('A').click()
    await expect.element(dialog).toHaveAccessibleName('Sure?')
    expect(onClosed).toHaveBeenCalledTimes(1)
    await button('D').click()
    await expect.element(dialog).toHaveAccessibleName('Third')
    // Third has no title, so its message names the dialog and no heading is drawn. The title of
    // the first question must not linger.
    expect(page.getByRole('heading').elements()).toHaveLength(0)

    // This question is not `cancelable`, though the first one was.
    await userEvent.keyboard('{Escape}')
    touchOutside()
    await expect.element(page.getByText('Third')).toBeVisible()
    // `hide` also closes a question that the driver cannot leave by himself. Nothing else is
    // waiting, so no dialog remains.
    Dialog.hide()
    await expect.element(dialog).not.toBeInTheDocument()
  },
)

test('after a press the positive button ignores others for two seconds, or for a moment in the next question', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  await mountDialogs()
  const [erase, confirm] = [vi.fn(), vi.fn()]
  AlertDialog.show({ message: 'Erase?', positiveButton: { title: 'Yes', onPress: erase } })
  await button('Yes').click()
  // One millisecond short of the two seconds: the tap is still ignored. The next step completes
  // the 2000, and the button works again.
  vi.advanceTimersByTime(1999)
  tap('Yes')
  expect(erase).toHaveBeenCalledTimes(1)

  vi.advanceTimersByTime(1)
  // From now on the answer opens a second question whose button has the same title and place. The
  // guard tells the two apart by title and message, so the long pause of the first gives way to
  // the short one of `HURRY`.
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
  // `erase` ran at the first press and after the two seconds, `confirm` once after `HURRY`. The
  // two early taps add nothing.
  expect([erase, confirm].map(press => press.mock.calls.length)).toEqual([2, 1])
})

test.for([
  { cancelable: true, leave: 'back' },
  { cancelable: true, leave: 'outside' },
  { cancelable: false, leave: 'back' },
  { cancelable: false, leave: 'outside' },
])('$leave, cancelable $cancelable: `onTouchOutside` is called', async ({ cancelable, leave }) => {
  // Called even when the dialog stays open; `cancelable` decides only about the closing. The test
  // never changes `visible`, so a cancelable dialog has to close by itself.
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

test('a screen can show its dialog again after the driver has closed it', async () => {
  await render(<Host />)
  // The second round is the real check: it fails if the first closing left the screen's state or
  // the dialog's own out of step.
  for (let time = 0; time < 2; time++) {
    tap('Open')
    await expect.element(dialog).toBeVisible()
    await userEvent.keyboard('{Escape}')
    await expect.element(dialog).not.toBeInTheDocument()
  }
})

test('a long message scrolls, and the buttons stay on the screen', async () => {
  await mountDialogs()
  // About 10,000 characters, far more than fits, so the message has to scroll within its limited
  // height instead of pushing the title or the button out.
  AlertDialog.show({ title: 'Terms', message: 'word '.repeat(2000), positiveButton: { title: 'OKAY' } })
  await expect.element(button('OKAY')).toBeInViewport(WHOLLY)
  await expect.element(page.getByRole('heading', { name: 'Terms' })).toBeInViewport(WHOLLY)
})

test('the latest dialog is on top, and the back button closes only that one', async () => {
  await mountDialogs()
  BottomAlertDialog.show({ title: 'Below', cancelable: true })
  await expect.element(page.getByText('Below')).toBeVisible()
  // Mounted before the bottom dialog, shown after it.
  AlertDialog.show({ title: 'Above', cancelable: true })
  await expect.element(dialog).toHaveAccessibleName('Above')
  // Keeps the element itself, because the locator finds the lower dialog once this one is closed.
  // The corner must belong to the upper dialog, whose dimmed area covers the lower one.
  const above = dialog.element()
  expect(above.contains(document.elementFromPoint(5, 5))).toBe(true)

  await userEvent.keyboard('{Escape}')
  await expect.element(dialog).toHaveAccessibleName('Below')
  await expect.element(page.getByText('Above')).not.toBeInTheDocument()
  await userEvent.keyboard('{Escape}')
  await expect.element(dialog).not.toBeInTheDocument()
})

test('one `hide` removes the spinner after any number of `show`, and it blocks touches and the back button', async () => {
  await mountDialogs()
  // Stands for a screen that handles the back button. It is registered before the spinner shows,
  // and still must not hear the press.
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

test("the bottom dialog can show only the caller's view, and has a close icon only if it is cancelable", async () => {
  await mountDialogs()
  BottomAlertDialog.show({ title: 'Maps', extraView: <Text>Choose</Text>, positiveButton: { title: 'Yes' } })
  await expect.element(page.getByText('Choose')).toBeVisible()
  expect(page.getByText('Maps').elements()).toHaveLength(0)
  expect(button('Yes').elements()).toHaveLength(0)

  BottomAlertDialog.hide()
  BottomAlertDialog.show({ title: 'Cancel trip', positiveButton: { title: 'Yes', disabled: true } })
  await expect.element(button('YES')).toBeDisabled()
  expect(button('Close').elements()).toHaveLength(0)

  // No `hide` comes before this `show`. The question with the same title takes the place of the
  // open one instead of waiting behind it, so one press on Close leaves no dialog.
  BottomAlertDialog.show({ title: 'Cancel trip', cancelable: true })
  await button('Close').click()
  await expect.element(dialog).not.toBeInTheDocument()
})

test('the negative button has a contrast of 4.5 to 1', async () => {
  await mountDialogs()
  AlertDialog.show({ message: 'Go offline?', negativeButton: { title: 'NO' } })
  await expect.element(button('NO')).toBeVisible()
  // The colour of the letters is set on the text and the background on the button around it, so
  // each is read from its own element.
  const { color } = getComputedStyle(page.getByText('NO', { exact: true }).element())
  const { backgroundColor } = getComputedStyle(button('NO').element())
  expect(contrast(color, backgroundColor)).toBeGreaterThanOrEqual(4.5)
})
