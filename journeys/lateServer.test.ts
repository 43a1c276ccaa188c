import type { Entry } from './day/books'
import { steps } from './day/jobSteps'
import { type Kind, moments } from './day/plan'
import { expect, journey } from './journey'
import { delayNextCall } from './lostReply'
import { services } from './services'
import { dismissToast } from './steps'
import { jumpTo } from './taxiSteps'
import { changeTimers } from './timers'

const entry = { id: 5001, job: { payment: 'cash', proof: 'signature' } } as Entry

for (const service of services) {
  const { name } = service

  journey(
    `${name}: the driver comes to each next step though the server acts only after he has stopped waiting`,
    async ({ phone, page, desk }) => {
      // He waits for five seconds, and the phone asks again a good second later.
      await phone.addInitScript(changeTimers, { waits: [5000, 20_000], times: 0.25 })
      // Without push messages the phone would read the job every half minute.
      await phone.grantPermissions(['notifications'])
      await service.startWork(page, desk)
      await service.request(desk)
      const own = steps[name as Kind]
      for (const [index, moment] of moments.slice(0, -1).entries()) {
        if (moment === 'aboard') await jumpTo(desk, 'Central Station', 'Dove Street')
        const { sent, answer } = delayNextCall(page, own[moment].call)
        const taken = own[moment].take(page, desk, entry)
        await sent
        await dismissToast(page, 'Something went wrong')
        // What the phone asks by itself after the failure comes too early.
        await page.waitForTimeout(2500)
        await answer()
        await expect(own[moments[index + 1] ?? 'ended'].sign(page)).toBeVisible()
        await taken
      }
      await service.expectJobs(desk, 'completed')
    },
  )
}
