/*
 * Checks when a page takes over what the company has configured. The first journey changes options
 * at the desk between starts and looks for the headings that depend on them. The second aborts the
 * calls for the settings at the first start, and expects them to be read later without a reload.
 */
import { expect, journey } from './journey'
import { enterNumber, enterPassword, openFirstTime, signInButton } from './steps'
import { goOnline } from './workSteps'

journey('what the company switches on or off shows at the next start', async ({ page, desk, deskPage }) => {
  const foodPage = page.getByRole('heading', { name: 'Get orders instantly' })
  await openFirstTime(page)
  await expect(foodPage).toBeAttached()

  const form = deskPage.getByRole('form', { name: 'Configure the company' })
  await form.getByText('Options').click()
  await form.getByLabel('Food', { exact: true }).uncheck()
  await form.getByRole('button').click()
  await expect(deskPage.getByRole('group').filter({ hasText: 'Configure the company' })).toBeVisible()
  await page.reload()
  await expect(signInButton(page)).toBeVisible()
  await expect(foodPage).toBeHidden()

  await desk.do('configure', { cm_012: 'Y', service_7: 'Y' })
  await page.reload()
  // The splash does not wait for a slow answer, so only the start after that answer must show the change.
  const languages = page.getByRole('heading', { name: 'Change Language' })
  await expect(languages.or(foodPage)).toBeAttached()
  await page.reload()
  await expect(languages).toBeVisible()
})

journey(
  'settings that the first start could not read are read when the network is back',
  async ({ page, phone, desk }) => {
    const foodPage = page.getByRole('heading', { name: 'Get orders instantly' })
    // Stands before the first opening, because a route catches only the calls that are made after
    // it is set.
    await page.route(/service_config|company_region/, route => route.abort())
    await openFirstTime(page)
    await expect(foodPage).toBeHidden()

    await phone.setOffline(true)
    // The routes go while the phone is offline, so that the calls it makes on coming back are no
    // longer aborted.
    await page.unrouteAll()
    await phone.setOffline(false)
    await expect(foodPage).toBeAttached()
    // Without the company's regions the driver could not go online.
    const driver = await desk.driver('ready')
    await enterNumber(page, driver)
    await enterPassword(page, driver.password)
    await goOnline(page)
  },
)
