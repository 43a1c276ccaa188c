import type { FileChooser, Locator, Page } from 'playwright'
import sharp from 'sharp'
import { expect } from './journey'
import { button } from './steps'

const smallPhoto = () =>
  sharp({ create: { width: 320, height: 240, channels: 3, background: '#4682b4' } })
    .jpeg()
    .toBuffer()

/** A noisy photo of twelve megapixels that is stored on its side. By its EXIF mark the black edge is the top. */
export async function cameraPhoto(): Promise<Buffer> {
  const strip = await sharp({
    create: {
      width: 3600,
      height: 100,
      channels: 3,
      background: 'grey',
      noise: { type: 'gaussian', mean: 160, sigma: 70 },
    },
  })
    .extend({ left: 400, background: 'black' })
    .jpeg()
    .toBuffer()
  return sharp(strip)
    .extend({ bottom: 2900, extendWith: 'repeat' })
    .withMetadata({ orientation: 6 })
    .withExifMerge({ IFD3: { GPSLatitudeRef: 'N', GPSLatitude: '51/1 30/1 0/1' } })
    .jpeg({ optimiseCoding: false })
    .toBuffer()
}

/** The application has made such a photo upright and small, and has removed where it was taken. */
export async function expectUpright(photo: Buffer): Promise<void> {
  const { format, width, height, exif, icc } = await sharp(photo).metadata()
  expect({ format, exif, icc, ratio: (width / height).toFixed(2) }).toEqual({ format: 'jpeg', ratio: '0.75' })
  expect(height).toBeLessThanOrEqual(2048)
  expect(photo.length).toBeLessThan(500_000)
  const pixels = await sharp(photo).greyscale().raw().toBuffer()
  expect(Math.max(...pixels.subarray(0, width))).toBeLessThan(30)
}

/** Presses what opens the photo picker, and chooses the camera. */
export async function openCamera(page: Page, opener: Locator): Promise<FileChooser> {
  await opener.click()
  const [camera] = await Promise.all([page.waitForEvent('filechooser'), button(page, 'Camera').click()])
  return camera
}

/** Takes a photo, a small one unless given. The caller waits for it to show. */
export async function pickPhoto(page: Page, opener: Locator, photo?: Buffer): Promise<void> {
  const chooser = await openCamera(page, opener)
  await chooser.setFiles({ name: 'image.jpg', mimeType: 'image/jpeg', buffer: photo ?? (await smallPhoto()) })
  await expect(button(page, 'Camera')).toBeHidden()
}

/**
 * Runs in the page: lets the application store all that it has begun to. Its writes take the same way as the rounds here,
 * and begin before them.
 */
async function letItStore(): Promise<void> {
  // The page itself may have lost its databases.
  const frame = document.createElement('iframe')
  frame.hidden = true
  document.body.append(frame)
  const request = (frame.contentWindow as Window).indexedDB.open('sealed-storage')
  await new Promise(done => Object.assign(request, { onsuccess: done }))
  // The application gathers changes for a tenth of a second.
  await new Promise(done => setTimeout(done, 200))
  for (let round = 0; round < 20; round++) {
    await crypto.subtle.digest('SHA-256', new Uint8Array(100_000))
    const transaction = request.result.transaction('entries', 'readwrite')
    transaction.objectStore('entries').count()
    await new Promise(done => Object.assign(transaction, { oncomplete: done }))
  }
  frame.remove()
}

/** Opens the camera, and stays there until the application has stored what it keeps. */
export async function stayAtCamera(page: Page, opener: Locator): Promise<void> {
  await openCamera(page, opener)
  await page.evaluate(letItStore)
}

/**
 * The phone ends the whole browser, and the driver opens the application anew. Its page can do nothing at its end, and its
 * tab's notes are gone.
 */
export async function endBrowser(page: Page): Promise<void> {
  await page.evaluate(() =>
    addEventListener(
      'pagehide',
      event => {
        event.stopImmediatePropagation()
        sessionStorage.clear()
      },
      true,
    ),
  )
  await page.goto('/')
}

/** At the next photo the application tells the driver that the last one was lost, and what he can do. */
export async function expectHint(page: Page, opener: Locator): Promise<void> {
  await opener.click()
  await expect(page.getByText('Your phone closed this page to open the camera')).toBeVisible()
  await button(page, 'CANCEL').click()
  await expect(button(page, 'Camera')).toBeHidden()
}

/**
 * Loses the photo as the camera opens: first the phone ends the page, then the whole browser. `comeBack` leads the driver
 * from the start of the application to the opener, unless that shows by itself.
 */
export async function losePhoto(page: Page, opener: Locator, comeBack?: () => Promise<void>): Promise<void> {
  for (const end of [() => page.reload(), () => endBrowser(page)]) {
    await stayAtCamera(page, opener)
    await end()
    await comeBack?.()
    await expectHint(page, opener)
  }
}
