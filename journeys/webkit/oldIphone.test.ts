import type { Page } from 'playwright'
import { expect, journey } from '../journey'
import { cameraPhoto, expectUpright, pickPhoto } from '../photoSteps'
import { button, openFirstTime, signIn } from '../steps'
import { accept, shortTrip, untilLinked } from '../taxiSteps'
import { goOnline, offlineButton } from '../workSteps'
import { renewWorker } from './frontSteps'
import { takeWebKit } from './takeWebKit'

/** Whether the page has the newest service worker that the server has. */
const hasNewestWorker = (page: Page) =>
  page.evaluate(async () => {
    const registration = await navigator.serviceWorker.ready
    await registration.update()
    return !registration.installing && !registration.waiting
  })

takeWebKit({ isOld: true })
journey.override('serviceWorkers', 'allow')

journey(
  'an iPhone with iOS 16.4 signs in, starts from its own files, and takes a job',
  async ({ page, desk }) => {
    await signIn(page, await desk.driver('ready'))
    await goOnline(page)
    await expect.poll(() => hasNewestWorker(page)).toBe(true)
    await renewWorker(page)
    await page.reload()
    await expect(offlineButton(page)).toBeVisible()
    expect(await page.evaluate(() => !!navigator.serviceWorker.controller)).toBe(true)
    await untilLinked(desk)
    await desk.do('request', shortTrip)
    await accept(page)
    await expect.poll(() => hasNewestWorker(page)).toBe(true)
  },
)

journey('a photo that was taken on an iPhone with iOS 16.4 stands upright', async ({ page }) => {
  await openFirstTime(page)
  await button(page, 'REGISTER').click()
  await pickPhoto(page, button(page, 'Profile photo'), await cameraPhoto())
  const photo = button(page, 'Profile photo').locator('img[src^="data:image/jpeg"]')
  const source = await photo.evaluate(picture => (picture as HTMLImageElement).src)
  await expectUpright(Buffer.from(source.replace(/.*,/, ''), 'base64'))
})
