import type { Page } from 'playwright'
import * as food from './foodSteps'
import { type Desk, expect, journey } from './journey'
import { type Service, services } from './services'
import { button, closeApplication, enterNumber, enterPassword } from './steps'
import { offlineButton, onlineButton } from './workSteps'

/** The server does not know the session any more. */
async function loseSession(page: Page, desk: Desk): Promise<void> {
  await closeApplication(page)
  await desk.do('disturb', { answer: 'HTTP 401' })
  await page.goto('/')
  await button(page, 'OKAY').click()
  const driver = await desk.driver('ready')
  await enterNumber(page, driver)
  await enterPassword(page, driver.password)
}

/** What takes an idle driver offline. */
const troubles: Record<string, string>[] = [{ debts: 'Y' }, { plan: 'expired' }]

async function reopen({ reopen: open }: Service, page: Page): Promise<void> {
  if (open) await open(page)
}

for (const service of services)
  journey(
    `${service.name}: nothing takes a driver from his job, and then all of it acts`,
    async ({ page, desk }) => {
      const { shows } = service
      await service.startWork(page, desk)
      await service.request(desk)
      await service.accept(page)
      for (const trouble of troubles) {
        await desk.do('driver', trouble)
        await desk.do('message', { type: 'account_blocked' })
        await page.reload()
        await reopen(service, page)
        await expect(shows.accepted(page)).toBeVisible()
        await desk.do('driver', { debts: 'N', plan: 'runs' })
      }
      await loseSession(page, desk)
      await reopen(service, page)
      await service.pickUp(page, desk)
      await service.drive(desk)
      await service.end(page, desk)
      await page.reload()
      await expect(shows.doneButton(page)).toBeVisible()
      await desk.do('message', { type: 'account_blocked' })
      await shows.doneButton(page).click()
      await expect(onlineButton(page)).toBeVisible()
      await service.expectJobs(desk, 'completed')
    },
  )

journey(
  'a courier finishes his second order though the first has taken him over his limit',
  async ({ page, desk }) => {
    await food.startWork(page, desk)
    await food.order(desk)
    await food.accept(page)
    await food.order(desk)
    await button(page, 'ACCEPT').click()
    await expect(food.pickupCard(page)).toContainText('#5001')
    await food.pickUp(page, desk, '5001')
    await desk.do('jump', { to: 'Central Station' })
    await food.collectAndComplete(page)
    await desk.do('message', { type: 'account_blocked' })
    await button(page, 'RATE').click()

    // He himself may leave, and comes back to it.
    await button(page, 'Back').click()
    await offlineButton(page).click()
    await expect(page.getByText('You still have work in hand: Delivery.')).toBeVisible()
    await button(page, 'YES').click()
    await page.reload()
    await onlineButton(page).click()
    await food.openFromList(page, 5002)
    await desk.do('jump', { to: 'The Copper Pot' })
    await food.pickUp(page, desk, '5002')
    await desk.do('jump', { to: 'Central Station' })
    await food.collectAndComplete(page)
    await button(page, 'RATE').click()
    await expect(offlineButton(page)).toBeVisible()
    await food.foodService.expectJobs(desk, 'completed', 'completed')
  },
)
