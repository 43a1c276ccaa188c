/*
 * Plays a driver with several jobs in hand through the browser, and checks which job has the
 * screen, which waits behind it, and what state the server gives each. The desk makes, cancels and
 * configures on the server's side, while the page is pressed as the driver would press it. Jobs
 * are numbered from 5001 in the order in which a journey asks for them, so a request put in
 * between shifts the later numbers and the lists of states. Texts and buttons are often the same
 * for two jobs, so the riders' names tell them apart. Checks that something is absent come after a
 * sign that the news has arrived.
 */
import type { Locator, Page } from 'playwright'
import { openFromMenu } from './accountSteps'
import { handOver, pictureIn, proveByPhoto, takePhoto } from './deliverySteps'
import * as food from './foodSteps'
import { type Desk, expect, journey } from './journey'
import { holdCalls, loseNetwork } from './lostReply'
import { cargo } from './services'
import { button, expectTold, pressNotice } from './steps'
import * as taxi from './taxiSteps'
import { comeBack, offlineButton, onlineButton, TAKEN } from './workSteps'

/**
 * The services are set before the sign-in that `taxi.startWork` does, and cover all kinds of job
 * that the journeys below have offered to him.
 */
async function startWork(page: Page, desk: Desk): Promise<void> {
  await desk.do('driver', { services: '1,2,7,8,9' })
  await taxi.startWork(page, desk)
}

/** What the driver has begun is for Rosa, and what comes meanwhile is for Sam. */
const [rosas, sams] = ['Rosa', 'Sam'].map(rider => ({ ...taxi.shortTrip, rider }))

/**
 * Asks the desk again at each call, so that a poll sees how the states change.
 */
const jobsOf = async (desk: Desk) => (await desk.driver('ready')).trips

// Ways in which a job comes to the driver, with what he presses then

type Way = (page: Page, desk: Desk) => Promise<unknown>

/**
 * Ends with the press and waits for no screen. Whether the job opens or stays behind another
 * differs from journey to journey, so the caller checks it.
 */
const accepts =
  (action: string): Way =>
  async (page, desk) => {
    await desk.do(action, sams)
    await button(page, 'ACCEPT').click()
  }

/**
 * The job is his from the start, so its popup has OKAY to press in place of ACCEPT.
 */
const isGiven =
  (action: string): Way =>
  async (page, desk) => {
    await desk.do(action, { ...sams, accepted: 'Y' })
    await button(page, 'OKAY').click()
  }

/** The job is open to all. The driver is told of it, and takes it from the list. */
const takes =
  (action: string, news: string): Way =>
  async (page, desk) => {
    await desk.do(action, { ...sams, broadcast: 'Y' })
    await pressNotice(page, news)
    await button(page, 'ACCEPT REQUEST').click()
  }

/** The driver has booked the job before, and it is due. */
const isRemindedOf =
  (action: string, reminder: string, answer: string): Way =>
  async (page, desk) => {
    // With `told: 'N'` the phone does not hear of the booking when it is made. The reminder is
    // then the first that the driver sees of it, and no other popup stands in the way of the
    // answer.
    await desk.do(action, { ...sams, scheduled: 'Y', accepted: 'Y', told: 'N' })
    await desk.do(reminder, { seconds: '300' })
    await button(page, answer).click()
  }

/**
 * Both entries are Ways themselves, not functions that make one, so the lists below name them
 * without calling them. An order does not carry Sam's name, by which the journey recognises an
 * urgent job, so it can stand among `waiting` but not among `urgent`.
 */
const order = {
  async accepted(page: Page, desk: Desk): Promise<void> {
    await food.order(desk)
    await button(page, 'ACCEPT').click()
  },
  // The order goes straight to his own list, and there is nothing to press.
  given: (_page: Page, desk: Desk) => food.order(desk, { way: 'in his own list' }),
}

/**
 * One first job with all that may come while it has the screen. `begin` has to make exactly one
 * job, because the journey skips the first state by its position.
 */
type Begun = {
  name: string
  begin: Way
  /** What only this job's screen shows. */
  front(page: Page): Locator
  /** What comes, and waits. */
  waiting: Way[]
  /** What comes, and takes the screen. */
  urgent?: Way[]
}

/**
 * The rows hold the rule of precedence. Behind an accepted trip, or an order at the vendor's or
 * aboard, whatever comes has to wait. A load aboard keeps the screen from an order and from a
 * second load, but gives it up to a ride or a parcel.
 */
const begun: Begun[] = [
  {
    name: 'an accepted trip',
    async begin(page, desk) {
      await desk.do('request', rosas)
      await taxi.accept(page)
    },
    // A ride for Sam would show the same buttons, so the rider's name has to tell whose screen
    // this is.
    front: page => page.getByText('Rosa Delgado'),
    waiting: [
      accepts('rental-request'),
      isRemindedOf('parcel-request', 'parcel-remind', 'START'),
      order.accepted,
      isGiven('cargo-request'),
    ],
  },
  {
    name: "an order at the vendor's",
    async begin(page, desk) {
      await food.order(desk)
      await food.accept(page)
      await food.arrive(page)
    },
    // The order is the first job of its journey and so has the number 5001. A later order has a
    // higher one and cannot be taken for it.
    front: page => page.getByRole('heading', { name: /^(Order #5001|Pickup)$/ }),
    waiting: [isGiven('request'), accepts('parcel-request'), order.given, accepts('cargo-request')],
  },
  {
    name: 'an order aboard',
    async begin(page, desk) {
      await food.order(desk)
      await food.accept(page)
      await food.pickUp(page, desk)
    },
    front: page => page.getByRole('heading', { name: 'Order #5001' }),
    waiting: [
      accepts('request'),
      isGiven('rental-request'),
      takes('request', 'New Broadcast Request'),
      isRemindedOf('parcel-request', 'parcel-remind', 'START'),
      order.accepted,
      isGiven('cargo-request'),
    ],
  },
  {
    name: 'a load aboard',
    async begin(page, desk) {
      await desk.do('cargo-request', rosas)
      await cargo.accept(page)
      await cargo.pickUp(page, desk)
    },
    front: cargo.shows.underWay,
    waiting: [order.accepted, isGiven('cargo-request')],
    urgent: [accepts('request'), isGiven('parcel-request')],
  },
]

/** The title of what a request or a reminder covers the screen with. */
const popup = (page: Page) => page.getByRole('heading', { name: /^New .* Request$|Reminder$/ })

// Makes one journey of each row. What comes is tried in turn on the same page, and each job is
// called off before the next one comes.
for (const { name, begin, front, waiting, urgent = [] } of begun)
  journey(`${name} has the screen, whatever comes`, async ({ page, desk }) => {
    await startWork(page, desk)
    await begin(page, desk)
    for (const [count, come] of [...waiting, ...urgent].entries()) {
      // `includes` compares the functions themselves. Two calls of `isGiven('cargo-request')` give
      // two different Ways, but `order.accepted` is one and the same wherever it stands, so it
      // must not be in both lists of a row.
      const shown = urgent.includes(come) ? page.getByText('Sam Whitlock') : front(page)
      await come(page, desk)
      // The press returns before the server has noted the answer, hence the poll. The slice skips
      // the first job and those called off in earlier rounds: in the third round `count` is 2,
      // three states are skipped, and exactly one taken job must be left.
      await expect
        .poll(async () => (await jobsOf(desk)).slice(count + 1))
        .toEqual([expect.stringMatching(TAKEN)])
      await expect(popup(page)).toBeHidden()
      await expect(shown).toBeVisible()
      // After the reload the application has to choose the screen afresh, and must come to the
      // same choice.
      await page.reload()
      await expect(shown).toBeVisible()
      // Without a number the job that came last is called off, so the first one stays for the next
      // round.
      await desk.do('cancel')
      // Where the new job waited, the first one is on the screen already. Without this wait the
      // next line could pass before the cancellation has reached the phone.
      await expectTold(page, /cancelled|called off/)
      await expect(front(page)).toBeVisible()
    }
  })

// The numbers run 5001 for the meal, 5002 for the refused ride, 5003 for the cargo, 5004 for the
// second order and 5005 for the second ride. They are done in another order: the meal, the ride
// that came last, the cargo, and then the second order.
journey('each of several jobs is done, a meal aboard before what came after it', async ({ page, desk }) => {
  // The company lets nobody take a second job, until it changes its mind.
  await desk.do('configure', { tsc_012: '0' })
  await startWork(page, desk)
  await food.order(desk)
  await food.accept(page)
  await food.pickUp(page, desk)
  await desk.do('request', sams)
  // The refusal has to be on record before the setting changes, or the request might still be
  // judged by the new value.
  await taxi.expectTrips(desk, 'in progress', 'refused')
  await desk.do('configure', { tsc_012: '500' })
  await page.reload()

  // Each popup is answered, and its notice awaited, before the next request goes out.
  for (const come of [accepts('cargo-request'), order.accepted, accepts('request')]) {
    await come(page, desk)
    await expectTold(page, /^The other job waits/)
  }
  await desk.do('jump', { to: 'Central Station' })
  await food.collectAndComplete(page)
  await button(page, 'RATE').click()

  // During the ride he looks at what waits.
  for (const [service, waits] of [
    ['Delivery', food.row(page, 5004)],
    ['Cargo', button(page, 'START')],
  ] as const) {
    await button(page, 'My Jobs').click()
    await page.getByRole('menuitem', { name: service }).click()
    await expect(waits).toBeVisible()
    // Back leads to the ride again, where the next round needs the button My Jobs.
    await button(page, 'Back').click()
  }
  await desk.do('jump', { to: 'Town Hall' })
  await taxi.arrive(page)
  await taxi.setOut(page)
  await taxi.complete(page)
  await button(page, 'RATE RIDER').click()

  // The cargo does not open by itself after the ride. START has to come first, as `pickUp` begins
  // with ARRIVED on the job's own screen.
  await button(page, 'START').click()
  await cargo.pickUp(page, desk)
  await desk.do('jump', { to: 'Central Station' })
  await cargo.end(page, desk)
  await cargo.shows.doneButton(page).click()

  await food.openFromList(page, 5004)
  await desk.do('jump', { to: 'The Copper Pot' })
  await food.pickUp(page, desk)
  await food.foodService.end(page, desk)
  // The states stand in the order of the requests, not in that in which the jobs were done, so the
  // refused ride is second.
  await taxi.expectTrips(desk, 'completed', 'refused', 'completed', 'completed', 'completed')
})

journey(
  'a ride behind a meal can be looked at, and opens once the meal is called off',
  async ({ page, desk }) => {
    await startWork(page, desk)
    await food.order(desk)
    await food.accept(page)
    await food.pickUp(page, desk)
    for (const come of [accepts('request'), order.accepted]) {
      await come(page, desk)
      await expectTold(page, /^The other job waits/)
    }
    await button(page, 'My Jobs').click()
    await expect(page.getByText('Sam Whitlock')).toBeVisible()
    await button(page, 'Back').click()
    // The first Back closes the ride that he looked at, the second leaves the meal, so that the
    // other order can be opened from the list.
    await button(page, 'Back').click()
    await food.openFromList(page, 5003)
    await expect(food.pickupCard(page)).toBeVisible()
    // The number is needed here: the order 5003 came last and would be called off without it. Once
    // the meal is gone, the ride 5002 takes the screen even from the order that he is looking at.
    await desk.do('cancel', { trip: '5001' })
    await expect(page.getByText('Sam Whitlock')).toBeVisible()
    await expect(button(page, 'ARRIVED')).toBeVisible()

    await isGiven('parcel-request')(page, desk)
    await button(page, 'My Jobs').click()
    await page.getByRole('menuitem', { name: 'Parcel' }).click()
    await expect(button(page, "LET'S PICK UP")).toBeVisible()
    // The ride and the parcel both have a button ARRIVED. The cancellation is awaited first, so
    // that the button then seen is the parcel's.
    await desk.do('cancel', { trip: '5002' })
    await expectTold(page, /cancelled/)
    await expect(button(page, 'ARRIVED')).toBeVisible()
  },
)

// The upload of a photo is held back twice, once at the pickup and once at the delivery, and a
// ride comes in between. Each time the cargo must still reach its next state when the upload goes
// through.
journey(
  'a load that was handed over is ended, though another job comes during the upload',
  async ({ page, desk }) => {
    await startWork(page, desk)
    await desk.do('cargo-request', rosas)
    await cargo.accept(page)
    await button(page, 'ARRIVED').click()
    // The hold is set before the photo is taken, as an upload that is already under way would slip
    // past it.
    const received = await holdCalls(page, 'store/**')
    await button(page, 'CARGO RECEIVED').click()
    await proveByPhoto(page)
    await desk.do('request', { ...sams, accepted: 'Y' })
    await expect(popup(page)).toBeVisible()
    // The popup covers the cargo's screen when the upload ends, and the cargo must get to "in
    // progress" all the same.
    received()
    await taxi.expectTrips(desk, 'in progress', TAKEN)
    await button(page, 'OKAY').click()
    await expect(page.getByText('Sam Whitlock')).toBeVisible()
    await desk.do('cancel')

    const delivered = await holdCalls(page, 'store/**')
    // `cargo.end` would wait for DELIVERED, which cannot come while the upload is held. `askToEnd`
    // waits for nothing and leaves room for the ride.
    await cargo.askToEnd(page, desk)
    await accepts('request')(page, desk)
    delivered()
    // The end screen of the cargo comes before the ride, which opens after this press.
    await cargo.shows.doneButton(page).click()
    await expect(page.getByText('Sam Whitlock')).toBeVisible()
    await taxi.expectTrips(desk, 'completed', 'cancelled', TAKEN)
  },
)

// The order is 5001 and the cargo 5002. The notice puts the order's screen above that of the cargo
// while the cargo's photo is still being uploaded, so the cargo has to go on from beneath.
journey(
  'a driver takes an order further that lies above his load, and the load goes on as well',
  async ({ page, desk }) => {
    await startWork(page, desk)
    await food.order(desk)
    await food.accept(page)
    await button(page, 'Back').click()
    // He has left the order's screen, so the cargo opens at once, and the ARRIVED pressed next is
    // the cargo's.
    await accepts('cargo-request')(page, desk)
    await button(page, 'ARRIVED').click()
    const received = await holdCalls(page, 'store/**')
    await button(page, 'CARGO RECEIVED').click()
    await proveByPhoto(page)
    await desk.do('food-vendor', { order: '5001', vendor: 'accepts' })
    await pressNotice(page, /^#5001/)
    await expect(food.pickupCard(page)).toBeVisible()
    received()
    await taxi.expectTrips(desk, TAKEN, 'in progress')
    await button(page, 'Back').click()
    await expect(cargo.shows.underWay(page)).toBeVisible()

    await desk.do('food-vendor', { order: '5001' })
    await pressNotice(page, /ready/)
    await food.arrive(page)
    // All screens ask the server how their jobs stand, also the one beneath.
    const asked = page.waitForResponse(/\/cargo\/5002/)
    await comeBack(page)
    // The wait was begun before `comeBack`, since an answer that came earlier would be missed. It
    // proves that the cargo's screen asks for its own job while the order lies above it.
    await asked
    await food.takeItems(page)
    await button(page, 'Back').click()
    await expect(cargo.shows.underWay(page)).toBeVisible()
  },
)

/** Opens the lists of a service from the map of a running ride. */
async function openLists(page: Page, service: string): Promise<void> {
  await button(page, 'My Jobs').click()
  const entry = page.getByRole('menuitem', { name: service })
  // My Jobs leads either to a menu of services or straight to the lists. `isVisible` does not
  // wait, so one of the two has to be there before it is asked. `first` is for the case that both
  // are found.
  await entry.or(offlineButton(page)).first().waitFor()
  if (await entry.isVisible()) await entry.click()
  await expect(offlineButton(page)).toBeVisible()
}

/**
 * Leaves the driver on the way with Rosa's load, which becomes job 5001 if nothing was requested
 * before. The next request is then 5002.
 */
async function carryLoad(page: Page, desk: Desk): Promise<void> {
  await desk.do('cargo-request', rosas)
  await cargo.accept(page)
  await cargo.pickUp(page, desk)
}

/** The home of a courier shows the food. */
async function chooseTaxi(page: Page): Promise<void> {
  await button(page, 'Delivery').click()
  await button(page, 'E-Hailing').click()
}

/** He has only accepted the order. Back leads to his orders, and from there home. */
async function leaveOrder(page: Page, desk: Desk): Promise<void> {
  await food.order(desk)
  await food.accept(page)
  // How many times Back is needed is not fixed, so it is pressed until the home shows its offline
  // button. Each round waits for the list or the home, because `isVisible` answers at once.
  while (!(await offlineButton(page).isVisible())) {
    await button(page, 'Back').click()
    await offlineButton(page).or(food.row(page)).first().waitFor()
  }
}

// The order is 5001, the ride that is called off 5002, and the booking for later 5003. An accepted
// order that he has left must neither keep rides from him nor count as work in hand once it is
// called off.
journey(
  'a courier who has gone home from his order is free for other work',
  async ({ page, phone, desk }) => {
    await desk.do('driver', { services: '1,7' })
    await taxi.startWork(page, desk)
    await leaveOrder(page, desk)
    await chooseTaxi(page)
    await desk.do('jump', { to: 'Central Station' })
    await expect(button(page, 'You are in Queue View More')).toBeVisible()

    await desk.do('request', sams)
    await expect(popup(page)).toBeVisible()
    await desk.do('cancel')
    await expectTold(page, /cancelled/)

    await desk.do('request', { ...sams, scheduled: 'Y', minutes: '90' })
    await button(page, 'ACCEPT').click()
    await expect(page.getByRole('button', { name: /#5003/ })).toBeVisible()
    await button(page, 'Back').click()
    await expect(offlineButton(page)).toBeVisible()

    // The phone is cut off before the cancellation, so no live news can reach it. He must learn of
    // it when he comes back.
    await phone.setOffline(true)
    await desk.do('cut')
    await desk.do('cancel', { trip: '5001' })
    await phone.setOffline(false)
    await comeBack(page)
    await expectTold(page, /^#5001/)
    await offlineButton(page).click()
    await expect(page.getByText('Do you really want to go offline?')).toBeVisible()
    // This would pass at once on a page where no question has opened yet, so the question itself
    // is awaited first. The booking 5003 is still his, but does not count as work in hand.
    await expect(page.getByText('You still have work in hand')).toBeHidden()
  },
)

// On the road a ride takes the screen from a load. From COMPLETE until the handover it has to
// wait, and the photo already taken must outlast a reload.
journey('at the door of a load no ride takes the screen, also after a reload', async ({ page, desk }) => {
  await startWork(page, desk)
  await carryLoad(page, desk)
  await desk.do('jump', { to: 'Central Station' })
  await button(page, 'COMPLETE').click()
  await takePhoto(page)
  await accepts('request')(page, desk)
  await expectTold(page, /^The other job waits/)
  await expect(pictureIn(page, 'Upload Image')).toBeAttached()
  await page.reload()
  // The reload leads back to the step before COMPLETE, but the picture is there again without a
  // new photo.
  await button(page, 'COMPLETE').click()
  await expect(pictureIn(page, 'Upload Image')).toBeAttached()
  await handOver(page)
  await cargo.shows.doneButton(page).click()
  await expect(page.getByText('Sam Whitlock')).toBeVisible()
  await expect(button(page, 'ARRIVED')).toBeVisible()
})

// The load is 5001, the ride 5002, and the request that comes after he has asked to stop 5003.
// That one is refused without a popup.
journey('whoever stops during a ride gets no new one, and is offline after it', async ({ page, desk }) => {
  await startWork(page, desk)
  await carryLoad(page, desk)
  await accepts('request')(page, desk)
  await expect(button(page, 'ARRIVED')).toBeVisible()
  await openLists(page, 'Cargo')
  await offlineButton(page).click()
  await button(page, 'YES').click()
  await expectTold(page, /^You go offline after this job/)
  await desk.do('request', rosas)
  await taxi.expectTrips(desk, 'in progress', TAKEN, 'refused')
  // His wish to stop has to survive the reload, or he would still be online after the ride.
  await page.reload()
  await taxi.arrive(page)
  await taxi.setOut(page)
  await desk.do('jump', { to: 'Central Station' })
  await taxi.complete(page)
  await button(page, 'RATE RIDER').click()
  await expect(onlineButton(page)).toBeVisible()
  // The load is still aboard, and he finds it when he comes back.
  await onlineButton(page).click()
  // Either the load's screen opens by itself or the home offers the way back to it. Both are
  // accepted.
  await expect(cargo.shows.underWay(page).or(button(page, 'CONTINUE DELIVERY'))).toBeVisible()
})

journey('news of the next ride never stand over the name of this one', async ({ page, desk }) => {
  await startWork(page, desk)
  await desk.do('request', rosas)
  await taxi.accept(page)
  await accepts('request')(page, desk)
  await expectTold(page, /^The other job waits/)
  await button(page, 'My Jobs').click()
  await expect(page.getByText('Sam Whitlock')).toBeVisible()
  await desk.do('cancel', { trip: '5002' })
  await expectTold(page, /^#5002/)
  await expect(page.getByText('Rosa Delgado')).toBeVisible()
  // The sentence may stand in a notice, which names the ride 5002. The locator leaves out all that
  // lies within a notice, and so finds it where it would seem to speak of Rosa's ride.
  await expect(
    page.getByText('User has cancelled the trip.').and(page.locator(':not(.notice *)')),
  ).toBeHidden()
})

journey('the next ride opens in its turn, though its driver looks at his lists', async ({ page, desk }) => {
  await startWork(page, desk)
  await carryLoad(page, desk)
  // Rosa's ride 5002 takes the screen from the load, and Sam's 5003 waits behind it.
  for (const job of [rosas, sams]) {
    await desk.do('request', job)
    await button(page, 'ACCEPT').click()
  }
  await expectTold(page, /^The other job waits/)
  await openLists(page, 'Cargo')
  // Sam's ride came last, so Rosa's has to be named. Sam's must then open over the lists, without
  // a press.
  await desk.do('cancel', { trip: '5002' })
  await expect(page.getByText('Sam Whitlock')).toBeVisible()
  await expect(button(page, 'ARRIVED')).toBeVisible()
})

journey('a ride that waits for a meal stands in the list of his rides', async ({ page, desk }) => {
  await startWork(page, desk)
  await food.order(desk)
  await food.accept(page)
  await food.pickUp(page, desk)
  await accepts('request')(page, desk)
  await expectTold(page, /^The other job waits/)
  await button(page, 'Back').click()
  await offlineButton(page).or(food.row(page)).first().waitFor()
  // One Back may lead home or to the list of orders, and from the list it takes a second.
  if (!(await offlineButton(page).isVisible())) await button(page, 'Back').click()
  await chooseTaxi(page)
  await button(page, 'Upcoming Trips').click()
  await page.getByRole('tab', { name: 'My Jobs' }).click()
  await page.getByRole('button', { name: /#5002/ }).click()
  await expect(button(page, "LET'S PICK UP")).toBeVisible()
})

journey('whoever changes his vehicle types with a load in hand still gets rides', async ({ page, desk }) => {
  await startWork(page, desk)
  await desk.do('cargo-request', rosas)
  await cargo.accept(page)
  await button(page, 'Back').click()
  await openFromMenu(page, 'Settings')
  await page.getByRole('button', { name: 'Switch Vehicle Type' }).click()
  await button(page, 'E-Hailing').click()
  // Asking for `checked: true` makes sure that the press turns the type off. The next line waits
  // until it is off, so the ride is requested after the change.
  await page.getByRole('switch', { name: 'Comfort', checked: true }).click()
  await expect(page.getByRole('switch', { name: 'Comfort', checked: false })).toBeVisible()
  await desk.do('request', sams)
  await expect(popup(page)).toBeVisible()
})

// With the same setting a ride is refused while a meal is aboard. Here the load is not yet
// received, and the ride must ring.
journey(
  'at the photo of a load a ride rings, though the company allows no next trips',
  async ({ page, desk }) => {
    await desk.do('configure', { tsc_012: '0' })
    await startWork(page, desk)
    await desk.do('cargo-request', rosas)
    await cargo.accept(page)
    await button(page, 'ARRIVED').click()
    await button(page, 'CARGO RECEIVED').click()
    // The request must not go out before the photo is asked for, as this is the moment under test.
    await expect(button(page, 'Upload Image')).toBeVisible()
    await desk.do('request', sams)
    await expect(popup(page)).toBeVisible()
  },
)

journey(
  'a ride that came at the photo of a load opens when its driver goes to his lists',
  async ({ page, desk }) => {
    await startWork(page, desk)
    await desk.do('cargo-request', rosas)
    await cargo.accept(page)
    await button(page, 'ARRIVED').click()
    await button(page, 'CARGO RECEIVED').click()
    await accepts('request')(page, desk)
    await expectTold(page, /^The other job waits/)
    // The phone has ended the page at the camera.
    await page.reload()
    // The reload has thrown him back to the step before the photo. The ride still waits, and opens
    // when he leaves this screen.
    await expect(button(page, 'CARGO RECEIVED')).toBeVisible()
    await button(page, 'Back').click()
    await expect(page.getByText('Sam Whitlock')).toBeVisible()
    await expect(button(page, 'ARRIVED')).toBeVisible()
  },
)

// The load is 5001, the ride on the screen 5002, and the booking 5003. He finds the booking in his
// lists, as `told: 'N'` keeps the phone from hearing of it.
journey(
  'a booking that is called off says so, though the phone has not heard of it before',
  async ({ page, desk }) => {
    await startWork(page, desk)
    await carryLoad(page, desk)
    await accepts('request')(page, desk)
    await expect(button(page, 'ARRIVED')).toBeVisible()
    await openLists(page, 'Cargo')
    await expect(button(page, 'CONTINUE DELIVERY')).toBeVisible()
    await desk.do('request', { ...rosas, scheduled: 'Y', minutes: '90', accepted: 'Y', told: 'N' })
    await button(page, 'Cargo').first().click()
    await button(page, 'E-Hailing').click()
    await button(page, 'Upcoming Trips').click()
    await page.getByRole('tab', { name: 'My Jobs' }).click()
    await page.getByRole('button', { name: /#5003/ }).click()
    await expect(page.getByText(/^LET'S PICK UP/)).toBeVisible()
    // When the booking is called off, its page gives way to the ride that is still running, and
    // the notice has to appear there.
    await desk.do('cancel', { trip: '5003' })
    await expect(button(page, 'ARRIVED')).toBeVisible()
    await expectTold(page, /cancelled|called off/)
  },
)

journey(
  'whoever stops during a ride is offline after it, though he has no network then',
  async ({ page, desk }) => {
    await startWork(page, desk)
    await carryLoad(page, desk)
    await accepts('request')(page, desk)
    await taxi.arrive(page)
    await taxi.setOut(page)
    await openLists(page, 'Cargo')
    await offlineButton(page).click()
    await button(page, 'YES').click()
    await expectTold(page, /^You go offline after this job/)
    await button(page, 'Back').click()
    await desk.do('jump', { to: 'Central Station' })
    await taxi.complete(page)
    // The network goes after the ride has ended and before its end screen is left, which is when
    // he would go offline. The application can then only tell him that he is still online, and has
    // to make up for it once the network is back.
    const comeOut = await loseNetwork(page)
    await button(page, 'Close').or(button(page, 'Back')).first().click()
    await expect(button(page, 'RATE RIDER')).toBeHidden()
    await expectTold(page, /^You are still online/)
    await comeOut()
    await comeBack(page)
    await expect(onlineButton(page)).toBeVisible()
  },
)

journey(
  'a reminder that asks for nothing does not cover the order of a courier with a meal aboard',
  async ({ page, desk }) => {
    await startWork(page, desk)
    await desk.do('request', { ...sams, scheduled: 'Y', accepted: 'Y' })
    await button(page, 'OKAY').click()
    await food.order(desk)
    await food.accept(page)
    await food.pickUp(page, desk)
    await desk.do('remind', { trip: '5001', confirmation: 'N' })
    // The notice shows that the reminder has arrived. Without this wait the meal would be found on
    // the screen before anything could have covered it.
    await expectTold(page, /reminder for your scheduled ride/)
    await expect(food.underWay(page)).toBeVisible()
  },
)
