import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { phoneSwitches } from '#/platform/phoneSwitches'
import { hasUnsaved } from '#/platform/unsaved'
import { BottomAlertDialog } from '#/ui/dialogs/BottomAlertDialog'
import { PhotoPicker } from './PhotoPicker'

afterEach(() => {
  phoneSwitches.permissions = {}
  vi.restoreAllMocks()
})

/** Chooses an entry of the picker. Returns the `capture` attribute of each file dialog that it opens. */
async function choose(name: string, options: Partial<Parameters<typeof PhotoPicker>[0]> = {}) {
  const opened: (string | null)[] = []
  vi.spyOn(HTMLInputElement.prototype, 'click').mockImplementation(function (this: HTMLInputElement) {
    opened.push(this.getAttribute('capture'))
    this.dispatchEvent(new Event('cancel'))
  })
  await render(<BottomAlertDialog onRef={BottomAlertDialog.register} />)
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

test('while the camera is open, and until its photo is kept, something is unsaved', async () => {
  const photo = await new Promise<Blob | null>(done => document.createElement('canvas').toBlob(done))
  let camera: HTMLInputElement | undefined
  vi.spyOn(HTMLInputElement.prototype, 'click').mockImplementation(function (this: HTMLInputElement) {
    camera = this
  })
  let keep = () => {}
  const onFileSelect = vi.fn(() => new Promise<void>(done => (keep = done)))
  await render(<BottomAlertDialog onRef={BottomAlertDialog.register} />)
  PhotoPicker({ onFileSelect })
  expect(hasUnsaved()).toBe(false)
  await page.getByRole('button', { name: 'Camera' }).click()
  expect(hasUnsaved()).toBe(true)

  const files = new DataTransfer()
  files.items.add(new File([photo ?? ''], 'image.png', { type: 'image/png' }))
  Object.assign(camera ?? {}, { files: files.files })
  camera?.dispatchEvent(new Event('change'))
  await expect.poll(() => onFileSelect.mock.calls.length).toBe(1)
  expect(hasUnsaved()).toBe(true)
  keep()
  await expect.poll(hasUnsaved).toBe(false)
})

test('the camera does not open if the driver has refused it', async () => {
  phoneSwitches.permissions['android.permission.CAMERA'] = 'denied'
  expect(await choose('Camera')).toEqual([])
})

test('the extra entry only calls back', async () => {
  const callback = vi.fn()
  expect(await choose('Remove', { extraParam: { value: 'Remove', callback } })).toEqual([])
  expect(callback).toHaveBeenCalledOnce()
})
