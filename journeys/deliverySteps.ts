import type { Page } from 'playwright'
import { drag } from './finger'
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

/** Signs with a finger that still moves as it leaves the pad, while a thumb rests on the phone. */
export async function sign(page: Page): Promise<void> {
  await button(page, 'Upload Signature').click()
  const pad = page.getByRole('img', { name: 'E-Sign' })
  // The pad has to slide into its place first.
  await pad.click({ trial: true })
  const [thumb, start, end] = [
    { x: 4, y: 600 },
    { x: 60, y: 300 },
    { x: 235, y: 340 },
  ]
  await drag(page, [thumb, thumb], [start, end])
  await button(page, 'DONE').click()
  await expect(pictureIn(page, 'Upload Signature')).toBeAttached()
}

export const handOver = (page: Page) => button(page, 'NEXT').click()

export async function proveByPhoto(page: Page): Promise<void> {
  await takePhoto(page)
  await handOver(page)
}

export const confirmCash = (page: Page) => button(page, 'PROCEED TO CONFIRM').click()
