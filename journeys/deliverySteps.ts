import type { Page } from 'playwright'
import { expect } from './journey'
import { pickPhoto } from './photoSteps'
import { button } from './steps'

export const tab = (page: Page, name: string) => page.getByRole('tab', { name })

/** The picture that a tile of the proof screen shows. */
export const pictureIn = (page: Page, tile: string) => button(page, tile).locator('img')

export async function takePhoto(page: Page): Promise<void> {
  await pickPhoto(page, button(page, 'Upload Image'))
  await expect(pictureIn(page, 'Upload Image')).toBeAttached()
}

/** With a finger that is still moving as it leaves the pad, and presses DONE at once. */
export async function sign(page: Page): Promise<void> {
  await button(page, 'Upload Signature').click()
  const pad = page.getByRole('img', { name: 'E-Sign' })
  // Waits until the pad has slid into its place.
  await pad.hover()
  const done = await button(page, 'DONE').boundingBox()
  if (!done) throw new Error('There is no DONE')
  const finger = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints })
  await touch('touchStart', { x: 60, y: 300 })
  for (const x of [85, 110, 135, 160, 185, 210, 235]) await touch('touchMove', { x, y: 300 + (x % 50) })
  await touch('touchEnd')
  await touch('touchStart', { x: done.x + done.width / 2, y: done.y + done.height / 2 })
  await touch('touchEnd')
  await finger.detach()
  await expect(pictureIn(page, 'Upload Signature')).toBeAttached()
}

export const handOver = (page: Page) => button(page, 'NEXT').click()

export async function proveByPhoto(page: Page): Promise<void> {
  await takePhoto(page)
  await handOver(page)
}

export const confirmCash = (page: Page) => button(page, 'PROCEED TO CONFIRM').click()
