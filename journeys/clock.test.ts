/*
 * Has the phone's clock set back only once the application is closed, drives on unseen, and
 * expects the whole road when the page opens again.
 */
import { journey } from './journey'
import { driveUnseen, expectWholeRoad, setClock, setOutWithRider, useOwnPositions } from './phoneSteps'
import { closeApplication } from './steps'

journey(
  'a clock that is set back while the application is closed costs no kilometre',
  async ({ page, phone, desk }) => {
    await useOwnPositions(phone)
    await setOutWithRider(page, desk)
    await closeApplication(page)
    await setClock(page, -3.5)
    await driveUnseen(page)
    await page.goto('/')
    await expectWholeRoad(page)
  },
)
