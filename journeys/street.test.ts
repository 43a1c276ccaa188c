/*
 * Takes a driver through work that no rider's request begins: street pickups, a queue, saved
 * places and a destination of his own. Each journey starts work, presses the buttons by their
 * names and checks what the page then shows. The desk sets up the company, moves the driver and
 * reports trips and calls. The steps for the estimate and the search fit together, because the
 * first leaves the choice of a destination open and the second makes it.
 */
import type { Page } from 'playwright'
import { type Desk, expect, journey } from './journey'
import { button } from './steps'
import { complete, expectTrips, startWork } from './taxiSteps'
import { offlineButton } from './workSteps'

/**
 * Unlike button, this takes a string as any part of the name and ignores its case. Patterns serve
 * for names that also carry an address or an amount.
 */
const buttonWith = (page: Page, name: string | RegExp) => page.getByRole('button', { name })

async function searchFor(page: Page, place: string): Promise<void> {
  await expect(page.getByRole('dialog')).toBeHidden()
  await page.getByRole('textbox', { name: 'Search here' }).fill(place)
  // A result bears the place twice at the start of its name, so 'Central Station' is sought as
  // 'Central Station Central Station', and a button that says it once does not match. The place
  // goes into the pattern as it is, so it must hold no characters with a meaning there.
  await buttonWith(page, new RegExp(`^${place} ${place}`)).click()
}

/**
 * Ends with the choice of a destination open, for searchFor or the saved places to go on from.
 */
async function askForEstimate(page: Page, vehicleType: string): Promise<void> {
  await button(page, 'Select Vehicle Type').first().click()
  await page.getByRole('radio', { name: vehicleType }).click()
  await button(page, 'SUBMIT').click()
  await button(page, 'Select Destination').first().click()
}

/** Counts the calls to a path. The application's own log entries name the path, too, and do not count. */
const callsTo = async (desk: Desk, path: string) =>
  (await desk.log()).filter(
    ({ kind, title, failed }) => kind === 'request' && title.includes(path) && !failed,
  )

journey(
  'a street pickup is priced to a searched place, outlives a reload and ends with its rating',
  async ({ page, desk }) => {
    await desk.do('configure', { tm_001_00: 'Y' })
    await startWork(page, desk)
    await button(page, 'Street Pickup').click()
    await button(page, 'GET ESTIMATE').click()
    await page.getByLabel('Mobile Number').fill('2025550151')
    await button(page, 'NEXT').click()
    await expect(page.getByText('Rosa')).toBeVisible()
    await button(page, 'SUBMIT').click()

    await askForEstimate(page, 'Comfort')
    await searchFor(page, 'Central Station')
    // For so short a road this vehicle type takes its lowest price.
    await button(page, 'Estimated Amount, USD 9.00').click()
    await expect(page.getByRole('heading', { name: 'Fare breakdown' })).toBeVisible()
    await button(page, 'DONE').click()
    await button(page, 'TAP TO START').click()
    await expect(button(page, 'COMPLETE')).toBeVisible()
    await expectTrips(desk, 'in progress')

    // The page asks for this count again after a reload. If two calls were logged before, the poll
    // waits for a third, so the destination is looked for only after the new page has reached the
    // back end.
    const timesAsked = async () => (await callsTo(desk, 'trip/count')).length
    const before = await timesAsked()
    await page.reload()
    await expect(page.getByText('Rosa Delgado')).toBeVisible()
    await expect.poll(timesAsked).toBeGreaterThan(before)
    await expect(page.getByText(/Central Station/).first()).toBeVisible()

    await complete(page)
    await expect(page.getByRole('list', { name: 'Fare' })).toContainText('USD 9.00')
    await page.getByRole('radio', { name: '5' }).click()
    await button(page, 'RATE RIDER').click()
    await expect(offlineButton(page)).toBeVisible()
    await expectTrips(desk, 'completed')
  },
)

journey(
  'a street pickup starts without a price, also when the reply to its start is lost',
  async ({ page, desk }) => {
    await startWork(page, desk)
    // The start reaches the back end and takes effect, but the page sees its call fail and has to
    // find out in another way that the trip runs. The route must stand before the start is tapped.
    await page.route('**/manual_start*', async route => {
      await route.fetch()
      await route.abort()
    })
    await button(page, 'Street Pickup').click()
    await button(page, 'TAP TO START').click()
    await button(page, 'SUBMIT').click()

    await expect(button(page, 'COMPLETE')).toBeVisible()
    await expectTrips(desk, 'in progress')
  },
)

journey('a driver sees his place in a queue, and can leave the queue', async ({ page, desk }) => {
  await startWork(page, desk)
  await desk.do('drive', { to: 'Central Station', speed: '140' })
  await button(page, 'You are in Queue View More').click()
  await expect(page.getByText('Central Station')).toBeVisible()
  await expect(page.getByRole('status', { name: 'Queue Number' })).toHaveText('1')

  await button(page, 'LEAVE QUEUE').click()
  await button(page, 'Yes').click()
  await expect(offlineButton(page)).toBeVisible()
  // This is read once, without polling, because the offline button has already shown that the
  // leaving is done.
  expect(await callsTo(desk, 'queue/leave')).toHaveLength(1)
  await expect(button(page, 'You are in Queue View More')).toBeHidden()
})

journey(
  'a place is saved with the pin, changed, taken as a destination and deleted',
  async ({ page, desk }) => {
    await startWork(page, desk)
    await button(page, 'Street Pickup').click()
    await button(page, 'GET ESTIMATE').click()
    await askForEstimate(page, 'Standard')
    await button(page, 'Saved Places').click()
    await button(page, '+Add new address').click()
    await button(page, 'Pin On Map').click()
    await button(page, 'DONE').click()
    await expect(buttonWith(page, /^Other .*Grand Street/)).toBeVisible()

    await button(page, 'More options').click()
    await page.getByRole('menuitem', { name: 'Edit' }).click()
    await searchFor(page, 'General Hospital')
    // Pressing the changed place takes it as the destination, and that brings the estimate.
    await buttonWith(page, /^Other General Hospital/).click()
    await expect(buttonWith(page, /^Estimated Amount/)).toBeVisible()

    await buttonWith(page, /^Select Destination, General Hospital/).click()
    await expect(buttonWith(page, /^Other General Hospital/)).toBeVisible()
    await button(page, 'Saved Places').click()
    await button(page, 'More options').click()
    await page.getByRole('menuitem', { name: 'Delete' }).click()
    await expect(button(page, 'More options')).toBeHidden()
    await button(page, 'Back').last().click()
    // That the place is gone proves something only when its screen is there, so the pin button is
    // awaited first.
    await expect(button(page, 'Pin On Map')).toBeVisible()
    await expect(buttonWith(page, /^Other/)).toBeHidden()
  },
)

journey(
  'a destination is set and removed, and a change of vehicle types takes the driver offline',
  async ({ page, desk }) => {
    await desk.do('configure', { tm_020: 'Y' })
    await startWork(page, desk)
    const openSetting = async (name: string) => {
      await button(page, 'Menu').click()
      await buttonWith(page, /^Settings?$/).click()
      await buttonWith(page, name).click()
    }

    await openSetting('Set Destination')
    // Setting a destination uses up one of these, so the next look at this screen finds 2.
    await expect(page.getByText('Remaining : 3')).toBeVisible()
    await searchFor(page, 'Island Museum')
    await expect(page.getByRole('img', { name: /Island Museum/ })).toBeVisible()
    await button(page, 'DONE').click()
    await expect(buttonWith(page, 'Switch Vehicle Type')).toBeVisible()
    await button(page, 'Back').click()

    await button(page, 'You have set destination.').click()
    await expect(page.getByText('Remaining : 2')).toBeVisible()
    await expect(page.getByRole('textbox')).toHaveValue(/^Island Museum/)
    await button(page, 'Back').click()
    await button(page, 'Remove').click()
    await expect(button(page, 'You have set destination.')).toBeHidden()

    await openSetting('Switch Vehicle Type')
    await button(page, 'E-Hailing').click()
    // Asking for the switch in its checked state makes sure that the click turns the vehicle type
    // off.
    await page.getByRole('switch', { name: 'Comfort', checked: true }).click()
    await expect(button(page, 'GO ONLINE')).toBeVisible()
  },
)
