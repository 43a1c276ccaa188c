/*
 * Checks the desk, a page beside the phone that lists calls to the server, offers actions as forms
 * and shows what is stored in panels. A journey hands out the phone, the desk's page and `desk`,
 * which runs actions without that page, so what one side starts can be checked on the other. The
 * last test needs no browser: it sends requests of its own to the injected address and expects
 * refusals.
 */
import { inject, test } from 'vitest'
import { WebSocket } from 'ws'
import { expect, journey } from './journey'
import { openFirstTime } from './steps'

journey('the desk shows each call to the server, unknown ones in red', async ({ page, phone, deskPage }) => {
  await openFirstTime(page)
  const call = deskPage.getByRole('group').filter({ hasText: 'GET /api/v3.2/base/company_region' })
  await call.click()
  await expect(call).toContainText('"company_id": "900"')
  await expect(call).toContainText('"app_info"')

  // This goes out from the phone's request context, so no screen of the application has to make
  // such a call.
  await phone.request.put('/api/v3.2/nobody/knows', { data: { id: 5 } })
  const unknown = deskPage.getByText('PUT /api/v3.2/nobody/knows')
  await expect(unknown).toHaveCSS('color', 'rgb(195, 20, 28)')
})

journey('a button of the desk does what a test does over HTTP', async ({ phone, desk, deskPage }) => {
  const form = deskPage.getByRole('form', { name: 'Tap a notification' })
  await form.getByText('Options').click()
  await form.getByLabel('title').fill('New prices')
  await form.getByRole('button').click()
  await expect(deskPage.getByRole('group').filter({ hasText: 'Tap a notification' })).toBeVisible()
  const opening = async () => (await phone.request.get('/api/push/opening')).json()
  // Only a title was given, so the type `chat` is a default. The first read takes the opening
  // away, and the second one gets null.
  expect(await opening()).toMatchObject({ title: 'New prices', data: { type: 'chat' } })
  expect(await opening()).toBeNull()

  await desk.do('push', { title: 'Old prices' })
  expect(await opening()).toMatchObject({ title: 'Old prices', data: { type: 'chat' } })
})

journey(
  'the desk says why an action is not possible now, how things are set, and what the panels hold',
  async ({ desk, deskPage }) => {
    const cancel = deskPage.getByRole('form', { name: 'Cancel a trip' })
    await expect(cancel).toContainText('No trip is open')
    await expect(cancel.getByRole('button')).toBeDisabled()
    // A form that is not visible has no box and gives NaN. No comparison with NaN holds, so the
    // test fails then too.
    const topOf = async (name: string) =>
      Number((await deskPage.getByRole('form', { name }).boundingBox())?.y)
    expect(await topOf('Configure the company')).toBeLessThan(await topOf('Cancel a trip'))

    const autopilot = deskPage.getByRole('form', { name: 'Let requests come' }).getByRole('checkbox')
    await expect(autopilot).not.toBeChecked()
    await desk.do('autopilot', { on: 'Y' })
    await expect(autopilot).toBeChecked()

    // Added as binary fractions, 0.1 and 0.2 give 0.30000000000000004. The exact 0.3 expected
    // below does not allow such a remainder.
    await desk.do('wallet', { amount: '0.1' })
    await desk.do('wallet', { amount: '0.2' })
    await expect(deskPage.getByRole('region', { name: 'Wallets' })).toContainText('Ada0.3Booked')
    expect(await desk.panel('Wallets')).toEqual([['Ada', 0.3, 'Booked by the company: 0.2, done']])
  },
)

journey('in half a window the desk begins with its drivers, and runs off no side', async ({ deskPage }) => {
  await deskPage.setViewportSize({ width: 720, height: 900 })
  await expect(deskPage.getByRole('cell', { name: 'Ada Marsh' })).toBeInViewport()
  // Content wider than the window would raise `scrollWidth` above 720.
  expect(await deskPage.evaluate(() => document.documentElement.scrollWidth)).toBe(720)
})

journey(
  'the second origin serves the same world, but not the application',
  async ({ deskPage, desk, world, address }) => {
    const other = `http://${world}.elsewhere.localhost:${new URL(address).port}`
    expect((await deskPage.goto(`${other}/index.html`))?.status()).toBe(404)
    // The desk of this world has logged the request to the other host, so both hosts lead to one
    // world.
    expect(await desk.log()).toContainEqual(expect.objectContaining({ title: 'GET /index.html' }))
  },
)

test('a page of another origin neither works the desk nor opens the live link', async () => {
  const address = inject('address')
  const headers = { origin: 'http://elsewhere.example' }
  const { status } = await fetch(`${address}desk/autopilot`, { method: 'POST', headers, body: '{"on":"N"}' })
  expect(status).toBe(403)
  // Somebody may have a name of his own lead to this machine. Its pages have an origin that fits that name.
  for (const other of [headers, { host: 'elsewhere.example', ...headers }]) {
    const link = new WebSocket(`${address.replace('http', 'ws')}mqtt`, { headers: other })
    // A refused handshake raises `error`. If the link opened instead, this promise would never
    // settle and the test would run into its time limit.
    const refusal = await new Promise(resolve => link.once('error', resolve))
    expect(String(refusal)).toContain('403')
  }
})
