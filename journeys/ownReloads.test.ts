/*
 * Checks that a driver whose position was refused can go online after he changes his settings and
 * comes back, because the page then loads anew.
 */
import { expect, journey } from './journey'
import { openSignedIn } from './signedIn'
import { useIPhone } from './steps'
import { comeBack, goOnline } from './workSteps'

journey(
  'a driver who allows his position only in the settings of his iPhone can go online',
  async ({ page, desk }) => {
    await useIPhone(page)
    // An iPhone keeps a refusal for as long as the page lives, whatever the settings say by then.
    await page.addInitScript(() => {
      // This script runs at each load, so once the entry is set the next load keeps the browser's
      // real function.
      if (localStorage.getItem('settings') === 'allowed') return
      const refuse: Geolocation['getCurrentPosition'] = (_done, fail) =>
        setTimeout(() => fail?.({ code: 1, PERMISSION_DENIED: 1 } as GeolocationPositionError))
      Geolocation.prototype.getCurrentPosition = refuse
    })
    await openSignedIn(page, await desk.driver('ready'))
    await page
      .getByRole('alertdialog', { name: 'Location Permission' })
      .getByRole('button', { name: /settings/i })
      .click()
    await expect(page.getByRole('alertdialog')).toContainText('Location Services')
    // Listening starts before the driver comes back, as the reload may follow at once.
    const reload = page.waitForEvent('domcontentloaded')
    await page.evaluate(() => localStorage.setItem('settings', 'allowed'))
    await comeBack(page)
    await reload
    await goOnline(page)
  },
)
