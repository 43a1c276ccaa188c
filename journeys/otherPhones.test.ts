/*
 * Plays two journeys on a page set up by useIPhone before anything is opened: one goes back and
 * then opens a document, the other picks a map application that cannot be opened.
 */
import { openFromMenu } from './accountSteps'
import { expect, journey } from './journey'
import { openSignedIn } from './signedIn'
import { button, useIPhone } from './steps'
import { shortTrip, startWork } from './taxiSteps'
import { onlineButton } from './workSteps'

journey(
  'on an iPhone a swipe back never closes the application, and a document opens beside it',
  async ({ page, phone, desk }) => {
    await useIPhone(page)
    await openSignedIn(page, await desk.driver('ready'))
    await page.goBack()
    await expect(onlineButton(page)).toBeVisible()
    await openFromMenu(page, 'Settings', 'Personal Document')
    // The wait starts together with the tap, since a page that opens at once would be missed by a
    // later one. The first page must still show its button afterwards.
    const [document] = await Promise.all([phone.waitForEvent('page'), button(page, 'Download').click()])
    expect(document.url()).toMatch('/sample_documents/')
    await expect(button(page, 'Download')).toBeVisible()
  },
)

journey('on an iPhone without Waze the driver is asked again', async ({ page, desk }) => {
  await useIPhone(page)
  await startWork(page, desk)
  await desk.do('request', shortTrip)
  await button(page, 'ACCEPT').click()
  await button(page, 'Navigation').click()
  await button(page, 'Waze Maps').click()
  await expect(page.getByRole('dialog')).toContainText('Unable to open Waze')
  await expect(button(page, 'Google Maps')).toBeVisible()
})
