/*
 * Takes a taxi trip and a rental from the request to the receipt, and after each of them a job for
 * later. The taxi tour uses the shared taxi steps and the rental tour their counterparts in
 * rental, so both follow the same course. Requests come from the desk and are answered on the
 * page. The job for later is sent after the first one is finished and the home screen is back.
 */
import type { Page } from 'playwright'
import { tab } from './deliverySteps'
import { openFromMenu } from './earningsSteps'
import { openPastJob } from './recordSteps'
import { rental } from './rentalSteps'
import { button } from './steps'
import * as taxi from './taxiSteps'
import { goBack, press, tour } from './tourSteps'
import { offlineButton } from './workSteps'

/** A request that waits until it has been examined, with all that a customer can add. */
const patient = { ...taxi.shortTrip, rider: 'Rosa', notes: 'Ring twice', tip: '2', seconds: '300' }

/**
 * Both tours send this, the rental with a package added. It keeps the 300 seconds of shortTrip,
 * which leaves time to look at the screens.
 */
const later = { ...taxi.shortTrip, scheduled: 'Y', broadcast: 'Y', minutes: '20' }

const heading = (page: Page, name: string) => page.getByRole('heading', { name })

tour('a taxi trip, its receipt, and one for later', async ({ page, desk, see }) => {
  await desk.do('configure', { tm_019: 'Y', taxes: 'Y' })
  await taxi.startWork(page, desk)
  await see('TaxiHome', offlineButton(page))
  await desk.do('request', { ...patient, luggage: '2' })
  await see('NewRequestScreen', 'Rider Has Completed')
  await taxi.accept(page)
  await see('OnTrip', 'Rosa')
  await taxi.unfold(page)
  await see('OnTrip-unfolded', button(page, 'CHAT'))
  await press(page, 'CHAT')
  await page.getByLabel('Type Here').fill('Two minutes')
  await press(page, 'Send')
  await desk.do('chat', { text: 'I am at the door' })
  await see('Chat', page.getByRole('log').getByText('I am at the door'))
  // The chat has to be closed before fold, which presses an expanded button of the panel beneath.
  await press(page, 'Close')
  await taxi.fold(page)
  await taxi.arrive(page)
  await see('OnTrip-arrived', button(page, 'Select Luggage'))
  await taxi.setOut(page)
  await press(page, '+ Tolls', 'View Tolls')
  await see('ViewTolls', heading(page, 'Tolls'))
  await goBack(page)
  await taxi.complete(page)
  await see('Ratings', 'Cash to Collect')
  await press(page, 'RATE RIDER')
  await offlineButton(page).waitFor()
  await openPastJob(page, 'taxi')
  await see('TripDetail', 'Your payment')
  // Two steps lead from the receipt over the past jobs to the home screen, where the menu is
  // opened next.
  await goBack(page, 2)
  await openFromMenu(page, 'Ratings')
  await see('DriverRatings', /^Review : /)
  await goBack(page)

  await desk.do('request', later)
  await press(page, 'Upcoming Trips')
  await see('ScheduleMain', button(page, 'ACCEPT REQUEST'))
  await press(page, 'ACCEPT REQUEST')
  // Accepting leads to My Jobs without a press. The wait for the selected tab makes sure that the
  // next press meets that list.
  await tab(page, 'My Jobs').and(page.locator('[aria-selected=true]')).waitFor()
  // The trip before had the number 5001, so this one is 5002. Another request sent in between
  // would shift the number.
  await press(page, '#5002')
  await see('UpcomingNormalOnTrip', page.getByRole('button', { name: "LET'S PICK UP" }))
  await desk.do('remind', { trip: '5002', seconds: '300' })
  await see('ScheduleReminder', heading(page, 'Schedule Reminder'))
})

tour('a rental, its receipt, and one for later', async ({ page, desk, see }) => {
  await rental.startWork(page, desk)
  await desk.do('rental-request', { ...patient, payment: 'cash and wallet' })
  await see('RentalNewRequest', rental.shows.popup(page))
  await rental.accept(page)
  await rental.pickUp(page)
  await see('RentalOnTrip', rental.shows.underWay(page))
  await rental.end(page)
  await see('RentalRatings', rental.shows.fare(page).getByText(/USD/))
  await press(page, 'RATE RIDER')
  await offlineButton(page).waitFor()
  await openPastJob(page, 'rental')
  await see('RentalTripDetail', 'Your payment')
  await goBack(page, 2)
  await desk.do('rental-request', { ...later, package: 'daily' })
  // After loading anew, the rental home offers the waiting request itself, whereas the taxi tour
  // opens Upcoming Trips for it.
  await page.reload()
  await see('RentalHomeUI', button(page, 'ACCEPT REQUEST'))
  await press(page, 'ACCEPT REQUEST')
  // The empty list shows that the request has been accepted. Here the tab does not change by
  // itself, so My Jobs is pressed after that.
  await page.getByText('No Upcoming Trips').waitFor()
  await tab(page, 'My Jobs').click()
  await press(page, '#5002')
  // Written without the apostrophe that the taxi's button has, so the two tours cannot share the
  // text.
  await see('UpcomingRentalOnTrip', button(page, 'LETS PICK UP'))
})
