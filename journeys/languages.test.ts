import { ArabicStrings3 as arabic } from '#/strings/tables/ArabicStrings3'
import { FrenchStrings as french } from '#/strings/tables/FrenchStrings'
import { PolishStrings as polish } from '#/strings/tables/PolishStrings'
import { openFromMenu } from './accountSteps'
import { heldFiles, untilHeld } from './buildSteps'
import { walkFullEdition } from './fullEdition'
import { expect, journey } from './journey'
import { choose, restart, UNTIL_WORDS } from './languageSteps'
import { openSignedIn } from './signedIn'
import { button, closeApplication, locationNotice } from './steps'
import { driveTo, expectTrips, shortTrip, swipe, untilLinked } from './taxiSteps'
import { changeTimers } from './timers'
import { takeWholeBrowser } from './wholeBrowser'
import { onlineButton } from './workSteps'

walkFullEdition()
takeWholeBrowser()
journey.override('serviceWorkers', 'allow')

journey(
  'only the language of the first start is fetched, and later it is there without a network',
  async ({ page, phone }) => {
    await page.goto('/')
    await locationNotice(page).getByRole('button').click()
    await choose(page, 'Polski')
    await expect(button(page, polish.btnSignIn)).toBeVisible()

    await untilHeld(page)
    const tables = async () => (await heldFiles(page)).flatMap(file => /\w+Strings\d?(?=-)/.exec(file) ?? [])
    await expect.poll(tables).toEqual(['PolishStrings'])
    await closeApplication(page)
    await phone.setOffline(true)
    await phone.addInitScript(changeTimers, UNTIL_WORDS)
    await phone.route('**', route => (route.request().serviceWorker() ? route.abort() : route.fallback()))
    await page.goto('/')
    await expect(button(page, polish.btnSignIn)).toBeVisible()
    await expect(page.locator('html')).toHaveAttribute('lang', 'pl')
  },
)

journey('French needs no restart, and the dates and the server use it, too', async ({ page, desk }) => {
  await openSignedIn(page, await desk.driver('ready'))
  let starts = 0
  page.on('load', () => starts++)
  await openFromMenu(page, 'Settings', 'Change Language')
  const told = page.waitForRequest(request => request.method() === 'PUT' && /auth\/user/.test(request.url()))
  await choose(page, 'Français')
  expect((await told).headers()['accept-language']).toBe('fr')
  expect((await told).postDataJSON()).toEqual({ language: '3' })

  await expect(button(page, french.GoOnline)).toBeVisible()
  await openFromMenu(page, french.NotificationsHeaderTitle)
  await expect(
    page
      .getByText(
        /(janv|févr|mars|avr|mai|juin|juil|août|sept|oct|nov|déc)\.? \d|(lun|mar|mer|jeu|ven|sam|dim)\./,
      )
      .first(),
  ).toBeVisible()
  expect(starts).toBe(0)
})

journey('a whole trip works in Arabic, for which restarts turn the layout', async ({ page, phone, desk }) => {
  await phone.addInitScript(changeTimers, UNTIL_WORDS)
  await openSignedIn(page, await desk.driver('ready'))
  await openFromMenu(page, 'Settings', 'Change Language')
  await choose(page, 'العربية')
  await expect(page.getByText(arabic.languageChangeMsg)).toBeVisible()
  await expect(page.locator('html')).not.toHaveAttribute('dir', 'rtl')
  await restart(page, arabic.btnOkay, 'rtl')

  await button(page, arabic.GoOnline).click()
  await untilLinked(desk)
  await desk.do('request', shortTrip)
  await button(page, arabic.btnACCEPT).click()
  for (const step of [arabic.arrived, arabic.start_ride]) await swipe(page, new RegExp(step.trim()))
  await expect(page.getByRole('button', { name: arabic.btnCOMPLETE })).toBeVisible()
  await driveTo(desk, 'Central Station', 'Dove Street')
  await swipe(page, arabic.btnCOMPLETE)
  await button(page, arabic.yes).click()
  await button(page, arabic.btnRATERIDER).click()
  await expectTrips(desk, 'completed')
  await button(page, arabic.Offline).click()
  await page.getByRole('dialog').getByRole('button', { name: arabic.yes }).click()
  await expect(button(page, arabic.GoOnline)).toBeVisible()
  const other = await phone.newPage()
  await other.goto('/')
  await expect(button(other, arabic.use_here)).toBeVisible()
  await other.close()

  await page.goto('/returned.html')
  await page.getByRole('link', { name: 'العودة إلى التطبيق' }).click()
  await expect(button(page, arabic.GoOnline)).toBeVisible()
  expect(JSON.stringify(await desk.log())).not.toMatch(/[٠-٩۰-۹]|%D9%A\d|%DB%B\d/)

  await openFromMenu(page, arabic.SettingHeaderTitle, arabic.changelanguage)
  await choose(page, 'English', arabic.btndone)
  await restart(page, 'OKAY', 'ltr')
  await expect(onlineButton(page)).toBeVisible()
})
