/*
 * Puts a driver or courier with accepted work through trouble such as debts, an ended plan, a lost
 * session, a change of phone or a cancelled job, and checks that the work is still his to finish.
 * `desk` makes the requests and the trouble, `page` and `otherPage` are the phones he acts on, and
 * the states of the jobs are compared at the desk near the end. The work has to be accepted before
 * the trouble comes, for a driver without work is meant to be taken offline by it. Jobs are
 * numbered from 5001 in the order of their requests, and the expected states stand in that order
 * too.
 */
import type { Page } from 'playwright'
import * as food from './foodSteps'
import { acknowledgeHints, type Desk, expect, HINTS, journey, PATIENCE } from './journey'
import { installClock } from './phoneClock'
import { rental } from './rentalSteps'
import { cargo, type Service, services } from './services'
import { endSession } from './signedIn'
import { button, enterNumber, enterPassword, notice, openFirstTime } from './steps'
import * as taxi from './taxiSteps'
import { offlineButton, onlineButton, TAKEN } from './workSteps'

/**
 * The page must already ask for the number, since this neither opens it nor signs anybody out. So
 * `loseSession` ends the session first, and a second phone goes through `openFirstTime`.
 */
async function signInAgain(page: Page, desk: Desk): Promise<void> {
  const driver = await desk.driver('ready')
  await enterNumber(page, driver)
  await enterPassword(page, driver.password)
}

async function loseSession(page: Page, desk: Desk): Promise<void> {
  await endSession(page, desk)
  await signInAgain(page, desk)
}

/** To where all these jobs end. No price is checked here, so nobody has to wait for a drive. */
const jumpToCustomer = (desk: Desk) => desk.do('jump', { to: 'Central Station' })

/** What takes a driver without a job offline. */
const troubles: Record<string, string>[] = [{ debts: 'Y' }, { plan: 'expired' }]

/**
 * Does nothing for a service without a `reopen` of its own. Its page has to show the job by itself
 * after a reload or a new sign-in.
 */
async function reopen({ reopen: open }: Service, page: Page): Promise<void> {
  if (open) await open(page)
}

for (const service of services)
  journey(
    `${service.name}: debts or an ended plan take the driver offline only after his job`,
    async ({ page, desk }) => {
      const { shows } = service
      await service.startWork(page, desk)
      await service.request(desk)
      await service.accept(page)
      // The troubles come one at a time, since the end of a round clears both: first debts with a
      // running plan, then an expired plan without debts.
      for (const trouble of troubles) {
        await desk.do('driver', trouble)
        await desk.do('message', { type: 'account_blocked' })
        // The job must survive both ways of hearing about the trouble: the message to the open
        // page, and what a freshly loaded page finds out.
        await page.reload()
        await reopen(service, page)
        await expect(shows.accepted(page)).toBeVisible()
        await desk.do('driver', { debts: 'N', plan: 'runs' })
      }
      await loseSession(page, desk)
      await reopen(service, page)
      await service.pickUp(page, desk)
      await jumpToCustomer(desk)
      await service.end(page, desk)
      // The job has ended, but the driver has not confirmed it yet. A reload at this point must
      // not swallow the last screen.
      await page.reload()
      await expect(shows.doneButton(page)).toBeVisible()
      // Debts and plan were set right again in the last round, so this message is what takes him
      // offline. It comes while the finished job is still on the screen, and GO ONLINE is expected
      // after the press of the done button.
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
    // The second order is accepted by now, yet the card must still be that of the first one.
    await expect(food.pickupCard(page)).toContainText('#5001')
    await food.pickUp(page, desk, '5001')
    await jumpToCustomer(desk)
    await food.collectAndComplete(page)
    // The first order is delivered and the second is still open, so the message must not take him
    // offline: after RATE and Back the Offline button is still there to press.
    await desk.do('message', { type: 'account_blocked' })
    await button(page, 'RATE').click()

    // The driver may go offline in between, and comes back to his second order.
    await button(page, 'Back').click()
    await offlineButton(page).click()
    await expect(page.getByText('You still have work in hand: Delivery.')).toBeVisible()
    await button(page, 'YES').click()
    await expect(onlineButton(page)).toBeVisible()
    await page.reload()
    await onlineButton(page).click()
    await food.openFromList(page, 5002)
    // The first delivery has left him at the customer's, so he must be brought to the second
    // pickup.
    await desk.do('jump', { to: 'The Copper Pot' })
    await food.pickUp(page, desk, '5002')
    await jumpToCustomer(desk)
    await food.collectAndComplete(page)
    await button(page, 'RATE').click()
    await expect(offlineButton(page)).toBeVisible()
    await food.foodService.expectJobs(desk, 'completed', 'completed')
  },
)

/**
 * Needs the online home and work in hand, or the question never comes. Leaves the driver offline
 * with his work unfinished.
 */
async function leaveWork(page: Page): Promise<void> {
  await offlineButton(page).click()
  await expect(page.getByText('You still have work in hand')).toBeVisible()
  await button(page, 'YES').click()
  await expect(onlineButton(page)).toBeVisible()
}

async function goOnlineForAnotherService(page: Page): Promise<void> {
  await leaveWork(page)
  // The service of his work is chosen already.
  const chosen = page.getByRole('checkbox', { checked: true })
  await chosen.click()
  // `chosen` is looked up anew at each use: at the click it is the box of his present work, here
  // it matches nothing, and after the next click it is E-Hailing. The click would fail if two
  // boxes were checked.
  await expect(chosen).toHaveCount(0)
  await page.getByRole('checkbox', { name: 'E-Hailing' }).click()
  await expect(chosen).toHaveCount(1)
  await onlineButton(page).click()
}

journey(
  'a driver who carries two loads finds both, on another phone too',
  async ({ page, otherPage, desk }) => {
    const load = (phone: Page, number: string) => phone.getByRole('article', { name: number })
    const { shows } = cargo
    await cargo.startWork(page, desk)
    await cargo.request(desk)
    await cargo.accept(page)
    await cargo.pickUp(page, desk)
    await cargo.request(desk)
    await shows.acceptButton(page).click()
    // The reload must wait for this, or it could overtake the acceptance.
    await expect(shows.popup(page)).toBeHidden()
    // The load aboard stays on the screen, and the other one waits in the list.
    await page.reload()
    // The two loads are told apart by their state: #5001 is aboard and so under way, while #5002
    // is merely accepted.
    await expect(shows.underWay(page)).toBeVisible()
    await button(page, 'Back').click()
    await load(page, '#5002').getByRole('button').click()
    await expect(shows.accepted(page)).toBeVisible()
    await button(page, 'Back').click()
    await load(page, '#5001').getByRole('button').click()
    await expect(shows.underWay(page)).toBeVisible()

    await acknowledgeHints(otherPage, ...HINTS)
    await openFirstTime(otherPage)
    await signInAgain(otherPage, desk)
    await jumpToCustomer(desk)
    await cargo.end(otherPage, desk)
    await shows.doneButton(otherPage).click()
    await cargo.pickUp(otherPage, desk)
    // The first load was ended and the second picked up on the other phone, so this also shows
    // that its work reached the desk.
    await cargo.expectJobs(desk, 'completed', 'in progress')
  },
)

/** What a driver may do at home, or find there, while his work waits in a list. */
const detours: ((page: Page, desk: Desk) => Promise<unknown>)[] = [
  goOnlineForAnotherService,
  async function findServiceSwitchedOff(page, desk) {
    // Nothing undoes this. The detour after it and the delivery at the end run with these services
    // off and the driver's list cut from '1,7,9' to '1', so the order of `detours` matters.
    await desk.do('configure', { service_7: 'N', service_9: 'N' })
    await desk.do('driver', { services: '1' })
    await page.reload()
  },
  async function signOutAndIn(page, desk) {
    // The menu is opened from the offline home, so he signs out while his work is still open.
    await leaveWork(page)
    for (const name of ['Menu', 'Logout', 'Yes']) await button(page, name).click()
    await signInAgain(page, desk)
  },
]

for (const service of [cargo, food.foodService])
  journey(`${service.name}: whatever the driver does at home, it leads him back`, async ({ page, desk }) => {
    await service.startWork(page, desk)
    await service.request(desk)
    await service.accept(page)
    await desk.do('driver', { services: '1,7,9' })
    // The detours share one job. A round begins with Back from the open job, which is why the
    // round before must end with that job on the screen.
    for (const detour of detours) {
      await page.reload()
      // Back leads from an order to the list of his orders first.
      await button(page, 'Back').click()
      if (service !== cargo) await button(page, 'Back').click()
      await detour(page, desk)
      // What the driver has left for his home waits in its list.
      if (service === cargo) await page.getByRole('button', { name: /^(START|CONTINUE DELIVERY)$/ }).click()
      await reopen(service, page)
      await expect(service.shows.accepted(page)).toBeVisible()
    }
    await service.pickUp(page, desk)
    await jumpToCustomer(desk)
    await service.end(page, desk)
    await service.shows.doneButton(page).click()
    await service.expectJobs(desk, 'completed')
  })

for (const service of services.filter(({ name }) => ['taxi', 'food'].includes(name)))
  journey(
    `${service.name}: the job goes with the driver to another phone and back`,
    async ({ page, otherPage, desk }) => {
      const { shows } = service
      await service.startWork(page, desk)
      await service.request(desk)
      await service.accept(page)
      await acknowledgeHints(otherPage, ...HINTS)
      await openFirstTime(otherPage)
      await signInAgain(otherPage, desk)
      await reopen(service, otherPage)
      await expect(shows.accepted(otherPage)).toBeVisible()
      await service.pickUp(otherPage, desk)
      // Closes the whole second phone, not just its page, so nothing there can go on reporting.
      await otherPage.context().close()
      // Neither phone is there to record this road.
      await jumpToCustomer(desk)
      await loseSession(page, desk)
      await reopen(service, page)
      // This phone last showed the job as accepted. The pickup was made on the other one, so it
      // can know of it only from the server.
      await expect(shows.underWay(page)).toBeVisible()
      await service.end(page, desk)
      // The full fare is due although the road to the customer was recorded by no phone.
      await expect(shows.fare(page)).toContainText(service.fullFare)
      await shows.doneButton(page).click()
      await expect(offlineButton(page)).toBeVisible()
      await service.expectJobs(desk, 'completed')
    },
  )

const booking = { ...taxi.shortTrip, scheduled: 'Y', broadcast: 'Y', minutes: '10' }

// The two bookings reach the screen in different ways, a trip through its list and a rental by a
// reload. Either `offer` must end with ACCEPT REQUEST in sight.
for (const { name, startWork, offer } of [
  {
    name: 'trip',
    startWork: taxi.startWork,
    async offer(page: Page, desk: Desk) {
      await desk.do('request', booking)
      await button(page, 'Upcoming Trips').click()
    },
  },
  {
    name: 'rental',
    startWork: rental.startWork,
    async offer(page: Page, desk: Desk) {
      await desk.do('rental-request', booking)
      await page.reload()
    },
  },
])
  journey(
    `a driver with a booked ${name} that is due stays online despite his debts, and his home shows the booking`,
    async ({ page, desk }) => {
      await startWork(page, desk)
      await offer(page, desk)
      await button(page, 'ACCEPT REQUEST').click()
      // The debts must wait until the desk has the acceptance, or they would meet a driver without
      // work.
      await taxi.expectTrips(desk, 'accepted')
      await desk.do('driver', { debts: 'Y' })
      await page.reload()
      await button(page, '#5001').click()
      await page.getByRole('button', { name: /^LET'?S PICK UP$/ }).click()
      await taxi.arrive(page)
    },
  )

journey('a driver who loses one of two trips goes on with the other', async ({ page, desk }) => {
  await taxi.startWork(page, desk)
  await desk.do('request', { ...taxi.shortTrip, rider: 'Rosa' })
  await taxi.accept(page)
  await taxi.arrive(page)
  await taxi.setOut(page)
  // Rosa has trip 5001, Sam 5002 and Tara 5003. Sam's is cancelled before Tara asks, so that
  // Tara's can become the next trip while Rosa is still aboard.
  for (const rider of ['Sam', 'Tara']) {
    await desk.do('request', { ...taxi.shortTrip, rider })
    await button(page, 'ACCEPT').click()
    await expect(button(page, 'COMPLETE')).toBeVisible()
    if (rider === 'Sam') await desk.do('cancel', { told: 'N' })
  }
  // Takes away the trip under way. The page is reloaded before it is expected to show Tara's.
  await desk.do('cancel', { trip: '5001', told: 'N' })
  await page.reload()
  await expect(page.getByText('Tara Iyer')).toBeVisible()
  await taxi.arrive(page)
  await taxi.expectTrips(desk, 'by the rider', 'by the rider', 'arrived')
})

journey('a courier who loses one of two orders goes on with the other', async ({ page, desk }) => {
  await food.startWork(page, desk)
  for (let count = 0; count < 2; count++) {
    await food.order(desk)
    await food.accept(page)
  }
  await taxi.expectTrips(desk, TAKEN, TAKEN)
  await desk.do('cancel', { trip: '5002', told: 'N' })
  await desk.do('message', { type: 'account_blocked', message: 'Call the office' })
  // It is enough that the notice is in the page, even if hidden. The block has then arrived while
  // he still has order 5001.
  await notice(page, /Call the office/).waitFor({ state: 'attached' })
  await page.reload()
  await food.reopen(page, 5001)
  // Takes his last work, and the earlier block must now put him offline without a reload.
  await desk.do('cancel', { trip: '5001' })
  await expect(onlineButton(page)).toBeVisible()
})

journey(
  'a driver outside the area collects his money first, however long it takes',
  async ({ page, desk }) => {
    const clock = await installClock(page)
    const position = () => page.waitForResponse(/simulated_position/)
    /** Lets more time pass than a driver without a job may be outside. */
    const leap = () => clock.pass(125)
    /** Waits until the phone has taken note of a position. It asks for the second one only then. */
    async function beSeenOutside(): Promise<void> {
      await leap()
      for (let count = 0; count < 2; count++) await position()
    }
    // Three leaps of 125 make 375, with two positions awaited after each. This is done once with
    // the rider aboard and once before RATE RIDER, and he must be online after both.
    async function stayOutside(): Promise<void> {
      for (let count = 0; count < 3; count++) await beSeenOutside()
    }
    await taxi.startWork(page, desk)
    await desk.do('request', taxi.shortTrip)
    await taxi.accept(page)
    await taxi.arrive(page)
    await taxi.setOut(page)
    await desk.do('driver', { region: 'outside' })
    await stayOutside()
    await taxi.complete(page)
    await stayOutside()
    await button(page, 'RATE RIDER').click()
    await expect(offlineButton(page)).toBeVisible()
    // His time outside begins only now, with the next position.
    await expect(async () => {
      await leap()
      await expect(onlineButton(page)).toBeVisible({ timeout: 5000 })
    }).toPass({ timeout: PATIENCE })
  },
)
