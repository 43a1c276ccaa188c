import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { phoneSwitches } from '#/platform/phoneSwitches'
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

test('the camera does not open if the driver has refused it', async () => {
  phoneSwitches.permissions['android.permission.CAMERA'] = 'denied'
  expect(await choose('Camera')).toEqual([])
})

test('the extra entry only calls back', async () => {
  const callback = vi.fn()
  expect(await choose('Remove', { extraParam: { value: 'Remove', callback } })).toEqual([])
  expect(callback).toHaveBeenCalledOnce()
})
