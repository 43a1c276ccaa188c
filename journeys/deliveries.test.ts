/*
 * Takes parcels and cargo through the page from request to end, while the desk acts for the
 * customers and the company. In each journey the driver starts work before the desk creates a job,
 * and the presses that follow are checked against the page and, in most cases, against the desk's
 * trips or the stored proofs. Trips are numbered from 5001 in the order in which a journey creates
 * them, and their states are expected in that order, so an added or moved request changes the
 * later checks.
 */
import type { Page } from 'playwright'
import { confirmCash, handOver, pictureIn, proveByPhoto, sign, tab, takePhoto } from './deliverySteps'
import { type Desk, expect, journey } from './journey'
import { holdCalls } from './lostReply'
import { installClock } from './phoneClock'
import { losePhoto } from './photoSteps'
import { cargo, parcel } from './services'
import { button, expectTold, pressNotice } from './steps'
import { expectTrips, missRequest, shortTrip, unfold, waitUntilCounted } from './taxiSteps'
import { offlineButton, TAKEN } from './workSteps'

/**
 * The exact match keeps a longer label that contains the number from fitting, and the search
 * within the tab panel leaves out notices that name the same job.
 */
const card = (page: Page, number: string) => page.getByRole('tabpanel').getByLabel(number, { exact: true })

/** The kinds of the files that lie in the object store under the addresses that the server was given. */
async function storedProofs(page: Page, desk: Desk, panel: string): Promise<string[]> {
  // The third cell of a row holds the link to its proof. If the panel gives nothing the list is
  // empty, which fails against the expected kinds.
  const cells = (await desk.panel(panel))?.map(row => row[2]) ?? []
  return Promise.all(
    cells.map(async cell => {
      // Ten bytes reach both marks: "PNG" stands at bytes 1 to 3 of its format, "JFIF" at bytes 6
      // to 9. Latin-1 turns each byte into one character, so the binary bytes around them do no
      // harm.
      const bytes = await (await page.request.get(Object(cell).href)).body()
      return (
        bytes
          .subarray(0, 10)
          .toString('latin1')
          .match(/PNG|JFIF/)?.[0] ?? 'no picture'
      )
    }),
  )
}

journey(
  'a courier collects cash from sender and recipient, proves both handovers, and keeps a proof whose upload failed',
  async ({ page, desk }) => {
    await parcel.startWork(page, desk)
    // As both sides pay, the driver is asked about cash twice, at the pickup and at the delivery.
    await desk.do('parcel-request', {
      ...shortTrip,
      rider: 'Rosa',
      payer: 'both',
      notes: 'Ring twice',
      box: '1',
      tip: '2',
    })
    for (const text of ['Notes : Ring twice', 'Type : Courier', '2 Kg', 'Box Required'])
      await expect(page.getByText(text)).toBeVisible()
    await parcel.accept(page)
    await button(page, 'ARRIVED').click()
    await waitUntilCounted(page.getByRole('timer'), 1)
    await button(page, 'PARCEL RECEIVED').click()
    await expect(page.getByText(/^Did you collect cash USD [56]\.\d\d from customer\?$/)).toBeVisible()
    await confirmCash(page)
    // The courier drives off during the upload.
    const upload = await holdCalls(page, 'store/**')
    await proveByPhoto(page)
    await parcel.drive(desk)
    upload()
    await expect(page.getByText('Noor Haddad')).toBeVisible()
    await parcel.addToll?.(page, '3')
    await expectTold(page, 'Tolls added sucessfully')

    // From here each upload fails, so the signature cannot reach the store and the trip must stay
    // in progress.
    await page.route('**/store/**', route => route.abort())
    await button(page, 'COMPLETE').click()
    await confirmCash(page)
    await sign(page)
    await handOver(page)
    await expectTold(page, 'Something went wrong')
    await expectTrips(desk, 'in progress')
    // The store must be reachable again before the second try. The reload empties the page's
    // memory, so the signature found below must have been kept elsewhere.
    await page.unrouteAll()
    await page.reload()
    await button(page, 'COMPLETE').click()
    const reminder = page.getByText(/^Did you collect cash/)
    // Takes "USD 9.05", say, out of the question. Without a sum the text stays empty and fails the
    // pattern below.
    const [cash = ''] = /USD [\d.]+/.exec(await reminder.innerText()) ?? []
    await confirmCash(page)
    await expect(pictureIn(page, 'Upload Signature')).toBeAttached()
    await handOver(page)

    // The sum of the road, the box and the toll.
    expect(cash).toMatch(/^USD (8\.[7-9]|9\.[0-2])\d$/)
    await expect(parcel.shows.fare(page)).toHaveText(cash)
    await expect(page.getByText('You got a tip for this trip USD 2.00 (Cash)')).toBeVisible()
    await expect(page.getByText('You have successfully delivered Parcel of Rosa Delgado')).toBeVisible()
    // The photo of the pickup comes first, then the signature of the delivery.
    expect(await storedProofs(page, desk, 'Proofs of parcels')).toEqual(['JFIF', 'PNG'])
    await button(page, 'DELIVERED').click()
    // The texts of neighbouring elements run together here, as in "USD 9.05Earnings1Total
    // Deliveries". The tip is not part of this sum.
    await expect(page.getByText(`${cash}Earnings1Total Deliveries`)).toBeVisible()
    await parcel.expectFullRoad?.(desk)
  },
)

journey(
  'cargo is taken from the list, priced by the meter and paid by card, and its sender is rated',
  async ({ page, desk }) => {
    await cargo.startWork(page, desk)
    // A broadcast request is taken from the list instead of a popup. With the meter as its price,
    // the driver has to type the fare before he can prove the delivery.
    await desk.do('cargo-request', { ...shortTrip, broadcast: 'Y', price: 'meter', payment: 'card' })
    await tab(page, 'New Order').click()
    await button(page, 'ACCEPT REQUEST').click()
    await cargo.pickUp(page, desk)
    await button(page, 'COMPLETE').click()
    await page.getByRole('textbox', { name: 'Add Meter Fare' }).fill('25')
    await button(page, 'Add').click()
    await button(page, 'OKAY').click()
    await takePhoto(page)
    await handOver(page)

    await expect(cargo.shows.fare(page)).toHaveText('USD 25.00')
    await expect(page.getByText('You have successfully delivered Cargo.', { exact: true })).toBeVisible()
    expect(await storedProofs(page, desk, 'Proofs of cargo')).toEqual(['JFIF', 'JFIF'])
    await page.getByRole('radio', { name: '4' }).click()
    // The wait starts before the press, as a quick reply would otherwise be missed.
    const rating = page.waitForResponse(/cargo\/rating/)
    await button(page, 'DELIVERED').click()
    expect(await (await rating).json()).toMatchObject({ status: 1 })
    await expect(offlineButton(page)).toBeVisible()
  },
)

for (const service of [parcel, cargo])
  journey(
    `${service.name}: each handover is proved, though the phone loses the page and the browser at its camera`,
    async ({ page, desk }) => {
      await service.startWork(page, desk)
      await service.request(desk)
      await service.accept(page)
      await button(page, 'ARRIVED').click()
      for (const step of [`${service.name.toUpperCase()} RECEIVED`, 'COMPLETE']) {
        // Once the page or the browser is lost, the same presses must lead back to the proof, so
        // they are handed over as a function. Only the delivery of a parcel asks about cash on the
        // way.
        const openProof = async () => {
          await button(page, step).click()
          if (service === parcel && step === 'COMPLETE') await confirmCash(page)
        }
        await openProof()
        // He signs before he opens the camera, so that there is a signature to lose. It must still
        // be there after the photo.
        await sign(page)
        await losePhoto(page, button(page, 'Upload Image'), openProof)
        await expect(pictureIn(page, 'Upload Signature')).toBeAttached()
        await handOver(page)
      }
      await expect(service.shows.doneButton(page)).toBeVisible()
    },
  )

for (const [service, notice] of [
  [parcel, /User has cancelled the delivery\.$/],
  [cargo, /User has cancelled the trip\.$/],
] as const)
  journey(`${service.name}: refused, missed, and cancelled by either side`, async ({ page, desk }) => {
    const clock = await installClock(page)
    const home = offlineButton(page)
    await service.startWork(page, desk)
    await service.request(desk)
    await button(page, 'Reject').click()
    await button(page, 'YES').click()
    await expect(home).toBeVisible()

    // Leaves the fields to missRequest, and adds only the name of the service, as in
    // "parcel-request".
    const request = (fields: Record<string, string>) => desk.do(`${service.name}-request`, fields)
    await missRequest(clock, request, service.shows.popup(page))
    // A missed request counts as refused, just like the one that the driver rejected himself.
    await expectTrips(desk, 'refused', 'refused')
    await expect(home).toBeVisible()

    await service.request(desk)
    await service.accept(page)
    await unfold(page)
    await button(page, 'CANCEL DELIVERY').click()
    await button(page, 'YES, CANCEL').click()
    // A reason is chosen before the cancellation is confirmed.
    await page.getByRole('radio', { name: 'I cannot reach the pickup' }).click()
    await button(page, 'CANCEL').click()
    await expect(home).toBeVisible()

    // The sender cancels while the driver asks for a signature, too. Nobody needs the proof any more.
    await service.request(desk)
    await service.accept(page)
    await button(page, 'ARRIVED').click()
    await page.getByRole('button', { name: /RECEIVED$/ }).click()
    await takePhoto(page)
    await button(page, 'Upload Signature').click()
    // The cancellation must meet an open signature pad, so this waits for it first.
    await expect(page.getByRole('img', { name: 'E-Sign' })).toBeVisible()
    await desk.do('cancel')
    await expectTold(page, notice)
    await expect(home).toBeVisible()

    // A job that the driver was given has no cross to refuse it. The back key still does.
    await service.assign(desk)
    await expect(button(page, 'OKAY')).toBeVisible()
    await page.keyboard.press('Escape')
    await button(page, 'YES').click()
    // One state for each job above, in order: rejected, missed, cancelled by the driver, cancelled
    // by the sender, and given to him but refused.
    await expectTrips(desk, 'refused', 'refused', 'by the driver', 'by the rider', 'refused')
    await expect(home).toBeVisible()
  })

journey(
  'parcels are taken from the list, started when due, and confirmed at a reminder',
  async ({ page, desk }) => {
    const home = offlineButton(page)
    // Waits for the accepted job to show before it cancels, so that the cancellation meets a job
    // under way and the return home is caused by it.
    const cancel = async (trip: string) => {
      await expect(parcel.shows.accepted(page)).toBeVisible()
      await desk.do('cancel', { trip })
      await expect(home).toBeVisible()
    }
    await parcel.startWork(page, desk)
    await expect(page.getByText('No Upcoming Deliveries')).toBeVisible()
    await desk.do('parcel-request', { broadcast: 'Y' })
    await button(page, 'ACCEPT REQUEST').click()
    await cancel('5001')

    // A parcel that is due in ten minutes does not start when it is accepted. It moves to the
    // driver's own list, and he starts it from there.
    await desk.do('parcel-request', { broadcast: 'Y', scheduled: 'Y', minutes: '10' })
    await button(page, 'ACCEPT REQUEST').click()
    await expect(tab(page, 'My Order')).toHaveAttribute('aria-selected', 'true')
    await card(page, '#5002').getByText('Accepted').click()
    await button(page, "LET'S PICK UP").click()
    await expectTrips(desk, 'cancelled', 'arriving')
    await cancel('5002')

    await desk.do('parcel-assign')
    // One call gives him two parcels, #5003 and #5004. Both must exist before the reminders name
    // them.
    await expect(card(page, '#5004')).toBeVisible()
    // The first reminder is refused and the second accepted, so the two parcels end in different
    // states.
    await desk.do('parcel-remind', { trip: '5003', seconds: '300' })
    await button(page, 'Reject').click()
    await button(page, 'YES').click()
    await expect(home).toBeVisible()
    await desk.do('parcel-remind', { trip: '5004', seconds: '300' })
    await button(page, 'START').click()
    await expect(parcel.shows.accepted(page)).toBeVisible()
    await expectTrips(desk, 'cancelled', 'cancelled', 'refused', TAKEN)
  },
)

journey(
  'cargo that was accepted for later is started from its row, and leaves the list when it is cancelled',
  async ({ page, desk }) => {
    await cargo.startWork(page, desk)
    await expect(page.getByText('No Scheduled Trips')).toBeVisible()
    // Only cargo without a time may be started at once.
    for (const timed of ['Y', 'N'])
      await desk.do('cargo-request', { broadcast: 'Y', scheduled: 'Y', minutes: '90', timed })
    await tab(page, 'New Order').click()
    // The first round made #5001 with a time, the second #5002 without one. An accepted row has to
    // leave this list.
    for (const number of ['#5001', '#5002']) {
      await card(page, number).getByRole('button').click()
      await expect(card(page, number)).toBeHidden()
    }
    await tab(page, 'My Order').click()
    await expect(card(page, '#5002')).toContainText('Van')
    await desk.do('cancel', { trip: '5001' })
    await pressNotice(page, /#5001 .*cancelled the trip/)
    await expect(card(page, '#5001')).toBeHidden()
    // #5001 has left the list, so this button belongs to #5002.
    await button(page, 'START').click()
    // Going back must not use up the start: the same row has to offer it again.
    await button(page, 'Back').click()
    await button(page, 'START').click()
    await button(page, 'ARRIVED').click()
    await expectTrips(desk, 'by the rider', 'arrived')
  },
)
