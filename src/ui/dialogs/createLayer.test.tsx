import { useEffect } from 'react'
import { TextInput } from 'react-native'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { keepAsker, rememberAsker, screenInFront } from '#/core/navigation/asker'
import { NavigationService } from '#/core/navigation/NavigationService'
import { mountStack } from '#/testing/mount'
import { frames } from '#/testing/waitFor'
import { AlertDialog } from './AlertDialog'
import { BottomAlertDialog } from './BottomAlertDialog'
import { ProgressDialog } from './ProgressDialog'

const dialog = page.getByRole('dialog')
const spinner = page.getByRole('progressbar')
const openJob = () => mountStack({}, [{ name: 'Home' }, { name: 'OnTrip' }])

test.each([
  { name: 'question', show: () => AlertDialog.show({ title: 'End?' }), seen: page.getByText('End?') },
  { name: 'sheet', show: () => BottomAlertDialog.show({ title: 'End?' }), seen: page.getByText('End?') },
  { name: 'spinner', show: () => ProgressDialog.show(), seen: spinner },
])(
  'a $name is hidden while another screen covers its own, and closes together with that',
  async ({ show, seen }) => {
    await openJob()
    show()
    await expect.element(seen).toBeVisible()
    NavigationService.push('Chat')
    await expect.element(dialog).not.toBeInTheDocument()
    NavigationService.goBack()
    await expect.element(seen).toBeVisible()
    NavigationService.goBack()
    await expect.element(dialog).not.toBeInTheDocument()
  },
)

test('if its screen has closed, a late answer neither shows nor hides anything on another screen', async () => {
  await openJob()
  const forJob = rememberAsker()
  const job = screenInFront()
  const onClosed = vi.fn()
  NavigationService.replace('Chat')
  await expect.poll(screenInFront).not.toBe(job)
  ProgressDialog.show()
  await expect.element(spinner).toBeVisible()
  forJob(() => {
    ProgressDialog.hide()
    AlertDialog.show({ title: 'Add the toll?', onClosed })
  })
  expect(onClosed).toHaveBeenCalledTimes(1)
  await expect.element(spinner).toBeVisible()
  expect(page.getByText('Add the toll?').elements()).toHaveLength(0)
  ProgressDialog.hide()
  await expect.element(dialog).not.toBeInTheDocument()
})

test('with `keepAsker`, a dialog shown after an `await` belongs to the screen that asked', async () => {
  await openJob()
  const job = screenInFront()
  const closed: string[] = []
  const ask = async (title: string, wait: Promise<void>) => {
    await wait
    AlertDialog.show({ title, onClosed: () => closed.push(title) })
  }
  const { promise, resolve } = Promise.withResolvers<void>()
  ask('News', promise)
  ask('Add the toll?', keepAsker(promise))
  ask('More news', promise.then())
  NavigationService.replace('Chat')
  await expect.poll(screenInFront).not.toBe(job)
  resolve()
  await expect.element(page.getByText('News')).toBeVisible()
  expect(closed).toEqual(['Add the toll?'])
  AlertDialog.hide()
  await expect.element(page.getByText('More news')).toBeVisible()
  AlertDialog.hide()
})

let forFirst = (_act: () => void) => {}

function AskingAtOnce() {
  useEffect(() => {
    forFirst = rememberAsker()
    ProgressDialog.show()
  }, [])
  return null
}

test('a spinner that the first screen shows while it opens belongs to that screen', async () => {
  await mountStack({ CancelTrip: AskingAtOnce }, [{ name: 'CancelTrip' }])
  await expect.element(spinner).toBeVisible()
  forFirst(() => ProgressDialog.show())
  forFirst(() => ProgressDialog.hide())
  await expect.element(dialog).not.toBeInTheDocument()
})

test('if an answer closes its own screen, its dialog shows on the next one', async () => {
  await openJob()
  rememberAsker()(() => {
    NavigationService.replace('Chat')
    AlertDialog.show({ title: 'Thank you' })
  })
  await expect.element(page.getByText('Thank you')).toBeVisible()
  AlertDialog.hide()
})

const WithReason = () => <TextInput aria-label="Reason" />

test('a dialog that opens by itself waits while the driver is typing or has another question to answer', async () => {
  await mountStack({ CancelTrip: WithReason }, [{ name: 'CancelTrip' }])
  const reason = page.getByLabelText('Reason')
  await reason.fill('Flat')
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  rememberAsker()(() => ProgressDialog.show(), true)
  AlertDialog.show({ title: 'Stop the timer?', comesByItself: true })
  vi.advanceTimersByTime(5000)
  await expect.element(reason).toHaveFocus()

  BottomAlertDialog.show({ title: 'Sure?' })
  await expect.element(dialog).toHaveAccessibleName('Sure?')
  vi.advanceTimersByTime(5000)
  // The sheet returns the focus to the field a moment after it has closed. A poll would move the clock meanwhile.
  const isBack = new Promise(resolve => reason.element().addEventListener('focus', resolve, { once: true }))
  BottomAlertDialog.hide()
  ProgressDialog.hide()
  await isBack
  vi.advanceTimersByTime(5000)
  await frames()
  await expect.element(dialog).not.toBeInTheDocument()
  ;(reason.element() as HTMLElement).blur()
  vi.advanceTimersByTime(500)
  await expect.element(dialog).toHaveAccessibleName('Stop the timer?')
  AlertDialog.hide()
  vi.useRealTimers()
})

test('a dialog that came by itself and is shown once more can still be answered', async () => {
  await openJob()
  const show = () => {
    const close = AlertDialog.show({
      title: 'Notifications are off',
      comesByItself: true,
      positiveButton: { title: 'OKAY', onPress: () => close() },
    })
  }
  show()
  await expect.element(dialog).toBeVisible()
  show()
  await page.getByRole('button', { name: 'OKAY' }).click()
  await expect.element(dialog).not.toBeInTheDocument()
})
