import { expect, journey } from './journey'
import { openFirstTime } from './steps'

journey(
  'a push message shows on the page, and on the phone once notifications are allowed',
  async ({ page, phone, desk }) => {
    await openFirstTime(page)
    const tray = page.getByRole('region', { name: 'Notifications' })
    await desk.do('message', { title: 'Prices', message: 'They went up' })
    await tray.getByRole('button', { name: 'Prices They went up' }).click()
    await expect(tray).toBeHidden()

    await phone.grantPermissions(['notifications'])
    await desk.do('message', { title: 'Roads', message: 'The bridge is closed' })
    const onPhone = () =>
      page.evaluate(async () => {
        const worker = await navigator.serviceWorker.getRegistration()
        return (await worker?.getNotifications())?.map(({ title, body }) => [title, body])
      })
    await expect.poll(onPhone).toEqual([['Roads', 'The bridge is closed']])
    await expect(tray).toBeHidden()
  },
)
