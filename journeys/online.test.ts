import { expect, journey } from './journey'
import { button, signIn, signInButton } from './steps'
import { goOffline, goOnline } from './workSteps'

journey('a driver works his way through a day', async ({ page, desk, deskPage }) => {
  const driver = await desk.driver('ready')
  const road = deskPage.getByRole('region', { name: 'On the road' })
  const row = road.getByRole('row', { name: driver.name })
  await signIn(page, driver)
  await goOnline(page)
  await expect(row).toContainText('Taxi')
  await expect(row).toContainText('Grand Street')
  await expect(road.getByRole('img', { name: driver.name })).toBeVisible()

  await desk.do('drive', { to: 'Central Station', speed: '150' })
  await expect(row).toContainText('Dove Street')
  await expect(row).toContainText('Central Station')
  await expect(button(page, 'You are in Queue View More')).toBeVisible()

  await goOffline(page)
  await expect(row).toContainText('offline')
  await expect(row).toContainText(/00:\d\d:\d\d/)
  await expect(row).not.toContainText('Central Station')

  await button(page, 'Menu').click()
  await button(page, 'Logout').click()
  await button(page, 'Yes').click()
  await expect(signInButton(page)).toBeVisible()
})

const MINUTE = 60

journey('after a reload a driver is online again, and his hours go on', async ({ page, desk }) => {
  const driver = () => desk.driver('ready')
  const workFor = async (minutes: number, place: string, address: RegExp) => {
    await page.clock.fastForward(minutes * MINUTE * 1000)
    await desk.do('jump', { to: place })
    await expect.poll(async () => (await driver()).place?.address).toMatch(address)
  }
  await page.clock.install()
  await signIn(page, await driver())
  const start = Date.now()
  await goOnline(page)
  await workFor(0, 'Central Station', /Dove Street/)
  await workFor(1, 'Town Hall', /Grand Street/)
  await page.reload()
  await workFor(0, 'Central Station', /Dove Street/)
  await workFor(1, 'Town Hall', /Grand Street/)
  await goOffline(page)

  const hours = async () => Object.values((await driver()).hours)
  await expect.poll(hours).toHaveLength(1)
  const [seconds = 0] = await hours()
  expect(seconds).toBeGreaterThanOrEqual(2 * MINUTE)
  expect(seconds).toBeLessThan(2 * MINUTE + (Date.now() - start) / 1000 + 1)
})
