/*
 * Checks what survives when the phone ends the whole browser while the camera is open. Both
 * journeys open the application, fill something in, go to the camera and call `kill`, then open a
 * second browser on the same profile folder and look for the earlier input. What they find there
 * can only have come from the disk or the server, since the first process is gone.
 */
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium, type Page } from 'playwright'
import { testChromium } from '../scripts/chromium.mjs'
import { pictureIn, sign } from './deliverySteps'
import { expect, journey, newPhone } from './journey'
import { expectHint, pickPhoto, stayAtCamera } from './photoSteps'
import { parcel } from './services'
import { button, openFirstTime } from './steps'

/** Opens the application in a browser that keeps its data. `kill` ends the browser's process, with all that it was doing. */
const withOwnBrowser = journey.extend(
  'openBrowser',
  async ({ steps, world, address, serviceWorkers, isDrawn }, { onCleanup }) => {
    // One folder serves every browser that a test opens, which is what carries the data across.
    const profile = await mkdtemp(join(tmpdir(), 'profile-'))
    // Each opening replaces this, so the cleanup closes the latest browser.
    let end = async () => {}
    // The browser must end before its folder goes, since it still writes there. Files may stay
    // locked for a moment after that, hence the retries.
    onCleanup(async () => {
      await end()
      await rm(profile, { recursive: true, force: true, maxRetries: 20 })
    })
    // `newPhone` asks a browser for a context. This object answers with one that lives in the
    // profile folder, where an ordinary context would forget everything.
    const browser = {
      newContext: (options: object) =>
        chromium.launchPersistentContext(profile, { ...testChromium, ...options }),
    }
    return async () => {
      const phone = await newPhone({ browser, steps, world, address, serviceWorkers, isDrawn })
      end = () => phone.close()
      const page = await phone.newPage()
      async function kill(): Promise<void> {
        // The wait starts before the crash, or the event could pass unnoticed.
        const hasEnded = phone.waitForEvent('close')
        const line = await phone.browser()?.newBrowserCDPSession()
        // The browser cannot answer any more.
        line?.send('Browser.crash').catch(() => {})
        await hasEnded
      }
      return { page, kill }
    }
  },
)

/**
 * A picture counts only if its source is the JPEG data itself.
 */
const photoIn = (page: Page, name: string) => button(page, name).locator('img[src^="data:image/jpeg"]')

withOwnBrowser(
  'the phone ends its whole browser at the camera, and the newcomer finds his form with its photo',
  async ({ openBrowser }) => {
    const first = await openBrowser()
    await openFirstTime(first.page)
    await button(first.page, 'REGISTER').click()
    await first.page.getByRole('textbox', { name: 'First name' }).fill('Jo')
    await pickPhoto(first.page, button(first.page, 'Profile photo'))
    await expect(photoIn(first.page, 'Profile photo')).toBeAttached()
    await stayAtCamera(first.page, button(first.page, 'Profile photo'))
    await first.kill()

    const { page } = await openBrowser()
    // The page is opened plainly here, since the steps of a first opening are over for this
    // profile.
    await page.goto('/')
    await expect(page.getByRole('textbox', { name: 'First name' })).toHaveValue('Jo')
    await expect(photoIn(page, 'Profile photo')).toBeAttached()
    await expectHint(page, button(page, 'Profile photo'))
  },
)

withOwnBrowser(
  'the phone ends its whole browser at the camera, and the courier finds the signature, and the way round',
  async ({ openBrowser, desk }) => {
    const first = await openBrowser()
    await parcel.startWork(first.page, desk)
    await parcel.request(desk)
    await parcel.accept(first.page)
    await button(first.page, 'ARRIVED').click()
    await button(first.page, 'PARCEL RECEIVED').click()
    await sign(first.page)
    await stayAtCamera(first.page, button(first.page, 'Upload Image'))
    await first.kill()

    const { page } = await openBrowser()
    await page.goto('/')
    // The proof screen has to be opened again by hand, and the signature must be there without a
    // new one.
    await button(page, 'PARCEL RECEIVED').click()
    await expect(pictureIn(page, 'Upload Signature')).toBeAttached()
    await expectHint(page, button(page, 'Upload Image'))
  },
)
