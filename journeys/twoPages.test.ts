import type { Page, Route } from 'playwright'
import { expect, journey } from './journey'
import { services } from './services'
import { button } from './steps'

const notice = (page: Page) => page.getByRole('heading', { name: 'The app is open elsewhere' })

const takeOver = (page: Page) => button(page, 'USE IT HERE').click()

/** What a page sends to the platform from now on. */
function followCalls(page: Page): string[] {
  const calls: string[] = []
  page.on('request', request => request.url().includes('/api/') && calls.push(request.url()))
  page.on('websocket', socket => calls.push(socket.url()))
  return calls
}

for (const service of services) {
  const { shows } = service

  journey(
    `${service.name}: only one of two pages works, and the job moves to the page that the driver uses`,
    async ({ page, phone, desk }) => {
      await service.startWork(page, desk)
      const second = await phone.newPage()
      const calls = followCalls(second)
      await second.goto('/')
      await expect(notice(second)).toBeVisible()

      await page.bringToFront()
      await service.request(desk)
      await expect(shows.popup(page)).toBeVisible()
      expect(calls).toEqual([])

      // The first page stops. It must not refuse the request that it shows.
      await second.bringToFront()
      await takeOver(second)
      await expect(notice(page)).toBeVisible()
      await service.accept(second)
      await service.pickUp(second, desk)
      await service.drive(desk)

      // The page that works must get its lock back after a reload, before the other page takes it.
      await second.reload()
      await service.reopen?.(second)
      await expect(shows.underWay(second)).toBeVisible()
      await expect(notice(page)).toBeVisible()

      // The first page still has the old request, and must not save it over the running job as it reloads.
      await page.bringToFront()
      await takeOver(page)
      await expect(notice(second)).toBeVisible()
      await service.reopen?.(page)
      await service.end(page, desk)
      if (service.expectFullRoad) await service.expectFullRoad(desk)
      else await expect(shows.fare(page)).toHaveText(service.fullFare)
    },
  )
}

journey('a frozen page loses its lock, and stops working when it wakes', async ({ page, phone, desk }) => {
  await services[0]?.startWork(page, desk)
  // The page's script stands still for as long as this request has no answer.
  const held: Route[] = []
  await page.route('**/freeze', route => held.push(route))
  const frozen = page.evaluate(() => {
    const request = new XMLHttpRequest()
    request.open('GET', '/freeze', false)
    request.send()
  })
  await expect.poll(() => held.length).toBe(1)

  const second = await phone.newPage()
  await second.goto('/')
  await takeOver(second)
  await expect(button(second, 'Offline')).toBeVisible()

  await held[0]?.fulfill({ json: {} })
  await frozen
  await expect(notice(page)).toBeVisible()
  await expect(button(second, 'Offline')).toBeVisible()
})
