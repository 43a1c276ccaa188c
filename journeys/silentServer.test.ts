/*
 * Checks for each service that a driver can finish a job on a bad connection. One journey
 * withholds replies to the calls about the job, its end and its rating, and the other stops the
 * call that ends the job and has the driver send it again. Both take the steps from the service's
 * own object, so the same code runs for all of them, and both ask the desk at the end whether the
 * job counts as completed.
 */
import { expect, journey } from './journey'
import { keepReply, stopNextCall } from './lostReply'
import { installClock } from './phoneClock'
import { services } from './services'
import { button, expectTold, toast } from './steps'
import { jumpTo } from './taxiSteps'
import { changeTimers } from './timers'
import { offlineButton } from './workSteps'

for (const service of services) {
  const { name, shows, paths } = service

  journey(`${name}: a job can be done though the server never replies`, async ({ phone, page, desk }) => {
    // The phone gives a call up after a while and goes on. That must not help here, however slow the machine is.
    await phone.addInitScript(changeTimers, { waits: [20_000, 60_000], times: 1000 })
    await service.startWork(page, desk)
    await service.request(desk)
    // These routes come after the request and before the driver accepts, so that starting work
    // still gets its replies.
    for (const path of [paths.job, paths.end, /\/rating\b/]) await page.route(path, keepReply)
    await service.accept(page)
    await service.pickUp(page, desk)
    await jumpTo(desk, 'Central Station', 'Dove Street')
    await service.end(page, desk)
    await service.expectJobs(desk, 'completed')
    const star = page.getByRole('radio', { name: '4' })
    // This looks once and doesn't wait, so a service that shows no stars at this point simply goes
    // on to its last button.
    if (await star.isVisible()) await star.click()
    await shows.doneButton(page).click()
    await expect(offlineButton(page)).toBeVisible()
    await expect(toast(page)).toBeHidden()
  })

  journey(
    `${name}: an end that reaches nobody can be sent again after 20 seconds`,
    async ({ page, desk }) => {
      const clock = await installClock(page)
      await service.startWork(page, desk)
      await service.request(desk)
      await service.accept(page)
      await service.pickUp(page, desk)
      await jumpTo(desk, 'Central Station', 'Dove Street')
      // The promise is taken before the tap and awaited after it. Awaiting it here would hang, as
      // the call goes out only through askToEnd.
      const sent = stopNextCall(page, paths.end)
      await service.askToEnd(page, desk)
      await sent
      // The time may pass only once the call has gone out, since the 20 seconds are those that the
      // application waits for it.
      await clock.pass(20, paths.end)
      await expectTold(page, 'Something went wrong')
      // The screen on which a courier hands an order over is still open.
      if (name === 'food') await button(page, 'COMPLETE ORDER').click()
      else await service.askToEnd(page, desk)
      await expect(shows.doneButton(page)).toBeVisible()
      await service.expectJobs(desk, 'completed')
    },
  )
}
