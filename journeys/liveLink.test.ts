import { expect, journey } from './journey'
import { openSignedIn } from './signedIn'
import { button } from './steps'
import { accept, arrive, complete, FULL_FARE, setOut, shortTrip, startWork } from './taxiSteps'
import { changeTimers } from './timers'
import { goOffline, goOnline } from './workSteps'

journey(
  'the live link is there while the driver is online, and comes back after a loss',
  async ({ page, desk }) => {
    const driver = await desk.driver('ready')
    const events = async () => (await desk.log()).filter(({ kind }) => kind === 'link')
    const connections = async () => (await events()).filter(({ title }) => title.endsWith('connects'))
    const farewells = async () => (await events()).filter(({ title }) => title === 'local_disconnect')
    const topics = async () => (await desk.driver(driver.state)).topics

    await openSignedIn(page, driver)
    await goOnline(page)
    await expect.poll(topics).toBe('users/900/1')
    const [connection] = await connections()
    expect(connection?.details).toEqual({
      client_id: expect.stringMatching(/^1_900_\d{10}$/),
      clean: false,
      keepalive: 30,
      username: '',
      will: {
        topic: 'local_disconnect',
        payload: { user_id: 1, user_type: '2', company_id: '900' },
        qos: 1,
      },
    })

    await desk.do('cut', { seconds: '600' })
    await expect.poll(topics).toBe('')
    expect(await farewells()).toHaveLength(1)
    await desk.do('cut')
    await expect.poll(topics).toBe('users/900/1')
    const names = async () =>
      (await connections()).map(({ details }) => [Object(details).client_id, Object(details).clean])
    const name = (await names())[0]?.[0]
    expect(await names()).toEqual([
      [name, false],
      [name, false],
    ])

    await goOffline(page)
    await expect.poll(topics).toBe('')
    // A clean session: from now on the broker keeps no messages for the driver.
    await expect.poll(async () => (await names()).at(-1)).toEqual([name, true])
    // Only the lost link has left a farewell. This time the phone has closed the link itself.
    expect(await farewells()).toHaveLength(1)
  },
)

journey(
  'a trip goes on while the broker restarts, and the link comes back by itself',
  async ({ page, desk }) => {
    const topics = async () => (await desk.driver('ready')).topics
    const retry = button(page, 'RETRY')
    await startWork(page, desk)
    await desk.do('request', shortTrip)
    await accept(page)
    await arrive(page)
    await setOut(page)
    await desk.do('cut', { seconds: '600' })
    await expect(retry).toBeVisible()
    await desk.do('drive', { to: 'Central Station', speed: '100' })
    await expect(page.getByText(/^0\.[3-5]\d km$/)).toBeVisible()
    await desk.do('cut')
    await expect(retry).toBeHidden()
    expect(await topics()).toMatch('users/')
    await expect.poll(async () => (await desk.driver('ready')).place?.address).toMatch('Dove Street')
    await complete(page)
    await expect(page.getByRole('list', { name: 'Fare' })).toContainText(FULL_FARE)
  },
)

journey('RETRY brings the link back before it comes back by itself', async ({ page, desk }) => {
  await startWork(page, desk)
  await desk.do('cut', { seconds: '600' })
  await button(page, 'RETRY').click()
  await desk.do('cut')
  await expect.poll(async () => (await desk.driver('ready')).topics).toMatch('users/')
  await expect(button(page, 'RETRY')).toBeHidden()
  // Nothing may bring the link back once the driver has gone offline.
  await goOffline(page)
  await expect.poll(async () => (await desk.driver('ready')).topics).toBe('')
})

journey(
  'a link that was begun in a dead spot holds up neither RETRY nor the link that comes by itself',
  async ({ page, phone, desk }) => {
    const topics = async () => (await desk.driver('ready')).topics
    // The phone would give such a link up after half a minute.
    await phone.addInitScript(changeTimers, { waits: [30_000], times: 1000 })
    await startWork(page, desk)
    await expect.poll(topics).toMatch('users/')
    await desk.do('hush', { answers: 'N' })
    await desk.do('cut')
    await expect(button(page, 'RETRY')).toBeVisible()
    await desk.do('hush', { answers: 'Y' })
    await button(page, 'RETRY').click()
    await expect.poll(topics).toMatch('users/')

    await page.route('**', route => (route.request().method() === 'HEAD' ? route.abort() : route.fallback()))
    const nextLink = page.waitForEvent('websocket')
    await desk.do('hush', { answers: 'N' })
    await desk.do('cut')
    await nextLink
    await desk.do('hush', { answers: 'Y' })
    await page.unrouteAll()
    await expect.poll(topics).toMatch('users/')
  },
)
