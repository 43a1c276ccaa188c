/*
 * Presses the two guarded controls, mostly under a fake clock, to pin down which presses get
 * through. The guard's waiting time, a changed title, a lost connection, busy states and nested
 * touchables each have a case, and the last test covers colours. The tests press in two ways: a
 * direct click that reaches the control at once, and the page's click, which waits until the
 * control is enabled.
 */
import { Text } from 'react-native'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import * as reachability from '#/platform/reachability'
import { HURRY } from '#/platform/taps'
import { Strings } from '#/strings/Strings'
import { waitFor } from '#/testing/waitFor'
import { Snackbar } from '#/ui/dialogs/Snackbar'
import { Button } from './Button'
import { Clickable } from './Clickable'

// With `spy` the real functions stay in place, and a test can replace the result of a single call.
vi.mock(import('#/platform/reachability'), { spy: true })

beforeEach(() => {
  // Just the two functions that the press guard uses are faked. Animation frames and the date go
  // on as usual.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
})
afterEach(() => {
  vi.useRealTimers()
})

/**
 * Clicks the element directly, without the page's wait for an enabled button, which would hang or
 * hide the very taps that should be ignored.
 */
const tap = () => (page.getByRole('button').element() as HTMLElement).click()

// A delay of 0 counts as absent, so it gives the default of 2000 and does not switch the guard
// off.
test.for([
  { delay: undefined, holds: 2000 },
  { delay: 0, holds: 2000 },
  { delay: 50, holds: 50 },
])('with a delay of $delay, further taps are ignored for $holds ms', async ({ delay, holds }) => {
  for (const Control of [Button, Clickable]) {
    const onPress = vi.fn()
    const { unmount } = await render(
      <Control onPress={onPress} onDoublePressDelay={delay} style={{ height: 48 }} />,
    )
    tap()
    // This tap can come before the button is drawn as disabled, so the guard must not rely on the
    // drawn state alone.
    tap()
    // For 2000 this stops at 1999, the last moment at which a tap is still ignored. The single
    // millisecond further down then frees the button.
    vi.advanceTimersByTime(holds - 1)
    tap()
    expect(onPress).toHaveBeenCalledTimes(1)
    await expect.element(page.getByRole('button')).toBeDisabled()

    vi.advanceTimersByTime(1)
    await page.getByRole('button').click()
    expect(onPress).toHaveBeenCalledTimes(2)
    // Without this, the next round would find two buttons, and the lookup by role accepts one.
    await unmount()
  }
})

test('if the same button now offers the next step, only a tap right after the change is ignored', async () => {
  const [arrive, pickUp] = [vi.fn(), vi.fn()]
  const { rerender } = await render(<Button title="Arrived" onPress={arrive} />)
  tap()
  await rerender(<Button title="Pick up" onPress={pickUp} />)
  // The guard remembers the name ARRIVED. In the first moment it holds whatever the name is; after
  // that it holds only for the same name, so PICK UP is free long before the 2000 ms are over.
  vi.advanceTimersByTime(HURRY - 1)
  tap()
  expect(pickUp).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1)
  await page.getByRole('button', { name: 'PICK UP', disabled: false }).click()
  expect([arrive, pickUp].map(press => press.mock.calls.length)).toEqual([1, 1])
})

test('with `checkInternet`, a press without a connection only shows a message', async () => {
  const state = { isInternetReachable: null, type: 'none' }
  vi.mocked(reachability.fetchReachability).mockResolvedValueOnce({ ...state, isConnected: false })
  const onPress = vi.fn()
  await render(
    <>
      <Clickable checkInternet onPress={onPress} style={{ height: 48 }} />
      <Snackbar />
    </>,
  )
  tap()
  await expect.element(page.getByRole('alert')).toHaveTextContent(Strings.please_check_internet)
  expect(onPress).not.toHaveBeenCalled()

  // A press that ended in the message starts the guard too, so its time must pass before the next
  // try.
  vi.advanceTimersByTime(2000)
  vi.mocked(reachability.fetchReachability).mockResolvedValueOnce({ ...state, isConnected: true })
  await page.getByRole('button').click()
  // The action runs after the connection check has resolved, not within the click.
  await waitFor(() => expect(onPress).toHaveBeenCalledTimes(1))
})

test.for([
  { disabled: true },
  { loading: true },
  { showProgress: true },
  { showProgress: true, loading: true },
])('a button with %o ignores presses', async state => {
  const onPress = vi.fn()
  await render(<Button title="Save" onPress={onPress} {...state} />)
  tap()
  expect(onPress).not.toHaveBeenCalled()
  // `showProgress` puts the spinner in the title's place, while `loading` keeps both. With both
  // set there is still one spinner, because the title and its spinner are replaced together.
  const isReplaced = 'showProgress' in state
  expect(page.getByText('SAVE').elements()).toHaveLength(isReplaced ? 0 : 1)
  expect(page.getByRole('progressbar').elements()).toHaveLength('disabled' in state ? 0 : 1)
})

test('a touchable inside a disabled touchable still works', async () => {
  const [signOut, explain] = [vi.fn(), vi.fn()]
  await render(
    <Clickable disabled onPress={signOut}>
      <Text>Sign out</Text>
      <Clickable onPress={explain}>
        <Text>Why not?</Text>
      </Clickable>
    </Clickable>,
  )
  // `force`, because the test's pointer takes everything inside a disabled control for disabled.
  await page.getByText('Why not?').click({ force: true })
  // The outer control is disabled, so neither a press on its own text nor the one on the inner
  // touchable may sign out.
  await page.getByText('Sign out').click({ force: true })
  expect(explain).toHaveBeenCalledTimes(1)
  expect(signOut).not.toHaveBeenCalled()
})

test('takes its colours from its own properties, not from the style', async () => {
  const button = page.getByRole('button', { name: 'Save', exact: true })
  const { rerender } = await render(
    <Button
      disableAllCaps
      title="Save"
      buttonColor="#010203"
      style={{ backgroundColor: 'red', margin: 3 }}
    />,
  )
  await expect.element(button).toHaveStyle({ backgroundColor: 'rgb(1, 2, 3)', margin: '3px' })

  // An outlined button takes its border colour from the text style, so one property colours both
  // the title and the line around it.
  await rerender(<Button disableAllCaps title="Save" bordered buttonTextStyle={{ color: '#040506' }} />)
  await expect.element(button).toHaveStyle({ borderColor: 'rgb(4, 5, 6)' })
  await expect.element(button.getByText('Save')).toHaveStyle({ color: 'rgb(4, 5, 6)' })
})
