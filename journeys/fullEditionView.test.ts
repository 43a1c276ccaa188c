import { walkFullEdition } from './fullEdition'
import { journey } from './journey'
import { watchRoad } from './roadWatch'
import { button } from './steps'
import { driveTo, shortTrip, startWork, swipe } from './taxiSteps'

walkFullEdition()
journey.override('isDrawn', true)

journey('the map of a trip with swipe buttons is calm and clear all the way', async ({ page, desk }) => {
  await startWork(page, desk)
  const expectCalm = await watchRoad(page)
  // This road leads past the corner of the map in which the buttons stand.
  await desk.do('request', { ...shortTrip, pickup: 'Corner Bakery', dropoff: 'Island Museum' })
  await button(page, 'ACCEPT').click()
  await driveTo(desk, 'Corner Bakery', 'Saffron Street')
  await swipe(page, 'SWIPE TO ARRIVED')
  await expectCalm('pickup')
  await swipe(page, 'SWIPE TO PICK UP')
  // The map turns to the destination only once the server has confirmed the pickup.
  await button(page, 'SWIPE TO COMPLETE').waitFor()
  await expectCalm('destination')
  await driveTo(desk, 'Island Museum', 'Pepper Street')
  await swipe(page, 'SWIPE TO COMPLETE')
  await expectCalm('destination')
})
