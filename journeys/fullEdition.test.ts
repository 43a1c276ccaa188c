/*
 * Plays a driver's journeys against the edition with everything switched on: a taxi trip, a
 * restart of the application, a support chat with a change of number, parcels, cargo, rental and
 * food. The page stands for the driver's phone, while the desk sends requests into the platform
 * and reads its tables back, so a journey can check both sides. Service objects share their method
 * names, which lets the last loop run two services with the same lines. Steps keep their order,
 * since a screen comes up only when the one before it is done.
 */
import type { Page } from 'playwright'
import { expectSignedOut, openFromMenu, openNumberForm, rowOf, workASecond } from './accountSteps'
import { confirmCash, handOver, sign, takePhoto } from './deliverySteps'
import { walkFullEdition } from './fullEdition'
import { expect, journey } from './journey'
import { setClock, useOwnClock } from './phoneSteps'
import { cargo, parcel, services } from './services'
import { button, closeApplication, enter, enterCode, expectTold, pressNotice } from './steps'
import {
  driveTo,
  expectTrips,
  popup,
  shortTrip,
  startWork,
  swipe,
  THUMB,
  waitUntilCounted,
} from './taxiSteps'
import { takeWholeBrowser } from './wholeBrowser'

// The override has the scope of the file, so the address is fetched once and the journeys below
// share that edition.
walkFullEdition()
takeWholeBrowser()

journey('the fare of a trip adds up with everything that a company can switch on', async ({ page, desk }) => {
  await startWork(page, desk)
  await desk.do('request', {
    ...shortTrip,
    rider: 'Rosa',
    payment: 'cash and wallet',
    passengers: '5',
    promo: '1',
  })
  await expect(popup(page)).toBeVisible()
  await expect(page.getByText(/^EUR/)).toBeVisible()
  await button(page, 'ACCEPT').click()

  await swipe(page, 'SWIPE TO ARRIVED')
  await swipe(page, 'SWIPE TO PICK UP', THUMB)
  // Until the server has answered, the counter is still that of the pickup.
  await expect(button(page, 'SWIPE TO COMPLETE')).toBeVisible()
  const counter = page.getByRole('button', { name: /^\d\d:\d\d$/ })
  // The trip has a count of its own. Seconds carried over from the wait at the pickup would fail
  // here.
  await expect(counter).toHaveText('00:00')
  await counter.click()
  await waitUntilCounted(counter, 3)
  await counter.click()
  await driveTo(desk, 'Central Station', 'Dove Street')
  await expect(page.getByText(/^Approximate Trip Cost USD [4-6]/)).toBeVisible()

  await swipe(page, 'SWIPE TO COMPLETE')
  await button(page, 'Yes').click()
  await expect(page.getByText('Promo code is applied')).toBeVisible()
  // Neighbouring texts run together without a space, so the pattern has to read "WalletUSD" and
  // "2.00Cash". The wallet gives 2.00 and the cash is 2.00 to 2.99, which makes 4.00 to 4.99
  // together.
  await expect(page.getByRole('list', { name: 'Fare' })).toContainText(
    /Amount used from WalletUSD 2\.00Cash to CollectUSD 2\.\d\d/,
  )
  await button(page, 'Fare breakdown').click()
  for (const line of ['City tax', 'Road levy', 'Extra passengers', 'Credited to wallet'])
    await expect(page.getByText(line)).toBeVisible()
  await expectTrips(desk, 'completed')
})

journey(
  'the waiting time stays right if the clock is set right while the application is closed',
  async ({ page, phone, desk }) => {
    await useOwnClock(phone)
    await startWork(page, desk)
    await desk.do('request', shortTrip)
    await button(page, 'ACCEPT').click()
    await swipe(page, 'SWIPE TO ARRIVED')
    const counter = page.getByRole('button', { name: /^\d\d:\d\d$/ })
    await waitUntilCounted(counter, 3)

    // The application has to be gone before the clock moves, or it could notice the change while
    // it runs.
    await closeApplication(page)
    await setClock(page, 30)
    await page.goto('/')
    // Only a count below ten minutes passes, so a larger jump of the clock that got into the
    // waiting time shows here. Reaching four afterwards proves that the count goes on.
    await expect(counter).toHaveText(/^0\d:/)
    await waitUntilCounted(counter, 4)
  },
)

journey(
  'the driver chats with the support, and changes his phone number while he is online',
  async ({ page, desk }) => {
    const driver = await workASecond(page, desk)
    await openFromMenu(page, 'Support')
    const chat = page.frameLocator('iframe')
    await chat.getByLabel('Message').fill('I have a new phone')
    await chat.getByRole('button', { name: 'Send' }).click()
    await expect.poll(() => desk.panel('Support chat')).toContainEqual(['Ada', 'Ada', 'I have a new phone'])
    await desk.do('support-answer', { text: 'Change it in your profile' })
    await expect(chat.getByText('Change it in your profile')).toBeVisible()
    const conversation = page.getByRole('dialog', { name: 'Support' })
    await conversation.getByRole('button', { name: 'Close' }).click()
    // With the conversation closed, this answer has to come as a notice, and pressing that opens
    // the chat again.
    await desk.do('support-answer', { text: 'Did it work?' })
    await pressNotice(page, 'Support Did it work?')
    await expect(chat.getByText('Did it work?')).toBeVisible()
    await conversation.getByRole('button', { name: 'Close' }).click()

    for (const name of ['Settings', 'My Profile', 'EDIT PROFILE']) await button(page, name).click()
    await openNumberForm(page)
    await page.getByLabel('New Mobile Number').fill('2025550188')
    await enter(page, 'Current Password', driver.password)
    // Searches the whole log as one text and takes the first code in it. The code is sent some
    // time after the password is entered, so the poll repeats this until there is one.
    const sentCode = async () => /(\d{4}) is your code/.exec(JSON.stringify(await desk.log()))?.[1] ?? ''
    await expect.poll(sentCode).not.toBe('')
    await enterCode(page, await sentCode())
    await expectSignedOut(page, driver, 'Phone number changed')
    expect(await rowOf(page, driver)).toMatchObject({ phone_number: '2025550188' })
  },
)

async function proveFully(page: Page, note: string): Promise<void> {
  await takePhoto(page)
  await sign(page)
  await expect(button(page, 'NEXT')).toBeHidden()
  await page.getByLabel('Additional info').fill(note)
  await handOver(page)
}

/**
 * The steps are the buttons that follow the first handover at the customer, in their order, and
 * each of them asks for a new proof. A return has one such step and a replacement two. The status
 * is what the desk's table shows at the end.
 */
const waysBack = [
  { action: 'RETURN', steps: ['COMPLETE RETURN'], status: 18 },
  { action: 'REPLACE', steps: ['PARCEL REPLACED', 'COMPLETE'], status: 19 },
]

for (const { action, steps, status } of waysBack)
  journey(
    `a parcel goes back by ${action}, each handover with photo, signature and note`,
    async ({ page, desk }) => {
      await parcel.startWork(page, desk)
      await desk.do('parcel-request', { ...shortTrip, payer: 'the sender' })
      await parcel.accept(page)
      await button(page, 'ARRIVED').click()
      await button(page, 'PARCEL RECEIVED').click()
      await confirmCash(page)
      await proveFully(page, 'Sealed')
      await expect(button(page, 'COMPLETE')).toBeVisible()
      await page.getByRole('button', { name: /min\(s\)$/ }).click()
      await button(page, action).click()
      await proveFully(page, 'Broken')
      // He pays tolls on the way back, too.
      await expect(button(page, steps[0] ?? '')).toBeVisible()
      await page.getByRole('button', { name: /min\(s\)$/ }).click()
      // The method is optional in the type of a service. If it were missing, nothing would be
      // added and the next line would fail.
      await parcel.addToll?.(page, '1.50')
      await expectTold(page, 'Tolls added sucessfully')

      for (const step of steps) {
        await expect(button(page, step)).toBeVisible()
        await expect(button(page, action)).toBeHidden()
        await button(page, step).click()
        // For the fare of the new way, or for the toll.
        await confirmCash(page)
        await proveFully(page, step)
      }
      await expect(parcel.shows.fare(page)).toBeVisible()
      const [picture, signature] = [{ text: 'picture' }, { text: 'signature' }]
      // There are two rows however many proofs were given: three for a return, four for a
      // replacement. The row of the dropoff holds the last note, so "Broken" gives way to
      // "COMPLETE RETURN" or "COMPLETE". Both rows show the final status, that of the pickup too.
      expect(await desk.panel('Proofs of parcels')).toMatchObject([
        [5001, 'pickup', picture, signature, 'Sealed', status],
        [5001, 'dropoff', picture, signature, steps.at(-1), status],
      ])
    },
  )

journey('one proof is enough for cargo, where parcels need all', async ({ page, desk }) => {
  await cargo.startWork(page, desk)
  await cargo.request(desk)
  await cargo.accept(page)
  await button(page, 'ARRIVED').click()
  await button(page, 'CARGO RECEIVED').click()
  await sign(page)
  await handOver(page)
  await cargo.end(page, desk)
  const picture = { text: 'picture' }
  // At the pickup the driver only signs, and that one proof stands in the column where a parcel
  // has its picture. The columns for the signature and the note stay empty.
  expect(await desk.panel('Proofs of cargo')).toMatchObject([
    [5001, 'pickup', picture, '', '', 8],
    [5001, 'dropoff', picture, '', '', 8],
  ])
})

for (const service of services.filter(({ name }) => name === 'rental' || name === 'food'))
  journey(`a job runs from its request to its end: ${service.name}`, async ({ page, desk }) => {
    await service.startWork(page, desk)
    await service.request(desk)
    await service.accept(page)
    await service.pickUp(page, desk)
    await service.end(page, desk)
    await service.expectJobs(desk, /completed|delivered/)
  })
