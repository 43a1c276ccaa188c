import { expect, journey } from './journey'
import { openSignedIn } from './signedIn'
import { button } from './steps'
import { goOffline, goOnline } from './workSteps'

journey(
  'a driver is linked to the platform while he is online, and links himself again after a loss',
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

    await desk.do('cut')
    await expect.poll(topics).toBe('')
    await button(page, 'RETRY').click()
    await expect(button(page, 'RETRY')).toBeHidden()
    expect(await farewells()).toHaveLength(1)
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
    // From now on the broker keeps nothing for him.
    await expect.poll(async () => (await names()).at(-1)).toEqual([name, true])
    // He has said good-bye himself.
    expect(await farewells()).toHaveLength(1)
  },
)
