import { walkFullEdition } from './fullEdition'
import { journey } from './journey'
import { watchRoad } from './roadWatch'
import { button } from './steps'
import { driveTo, shortTrip, startWork, swipe } from './taxiSteps'

walkFullEdition()
journey.override('isDrawn', true)

journey('a driver who swipes his trip on sees it calmly from end to end', async ({ page, desk }) => {
  await startWork(page, desk)
  const expectCalm = await watchRoad(page)
  // The road from here leads past the corner of the map where the buttons stand.
  await desk.do('request', { ...shortTrip, pickup: 'Corner Bakery', dropoff: 'Island Museum' })
  await button(page, 'ACCEPT').click()
  await driveTo(desk, 'Corner Bakery', 'Saffron Street')
  await swipe(page, 'SWIPE TO ARRIVED')
  await expectCalm('pickup')
  await swipe(page, 'SWIPE TO PICK UP')
  // The map turns to the destination only once the server has heard it.
  await button(page, 'SWIPE TO COMPLETE').waitFor()
  await expectCalm('destination')
  await driveTo(desk, 'Island Museum', 'Pepper Street')
  await swipe(page, 'SWIPE TO COMPLETE')
  await expectCalm('destination')
})
