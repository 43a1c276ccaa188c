/*
 * Drives `uploadImageOnS3` against a fake request object, from the key and signature of a photo to
 * the dialogs the driver sees. `beforeEach` puts `Upload` in place of `XMLHttpRequest`; each
 * `send` then queues its instance in `Upload.all`, and `nextUpload` takes the oldest one out for
 * the test to move, answer or leave hanging. Where dialogs depend on elapsed time, only the
 * timeout functions are faked, and the test advances them itself.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { RunSettings } from '#/base/BuildSettings'
import { NavigationService } from '#/core/navigation/NavigationService'
import { setTripField, store } from '#/core/store/store'
import { button, toast } from '#/testing/controls'
import { mountAlone, mountStack } from '#/testing/mount'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { getS3FileName, uploadImageOnS3 } from './uploadImageOnS3'

/** A stand-in for the browser's request. The test decides how far an upload gets and what it is answered. */
class Upload extends EventTarget {
  static all: Upload[] = []
  readonly upload: { onprogress?: (event: { loaded: number; total: number }) => void } = {}
  readonly headers = new Headers()
  request = ''
  body?: Uint8Array<ArrayBuffer>
  status = 0
  responseText = ''
  onload?: () => void
  onloadend?: () => void
  open = (method: string, url: string) => {
    this.request = `${method} ${url}`
  }
  setRequestHeader = (name: string, value: string) => this.headers.set(name, value)
  send(body: Uint8Array<ArrayBuffer>): void {
    this.body = body
    Upload.all.push(this)
  }
  abort = () => this.onloadend?.()
  /**
   * The total is the five bytes of 'photo', so `move(4)` is a share of 0.8 and reads as 80 %.
   */
  move = (loaded: number) => this.upload.onprogress?.({ loaded, total: 5 })
  answer(status: number, text = ''): void {
    Object.assign(this, { status, responseText: text })
    this.onload?.()
    this.onloadend?.()
  }
}

const photo = { fileName: 'a.jpg', base64: btoa('photo') }

async function nextUpload(): Promise<Upload> {
  // The request goes out only after the attempt to create the bucket has failed, so it has to be
  // waited for. Taking it off the list lets the next call wait for a later upload.
  await expect.poll(() => Upload.all).not.toEqual([])
  return Upload.all.shift() as Upload
}

beforeEach(() => {
  Object.assign(RunSettings, { STORE_URL: 'http://localhost/store', STORE_BUCKET: 'photos' })
  Upload.all = []
  vi.stubGlobal('XMLHttpRequest', Upload)
  // Refuses the request to create the bucket.
  vi.spyOn(window, 'fetch').mockRejectedValue(new Error('Denied'))
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

// The time is cut to whole seconds and precedes the name without a separator. Slashes become
// underscores, so '../../a.jpg' cannot leave its folder. A document key has no time; in '.scan'
// the one dot stands at index 0, which counts as no extension.
test.each<[Parameters<typeof getS3FileName>, string]>([
  [['a.jpg', 'profile', 'driver'], '900/profile/driver/1700000000a.jpg'],
  [['../../a.jpg', 'parcel', 'driver', 81], '900/parcel/81/1700000000.._.._a.jpg'],
  [['scan.final.png', 'document', 'vehicle', 44, 3], '900/document/vehicle/44/document_3.png'],
  [['.scan', 'document', 'driver', 7, 3], '900/document/driver/7/document_3'],
])('%j gets the key %s', (given, key) => {
  vi.spyOn(Date, 'now').mockReturnValue(1_700_000_000_999)
  expect(getS3FileName(...given)).toBe(key)
})

test('a phone whose clock is an hour ahead signs with the time of the store', async () => {
  vi.spyOn(Date, 'now').mockReturnValue(Date.UTC(2026, 2, 10, 9))
  store.dispatch(setTripField('clockAhead', 3_600_000))
  uploadImageOnS3(photo, 'profile', 'driver')
  const upload = await nextUpload()
  // The date is already signed, so the store can be reset here. `afterEach` does not do it, and
  // the hour would shift the times in later tests.
  store.dispatch(setTripField('clockAhead', undefined))
  upload.answer(200)
  expect(upload.headers.get('X-Amz-Date')).toBe('20260310T080000Z')
})

test('a file name may have any letters, and the photo is stored even if the bucket cannot be created', async () => {
  vi.spyOn(Date, 'now').mockReturnValue(1_700_000_000_999)
  const address = uploadImageOnS3({ ...photo, fileName: 'ф"#.jpg' }, 'profile', 'driver')
  const upload = await nextUpload()
  upload.answer(200)

  expect(await address).toBe('http://localhost/store/photos/900/profile/driver/1700000000%D1%84%22%23.jpg')
  expect([upload.request, new TextDecoder().decode(upload.body)]).toEqual([`PUT ${await address}`, 'photo'])
  // In the header '#' may stay, being printable ASCII, while in the address it would start a
  // fragment and so becomes %23.
  expect(upload.headers.get('Content-Disposition')).toBe(
    'inline;filename="900/profile/driver/1700000000%D1%84%22#.jpg"',
  )
})

test("the driver and the caller get the store's own words for a refusal", async () => {
  await mountAlone(null)
  const address = uploadImageOnS3(photo, 'profile', 'driver')
  address.catch(() => {})
  const upload = await nextUpload()
  upload.answer(403, '<Error><Message>Access Denied</Message></Error>')
  await expect(address).rejects.toBe('Access Denied')
  await expect.element(toast).toHaveTextContent('Access Denied')
})

test('a photo may take hours while it makes progress, and the driver can send it anew when it does not', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  await mountAlone(null)
  ProgressDialog.show()
  const address = uploadImageOnS3(photo, 'profile', 'driver')
  const upload = await nextUpload()
  // Each round stops one second short of the 30 that count as a standstill, and each `move` starts
  // that wait anew. The last `minute` is 119, and 119 % 5 = 4 of 5 bytes gives the 80 %.
  for (let minute = 0; minute < 120; minute++) {
    upload.move(minute % 5)
    vi.advanceTimersByTime(29_000)
  }
  await expect.element(page.getByText('Sending the photo: 80 %')).toBeVisible()
  await expect.element(button('RETRY')).not.toBeInTheDocument()

  vi.advanceTimersByTime(1000)
  await expect.element(page.getByText('The photo has stopped at 80 %')).toBeVisible()
  await button('RETRY').click()
  const second = await nextUpload()
  second.answer(200)
  expect(await address).toContain('/900/profile/driver/')
  // The key is made once, before the first try, so the new try writes to the same address although
  // that contains the time.
  expect(second.request).toBe(upload.request)
  await expect.element(button('CANCEL')).not.toBeInTheDocument()
})

test('the progress of a second photo shows on the screen that has sent the first, not on one opened meanwhile', async () => {
  await mountStack({}, [{ name: 'Home' }, { name: 'OnTrip' }])
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const sendBoth = async () => {
    await uploadImageOnS3(photo, 'parcel', 'driver', 81)
    await uploadImageOnS3(photo, 'parcel', 'driver', 81)
  }
  const sent = sendBoth()
  const first = await nextUpload()
  // 'Chat' has to open before the first answer, so that the second upload begins while another
  // screen is in front.
  NavigationService.push('Chat')
  await expect.element(page.getByText('The screen Chat')).toBeVisible()
  first.answer(200)
  const second = await nextUpload()
  NavigationService.goBack()
  vi.advanceTimersByTime(3000)
  await expect.element(page.getByText('Sending the photo: 0 %')).toBeVisible()
  second.answer(200)
  await sent
  // An upload whose progress was shown leaves the plain spinner to its caller, which here is the
  // test.
  ProgressDialog.hide()
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
})

test('a driver who cancels an upload reads no error', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  await mountAlone(null)
  const address = uploadImageOnS3(photo, 'profile', 'driver')
  address.catch(() => {})
  await nextUpload()
  vi.advanceTimersByTime(3000)
  await button('CANCEL').click()
  // The reason given to the abort comes out unchanged, and `upload` rethrows it before it reaches
  // the toast.
  await expect(address).rejects.toBe('give up')
  expect(toast.elements()).toEqual([])
})
