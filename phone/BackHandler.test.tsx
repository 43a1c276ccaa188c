/*
 * Checks who receives a back press, whether it comes from Escape, the browser's history or
 * `pressBack`. The listeners write their names to the shared `heard`, so its order shows who was
 * called and where the press stopped. Every subscription made through `listen` is removed after
 * each test, because listeners outlive a single test.
 */
import { pressBack } from 'phone-views'
import { BackHandler, Modal, Text } from 'react-native'
import { afterEach, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'

const heard: string[] = []
const subscriptions: { remove(): void }[] = []

function listen(name: string, consumes: boolean | null | undefined) {
  const subscription = BackHandler.addEventListener('hardwareBackPress', () => {
    heard.push(name)
    return consumes
  })
  subscriptions.push(subscription)
  return subscription
}

afterEach(() => {
  // `splice(0)` empties the list while handing over its entries, so the next test starts with
  // none.
  for (const { remove } of subscriptions.splice(0)) remove()
  heard.length = 0
})

const browserBack = async () => {
  history.back()
  // The browser goes back only some time after the call, so this waits until a listener has heard
  // it.
  await expect.poll(() => heard).not.toEqual([])
}

test.each([
  ['Escape', () => userEvent.keyboard('{Escape}')],
  ["the browser's back button", browserBack],
  ['a call', async () => pressBack()],
])('%s calls the newest listener first, until one of them returns true', async (_, press) => {
  listen('oldest', true)
  listen('older', true)
  listen('undecided', undefined)
  listen('newest', false)
  await press()
  // "newest" returns false and "undecided" undefined, so both pass the press on. "older" returns
  // true, and "oldest" hears nothing.
  expect(heard).toEqual(['newest', 'undecided', 'older'])
})

test('the page stays open, however often the browser goes back', async () => {
  listen('screen', true)
  for (let count = 1; count <= 3; count++) {
    history.back()
    // Each step must have arrived before the next one, or several could merge and the count would
    // be wrong.
    await expect.poll(() => heard).toHaveLength(count)
  }
})

test('removing a subscription twice does not remove a later one with the same handler', () => {
  const handler = vi.fn(() => true)
  listen('below', true)
  const first = BackHandler.addEventListener('hardwareBackPress', handler)
  first.remove()
  const second = BackHandler.addEventListener('hardwareBackPress', handler)
  // The second call on `first` must leave `second` in place. The handler then takes the next
  // press, and "below" hears only the one after it.
  first.remove()
  pressBack()
  expect(handler).toHaveBeenCalledTimes(1)
  second.remove()
  pressBack()
  expect(heard).toEqual(['below'])
})

test('while modals are open, only the top one gets the press, and no listener does', async () => {
  const close = vi.fn()
  const closeTop = vi.fn()
  listen('screen', true)
  const modals = (isTopOpen: boolean, isOpen: boolean) => (
    <>
      <Modal visible={isOpen} onRequestClose={close}>
        <Text>below</Text>
      </Modal>
      <Modal visible={isTopOpen} onRequestClose={closeTop}>
        <Text>top</Text>
      </Modal>
    </>
  )
  const { rerender } = await render(modals(true, true))
  await userEvent.keyboard('{Escape}')
  // The mocks only count and close nothing, so the test itself hides the top modal before the next
  // press.
  expect([close.mock.calls.length, closeTop.mock.calls.length]).toEqual([0, 1])
  await rerender(modals(false, true))
  await userEvent.keyboard('{Escape}')
  expect([close.mock.calls.length, closeTop.mock.calls.length]).toEqual([1, 1])
  expect(heard).toEqual([])
  await rerender(modals(false, false))
  await userEvent.keyboard('{Escape}')
  expect(heard).toEqual(['screen'])
})
