import type { ReactNode } from 'react'
import { Pressable, ScrollView, Text, TextInput, View } from 'react-native'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { type Locator, page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { waitFor } from '#/testing/waitFor'
import { Clickable } from '#/ui/buttons/Clickable'
import { showActionSheet } from '#/ui/choices/ActionSheet'
import { LoadFailed } from '#/ui/screen/LoadFailed'
import { AlertDialog } from './AlertDialog'
import { BottomAlertDialog } from './BottomAlertDialog'
import { FlashMessage } from './FlashMessage'
import { Snackbar } from './Snackbar'
import { showErrorToast, showToast } from './toasts'

const notice = page.getByRole('alert')
const untilStill = () => Promise.all(document.getAnimations().map(({ finished }) => finished))

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date', 'performance'] })
  await render(
    <>
      <AlertDialog onRef={AlertDialog.register} />
      <BottomAlertDialog onRef={BottomAlertDialog.register} />
      <Snackbar />
      <FlashMessage onRef={FlashMessage.register} />
    </>,
  )
})
afterEach(() => {
  vi.useRealTimers()
})

test('the banner stays for five seconds after its latest message, and is animated only once', async () => {
  FlashMessage.show({ message: 'A' })
  await expect.element(notice).toHaveTextContent('A')
  const banner = notice.element()
  vi.advanceTimersByTime(3000)
  FlashMessage.show({ message: 'B' })
  await expect.element(notice).toHaveTextContent('B')
  expect(notice.element()).toBe(banner)
  vi.advanceTimersByTime(4999)
  await expect.element(notice).toHaveTextContent('B')
  vi.advanceTimersByTime(1)
  await expect.element(notice).not.toBeInTheDocument()
})

test('the next banner keeps its full time if the one before was hidden early', async () => {
  FlashMessage.show({ message: 'A' })
  await expect.element(notice).toBeVisible()
  vi.advanceTimersByTime(1000)
  FlashMessage.hide()
  await expect.element(notice).not.toBeInTheDocument()
  FlashMessage.show({ message: 'B' })
  await expect.element(notice).toBeVisible()
  vi.advanceTimersByTime(4500)
  await expect.element(notice).toBeVisible()
})

test('a message can be hidden by its text, and no other message is hidden then', async () => {
  showErrorToast('Lost')
  await expect.element(notice).toHaveTextContent('Lost')
  Snackbar.hide('Lost')
  await expect.element(notice).not.toBeInTheDocument()
  showErrorToast('No card')
  Snackbar.hide('Lost')
  await expect.element(notice).toHaveTextContent('No card')
})

test('if the same error is shown again, it rises again, and its four seconds start again', async () => {
  showErrorToast('No card')
  await expect.element(notice).toHaveStyle({ backgroundColor: 'rgb(200, 49, 54)' })
  const first = notice.element()
  vi.advanceTimersByTime(3000)
  showErrorToast('No card')
  await waitFor(() => expect(notice.element()).not.toBe(first))
  expect(vi.getTimerCount()).toBe(1)
  vi.advanceTimersByTime(3999)
  await expect.element(notice).toBeVisible()
  vi.advanceTimersByTime(1)
  await expect.element(notice).not.toBeInTheDocument()
})

test('errors of calls that fail together do not rise one after the other', async () => {
  showErrorToast('No connection')
  await expect.element(notice).toBeVisible()
  const first = notice.element()
  for (const text of ['No connection', 'No orders']) {
    vi.advanceTimersByTime(100)
    showErrorToast(text)
  }
  await expect.element(notice).toHaveTextContent('No orders')
  expect(notice.element()).toBe(first)
})

test('an empty message shows nothing', async () => {
  showToast('Kept')
  await expect.element(notice).toBeVisible()
  for (const empty of ['', null, undefined, 0]) showErrorToast(empty)
  await expect.element(notice).toHaveTextContent('Kept')
})

test('notices show above an open dialog and do not cover each other', async () => {
  AlertDialog.show({ title: 'Add toll' })
  await expect.element(page.getByRole('dialog')).toBeVisible()
  showErrorToast('Please enter an amount')
  FlashMessage.show({ message: 'Trip cancelled' })
  for (const text of ['Please enter an amount', 'Trip cancelled']) {
    const found = notice.filter({ hasText: text })
    await expect.element(found).toBeVisible()
    await Promise.all(
      found
        .element()
        .getAnimations()
        .map(animation => animation.finished),
    )
    const { x, y, width, height } = found.element().getBoundingClientRect()
    expect(found.element().contains(document.elementFromPoint(x + width / 2, y + height / 2))).toBe(true)
  }
})

test.each(['before', 'after'])(
  'an error that shows %s RETRY does not cover it, and goes with a press of it',
  async when => {
    const onRetry = vi.fn()
    const drawRetry = () =>
      render(
        <View style={{ position: 'absolute', top: window.innerHeight - 220, width: '100%', height: 220 }}>
          <LoadFailed onRetry={onRetry} />
        </View>,
      )
    if (when === 'after') await drawRetry()
    showErrorToast('No connection')
    await expect.element(notice).toBeVisible()
    if (when === 'before') await drawRetry()
    await untilStill()
    const retry = page.getByRole('button', { name: 'RETRY' })
    await waitFor(() => {
      const [message, place] = [notice, retry].map(each => each.element().getBoundingClientRect())
      expect(message?.bottom).toBeLessThanOrEqual(place?.top ?? 0)
      expect(message?.top).toBeGreaterThan(0)
    })
    await retry.click()
    expect(onRetry).toHaveBeenCalledOnce()
    await expect.element(notice).not.toBeInTheDocument()
  },
)

const noPress = () => {}
/** A screen's lower half with this in its middle, where a message would stand. */
const below = (height: number, content: ReactNode) => (
  <View style={{ position: 'absolute', bottom: 60, width: '100%', height }}>{content}</View>
)

test.each<[string, () => unknown, Locator]>([
  [
    'the entries of a sheet that opens later',
    () => showActionSheet('Photo', [{ title: 'Camera', onPress: noPress }]),
    page.getByRole('dialog').getByRole('button', { name: 'Camera' }),
  ],
  [
    'the field that he has to correct',
    () => render(below(60, <TextInput aria-label="Code" style={{ height: 60 }} />)),
    page.getByLabelText('Code'),
  ],
  [
    'a button that was just pressed',
    () =>
      render(
        below(
          60,
          <Clickable disabled aria-label="SOS">
            <View style={{ height: 60 }} />
          </Clickable>,
        ),
      ),
    page.getByRole('button', { name: 'SOS' }),
  ],
])('a message keeps off %s', async (_, open, needed) => {
  showErrorToast('Invalid code')
  await expect.element(notice).toBeVisible()
  await open()
  await expect.element(needed).toBeVisible()
  await untilStill()
  await waitFor(() => {
    const [message, place] = [notice, needed].map(each => each.element().getBoundingClientRect())
    expect(message?.bottom).toBeLessThanOrEqual(place?.top ?? 0)
    expect(message?.top).toBeGreaterThan(0)
  })
})

test('a message stands at the very bottom if only there it covers nothing', async () => {
  const above = await render(
    <Pressable role="button" style={{ position: 'absolute', inset: 0, bottom: 70 }} />,
  )
  showErrorToast('Invalid code')
  await expect.element(notice).toBeVisible()
  await untilStill()
  const { top } = notice.element().getBoundingClientRect()
  expect(top).toBeGreaterThanOrEqual(window.innerHeight - 70)
  // It does not jump when the keyboard closes and there is room above it again.
  await above.unmount()
  window.dispatchEvent(new Event('resize'))
  expect(notice.element().getBoundingClientRect().top).toBe(top)
})

test('a message that finds no free place stands above the main button, where a touch closes it', async () => {
  const rows = Array.from({ length: 40 }, (_, row) => `Row ${row}`)
  await render(
    <View style={{ position: 'absolute', inset: 0 }}>
      {rows.map(row => (
        <Pressable key={row} role="button" style={{ height: 40 }}>
          <Text>{row}</Text>
        </Pressable>
      ))}
    </View>,
  )
  showErrorToast('No connection')
  await expect.element(notice).toBeVisible()
  await untilStill()
  const { bottom } = notice.element().getBoundingClientRect()
  expect(bottom).toBeGreaterThan(window.innerHeight - 120)
  expect(bottom).toBeLessThan(window.innerHeight - 60)
  await notice.click()
  await expect.element(notice).not.toBeInTheDocument()
})

test('while the driver scrolls a long list a message stays where it is, and then leaves the button beneath it', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'] })
  const rows = Array.from({ length: 300 }, (_, row) => `Start ${row}`)
  await render(
    <ScrollView testID="list" style={{ position: 'absolute', inset: 0 }}>
      {rows.map(row => (
        <Pressable key={row} role="button" style={{ height: 40, marginTop: 140 }}>
          <Text>{row}</Text>
        </Pressable>
      ))}
    </ScrollView>,
  )
  const asked = vi.spyOn(document, 'elementsFromPoint')
  showErrorToast('No connection')
  await expect.element(notice).toBeVisible()
  expect(asked.mock.calls.length).toBeLessThan(50)
  await untilStill()
  const box = (element: Element) => element.getBoundingClientRect()
  const list = page.getByTestId('list').element()
  const places = new Set<number>()
  for (let step = 0; step < 50; step++) {
    const scrolled = new Promise(resolve => list.addEventListener('scroll', resolve, { once: true }))
    list.scrollTop += 5
    await scrolled
    vi.advanceTimersByTime(15)
    places.add(box(notice.element()).top)
  }
  expect(places.size).toBe(1)
  const covers = (button: Element) =>
    box(button).top < box(notice.element()).bottom && box(button).bottom > box(notice.element()).top
  const covered = () => page.getByRole('button').elements().filter(covers)
  expect(covered()).toHaveLength(1)
  await waitFor(() => expect(covered()).toEqual([]))
})
