import type { Entry } from './day/books'
import { steps } from './day/jobSteps'
import { moments } from './day/plan'
import { expect, journey } from './journey'
import { delayNextCall } from './lostReply'
import { installClock } from './phoneClock'
import { services } from './services'
import { button, expectTold } from './steps'
import { arrive, askToEnd, expectTrips, jumpTo, setOut, shortTrip, startWork, untilLinked } from './taxiSteps'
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
      const own = steps[name]
      for (const [index, moment] of moments.slice(0, -1).entries()) {
        if (moment === 'aboard') await jumpTo(desk, 'Central Station', 'Dove Street')
        const { sent, answer } = delayNextCall(page, own[moment].call)
        const taken = own[moment].take(page, desk, entry)
        await sent
        await expectTold(page, 'Something went wrong')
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

journey(
  'a driver who opens the application anew while the server hangs comes to each next step without another press',
  async ({ phone, page, desk }) => {
    const clock = await installClock(page)
    // Without push messages the phone would read the job every half minute.
    await phone.grantPermissions(['notifications'])

    /** The server acts on his press only after the page has opened anew and asked how things stand. */
    async function pressInVain(path: RegExp, press: () => Promise<void>): Promise<void> {
      const { sent, act } = delayNextCall(page, path)
      await press()
      await sent
      await page.reload()
      await untilLinked(desk)
      await clock.pass(10)
      await act()
      await clock.pass(30)
    }

    await startWork(page, desk)
    await desk.do('request', shortTrip)
    await pressInVain(/\/trip\/\d+/, () => button(page, 'ACCEPT').click())
    await arrive(page)
    await setOut(page)
    await jumpTo(desk, 'Central Station', 'Dove Street')
    await pressInVain(/\/trip\/end/, () => askToEnd(page))
    await expect(button(page, 'RATE RIDER')).toBeVisible()
    await expectTrips(desk, 'completed')
  },
)
