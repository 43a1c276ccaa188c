import { expect, journey } from '../journey'
import { signIn } from '../steps'
import { accept, shortTrip, untilLinked } from '../taxiSteps'
import { goOnline, offlineButton } from '../workSteps'
import { takeWebKit } from './takeWebKit'

takeWebKit({ isOld: true })
journey.override('serviceWorkers', 'allow')

journey(
  'an iPhone with iOS 16.4 signs in, starts from its own files, and takes a job',
  async ({ page, desk }) => {
    await signIn(page, await desk.driver('ready'))
    await goOnline(page)
    await page.evaluate(() => navigator.serviceWorker.ready.then(() => {}))
    await page.reload()
    await expect(offlineButton(page)).toBeVisible()
    expect(await page.evaluate(() => !!navigator.serviceWorker.controller)).toBe(true)
    await untilLinked(desk)
    await desk.do('request', shortTrip)
    await accept(page)
  },
)
