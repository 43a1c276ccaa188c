import { expect, journey } from './journey'
import { openFirstTime, signInButton } from './steps'

journey('what the company switches shows at the next start', async ({ page, desk, deskPage }) => {
  const foodPage = page.getByRole('heading', { name: 'Get orders instantly' })
  await openFirstTime(page)
  await expect(foodPage).toBeAttached()

  const form = deskPage.getByRole('form', { name: 'Configure the company' })
  await form.getByLabel('Food', { exact: true }).uncheck()
  await form.getByRole('button').click()
  await expect(deskPage.getByRole('group').filter({ hasText: 'Configure the company' })).toBeVisible()
  await page.reload()
  await expect(signInButton(page)).toBeVisible()
  await expect(foodPage).toBeHidden()

  await desk.do('configure', { cm_012: 'Y' })
  await page.reload()
  await expect(page.getByRole('heading', { name: 'ChangeLanguage' })).toBeVisible()
})
