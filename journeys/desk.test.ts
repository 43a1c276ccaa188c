import { expect } from 'playwright/test'
import { journey } from './journey'
import { openFirstTime } from './steps'

journey('the desk shows each call as it arrives, unknown ones in red', async ({ page, phone }) => {
  const desk = await phone.newPage()
  await desk.goto('/desk')
  await openFirstTime(page)
  const call = desk.getByRole('group').filter({ hasText: 'GET /api/v3.2/base/company_region' })
  await call.click()
  await expect(call).toContainText('"company_id": "900"')
  await expect(call).toContainText('"app_info"')

  await phone.request.put('/api/v3.2/nobody/knows', { data: { id: 5 } })
  const unknown = desk.getByText('PUT /api/v3.2/nobody/knows')
  await expect(unknown).toHaveCSS('color', 'rgb(195, 20, 28)')
})

journey('a button of the desk does what a test does over HTTP', async ({ phone, desk }) => {
  const page = await phone.newPage()
  await page.goto('/desk')
  await page.getByLabel('title').fill('New prices')
  await page.getByRole('button', { name: 'Tap a notification' }).click()
  await expect(page.getByRole('group').filter({ hasText: 'Tap a notification' })).toBeVisible()
  const opening = async () => (await phone.request.get('/api/push/opening')).json()
  expect(await opening()).toMatchObject({ title: 'New prices', data: { type: 'chat' } })
  expect(await opening()).toBeNull()

  await desk.do('push', { title: 'Old prices' })
  expect(await opening()).toMatchObject({ title: 'Old prices', data: { type: 'chat' } })
})
