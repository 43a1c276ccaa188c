/*
 * Takes each entry of services through one whole job, from startWork to the completed list, with
 * the server's way of writing fields changed beforehand.
 */
import { expect, journey } from './journey'
import { doJob, services } from './services'
import { offlineButton } from './workSteps'

for (const service of services)
  journey(
    `${service.name}: a job is taken, done and charged if the server sends numbers as texts, and empty texts for missing fields`,
    async ({ page, desk }) => {
      await desk.do('manner', { others: 'Y', empty: 'Y' })
      await service.startWork(page, desk)
      await doJob(service, page, desk)
      // A service with its own check of the road uses that instead of the fare.
      if (service.expectFullRoad) await service.expectFullRoad(desk)
      else await expect(service.shows.fare(page)).toContainText(service.fullFare)
      await service.shows.doneButton(page).click()
      await expect(offlineButton(page)).toBeVisible()
      await service.expectJobs(desk, 'completed')
    },
  )
