/*
 * Runs one journey for each service, in which its job is under way while every other service sends
 * a request in turn. Each request must show, go away and leave the job's screen in place. At the
 * end the fare and the desk's list of jobs must be as if nobody had interfered.
 */
import { expect, journey } from './journey'
import { services } from './services'
import { button } from './steps'

for (const service of services) {
  journey(`${service.name}: a job goes on while all other services send requests`, async ({ page, desk }) => {
    await service.startWork(page, desk)
    await service.request(desk)
    await service.accept(page)
    await service.pickUp(page, desk)
    await service.drive(desk)

    const others = services.filter(other => other !== service)
    for (const [turn, other] of others.entries()) {
      await other.request(desk)
      await expect(other.shows.popup(page)).toBeVisible()
      // The driver refuses every other request, and the customer cancels the rest.
      if (turn % 2) await desk.do('cancel')
      else {
        await page.keyboard.press('Escape')
        await button(page, 'YES').click()
      }
      await expect(other.shows.popup(page)).toBeHidden()
      await expect(service.shows.underWay(page)).toBeVisible()
    }

    await service.end(page, desk)
    await expect(service.shows.fare(page)).toContainText(service.fullFare)
    await service.expectFullRoad?.(desk)
    // The job itself comes first, then the others in the order of their requests: with three
    // others, refused, cancelled by the rider, refused.
    await service.expectJobs(
      desk,
      'completed',
      ...others.map((_, turn) => (turn % 2 ? 'cancelled by the rider' : 'refused')),
    )
  })
}
