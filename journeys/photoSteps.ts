import type { FileChooser, Locator, Page } from 'playwright'
import sharp from 'sharp'
import { expect } from './journey'
import { button } from './steps'

const smallPhoto = () =>
  sharp({ create: { width: 320, height: 240, channels: 3, background: '#4682b4' } })
    .jpeg()
    .toBuffer()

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

/** Loses the page as the camera opens. At the next photo the application tells the driver so. */
export async function losePhoto(page: Page, opener: Locator): Promise<void> {
  await openCamera(page, opener)
  await page.reload()
  await opener.click()
  await expect(page.getByText('Your phone closed this page to open the camera')).toBeVisible()
  await button(page, 'CANCEL').click()
  await expect(button(page, 'Camera')).toBeHidden()
}
