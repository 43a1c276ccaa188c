/*
 * Starts a street pickup up to the point where the trip could begin, then visits the queue, the
 * driver's destination and the choice of services. Four services are clicked while he signs in, so
 * that they are settled before he goes online. The later part returns to the home screen in
 * between, from where the queue and the menu are reached.
 */
import { openFromMenu } from './earningsSteps'
import { expect } from './journey'
import { openSignedIn } from './signedIn'
import { button } from './steps'
import { startWork } from './taxiSteps'
import { goBack, press, tour } from './tourSteps'

tour('a street pickup, and the places of a driver', async ({ page, desk, see }) => {
  const open = (label: string) => button(page, label).first().click()
  // Waits for an open dialog to go before it types, since it may still cover the search field.
  const search = async (place: string) => {
    await expect(page.getByRole('dialog')).toBeHidden()
    await page.getByRole('textbox', { name: 'Search here' }).fill(place)
  }
  // A result carries the place twice at the start of its name, as in "Island Museum Island
  // Museum". The place goes into the pattern as it stands, so it must not hold characters with a
  // meaning there.
  const found = (place: string) => page.getByRole('button', { name: new RegExp(`^${place} ${place}`) })

  await desk.do('configure', { tm_001_00: 'Y', tm_002: 'Y', tm_020: 'Y' })
  // Replaces the usual opening step of startWork, which goes online right after it. The boxes must
  // therefore be clicked in here.
  await startWork(page, desk, async (...driver) => {
    await openSignedIn(...driver)
    for (const name of ['Parcel', 'Delivery', 'Rental', 'Cargo'])
      await page.getByRole('checkbox', { name, exact: true }).click()
  })
  await press(page, 'E-Hailing')
  await see('Home-services', button(page, 'Cargo'))
  // The label occurs more than once while the services are unfolded, and the last one is pressed.
  await button(page, 'E-Hailing').last().click()
  await press(page, 'Layers')
  await see('Home-layers', 'Show Zones')
  // The second press on Layers folds them away again before the next button is used.
  await press(page, 'Layers', 'Token Booking, Street Pickup')
  await see('Home-start', button(page, 'Token Booking'))
  await press(page, 'Token Booking')
  await see('ScanQrToken', page.getByLabel('Enter the 4-digit code'))
  await goBack(page)

  await press(page, 'Token Booking, Street Pickup', 'Street Pickup')
  await see('Home-question', button(page, 'GET ESTIMATE'))
  await press(page, 'GET ESTIMATE')
  await page.getByLabel('Mobile Number').fill('2025550151')
  await press(page, 'NEXT')
  await see('StreetPickUpInfo', 'Rosa')
  await press(page, 'SUBMIT')
  await open('Select Vehicle Type')
  await see('StreetPickupTrip-types', page.getByRole('radio', { name: 'Comfort' }))
  await press(page, 'SUBMIT')
  await open('Select Destination')
  await press(page, 'Pin On Map')
  await see('SelectLocation-pin', button(page, 'DONE'))
  await press(page, 'Back', 'Saved Places', '+Add new address')
  await search('Island Museum')
  await see('SelectLocation', found('Island Museum'))
  await found('Island Museum').click()
  await see('SavedPlacesList', button(page, 'More options'))
  await page.getByRole('button', { name: /^Other Island Museum/ }).click()
  await see('StreetPickupTrip', button(page, 'TAP TO START'))
  await goBack(page, 2)

  // 140 stays below the 144 kilometres an hour above which the phone takes a position for an
  // error. Arrival needs no wait of its own, as the next press has to find the queue.
  await desk.do('drive', { to: 'Central Station', speed: '140' })
  await press(page, 'You are in Queue View More')
  await see('Queue', page.getByRole('status', { name: 'Queue Number' }))
  await goBack(page)
  await openFromMenu(page, 'Settings')
  await page.getByRole('button', { name: 'Set Destination' }).click()
  await search('Island Museum')
  await found('Island Museum').click()
  await see('SetDestination', button(page, 'DONE'))
  await goBack(page)
  await page.getByRole('button', { name: 'Switch Vehicle Type' }).click()
  await see('SwitchServiceType', button(page, 'Cargo'))
  await press(page, 'E-Hailing')
  await see('SelectServiceType', page.getByRole('switch', { name: 'Comfort' }))
})
