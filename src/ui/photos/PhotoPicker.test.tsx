/*
 * Opens the picker's menu in a browser and replaces the click on its file input, so no real dialog
 * appears. `choose` cancels that dialog at once, while `leaveFor` leaves it open and returns a
 * function that ends it. Between the two steps the tests look at what must hold while the driver
 * is away: the unsaved mark, the session's note about lost photos and the spinner.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { NavigationService } from '#/core/navigation/NavigationService'
import { store } from '#/core/store/store'
import { phoneSwitches } from '#/platform/phoneSwitches'
import { hasUnsaved } from '#/platform/unsaved'
import { mountStack } from '#/testing/mount'
import { startSession } from '#/testing/session'
import { frames } from '#/testing/waitFor'
import { BottomAlertDialog } from '#/ui/dialogs/BottomAlertDialog'
import { PhotoPicker } from './PhotoPicker'

afterEach(() => {
  // A permission without an entry counts as granted, so an empty object undoes the refusal that a
  // test has set.
  phoneSwitches.permissions = {}
  vi.restoreAllMocks()
})

/** Chooses an entry of the picker. Returns the `capture` attribute of each file dialog that it opens. */
async function choose(name: string, options: Partial<Parameters<typeof PhotoPicker>[0]> = {}) {
  const opened: (string | null)[] = []
  // A plain `function` is needed, because `this` must be the input that was clicked.
  vi.spyOn(HTMLInputElement.prototype, 'click').mockImplementation(function (this: HTMLInputElement) {
    opened.push(this.getAttribute('capture'))
    // Without this event the picker would wait for a file forever and never report that the driver
    // is back.
    this.dispatchEvent(new Event('cancel'))
  })
  await render(<BottomAlertDialog onRef={BottomAlertDialog.register} />)
  // The dialog is always cancelled here, so a call with a photo is an error.
  PhotoPicker({ onFileSelect: () => expect.unreachable(), ...options })
  await page.getByRole('button', { name }).click()
  return opened
}

test.each([
  ['Camera', {}, ['user']],
  ['Camera', { cameraType: 'back' as const }, ['environment']],
  ['Gallery', {}, [null]],
  ['CANCEL', {}, []],
])('%s with %o opens %j', async (name, options, opened) => {
  expect(await choose(name, options)).toEqual(opened)
})

test.each([
  ['Camera', [[true], [false]]],
  ['CANCEL', []],
])('after %s without a photo the caller knows that the driver is back', async (name, heard) => {
  const onAway = vi.fn()
  await choose(name, { onAway })
  await expect.poll(() => onAway.mock.calls).toEqual(heard)
})

/**
 * Opens the camera or the gallery from a screen. The function that this gives leads the driver back, with a photo or
 * without.
 */
async function leaveFor(name: string, onFileSelect: () => void | Promise<void> = () => {}) {
  // The file must hold a picture that can be decoded, otherwise `readPhoto` fails and
  // `onFileSelect` is not called.
  const picture = await new Promise<Blob | null>(done => document.createElement('canvas').toBlob(done))
  const opened = new Promise<HTMLInputElement>(done => {
    vi.spyOn(HTMLInputElement.prototype, 'click').mockImplementation(function (this: HTMLInputElement) {
      done(this)
    })
  })
  await mountStack({}, [{ name: 'Home' }, { name: 'CancelTrip' }])
  PhotoPicker({ onFileSelect })
  await page.getByRole('button', { name }).click()
  const field = await opened
  return function comeBack(hasPhoto: boolean): void {
    // A `FileList` has no constructor, so a `DataTransfer` supplies one, which stays empty if
    // there is no photo.
    const files = new DataTransfer()
    if (hasPhoto && picture) files.items.add(new File([picture], 'image.png'))
    field.files = files.files
    field.dispatchEvent(new Event(hasPhoto ? 'change' : 'cancel'))
  }
}

const spinner = page.getByRole('dialog', { name: 'Loading' })

test('from the opened camera until its photo is kept, something is unsaved, and a spinner covers the form', async () => {
  // The test holds this promise open to stop the picker while the photo is being kept. The spinner
  // and the unsaved mark must last until `resolve`.
  const { promise, resolve } = Promise.withResolvers<void>()
  const onFileSelect = vi.fn(() => promise)
  expect(hasUnsaved()).toBe(false)
  const comeBack = await leaveFor('Camera', onFileSelect)
  expect(hasUnsaved()).toBe(true)
  comeBack(true)
  await expect.poll(() => onFileSelect.mock.calls.length).toBe(1)
  expect(hasUnsaved()).toBe(true)
  await expect.element(spinner).toBeVisible()
  // A spinner that closes too early can still be visible while it fades. After some frames it
  // would be inside an inert parent.
  await frames()
  expect(spinner.element().closest('[inert]'), 'is not fading out').toBeNull()
  resolve()
  await expect.poll(hasUnsaved).toBe(false)
  await expect.element(spinner).not.toBeInTheDocument()
})

test('a photo covers no job that has opened while the driver was at the camera', async () => {
  const { promise, resolve } = Promise.withResolvers<void>()
  const onFileSelect = vi.fn(() => promise)
  const comeBack = await leaveFor('Camera', onFileSelect)
  // The screen that asked for the photo is no longer on top when the photo arrives. `onFileSelect`
  // must still get it, but without a spinner over the new screen.
  NavigationService.push('OnTrip')
  await expect.element(page.getByText('The screen OnTrip')).toBeVisible()
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  comeBack(true)
  await expect.poll(() => onFileSelect.mock.calls.length).toBe(1)
  // Gives a wrong spinner time to appear before the test looks for none.
  await frames()
  expect(spinner.elements()).toEqual([])
  resolve()
})

// The camera sets the note to true on opening, then to "no photo and lost before". So true stays
// true without a photo and becomes false with one. The gallery leaves the note alone.
test.each([
  ['Camera', 'a photo', false, false],
  ['Camera', 'no photo', false, false],
  ['Camera', 'a photo', true, false],
  ['Camera', 'no photo', true, true],
  ['Gallery', 'a photo', true, true],
])('%s with %s: from "loses photos: %s" to "%s"', async (name, brought, before, after) => {
  // The earlier value must be set first, because the picker reads it when the camera opens.
  startSession({ losesCameraPhotos: before })
  const losesPhotos = () => store.getState().session.losesCameraPhotos
  const comeBack = await leaveFor(name)
  // The phone may end the page now.
  expect(losesPhotos()).toBe(before || name === 'Camera')
  comeBack(brought === 'a photo')
  // The note is written before the unsaved mark is removed, so it is final once nothing is
  // unsaved.
  await expect.poll(hasUnsaved).toBe(false)
  expect(losesPhotos()).toBe(after)
})

test('the camera does not open if the driver has refused it', async () => {
  phoneSwitches.permissions['android.permission.CAMERA'] = 'denied'
  expect(await choose('Camera')).toEqual([])
})

test('the extra entry only calls back', async () => {
  const callback = vi.fn()
  // The empty result shows that this entry opens no file dialog.
  expect(await choose('Remove', { extraParam: { value: 'Remove', callback } })).toEqual([])
  expect(callback).toHaveBeenCalledOnce()
})
