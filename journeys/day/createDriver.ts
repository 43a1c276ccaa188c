import type { DriverRow } from '../../backend/desk/driverRows'
import { openFromMenu } from '../accountSteps'
import { expect } from '../journey'
import { button } from '../steps'
import { goOffline, offlineButton } from '../workSteps'
import { type Entry, expectSameBooks, ledgerAt } from './books'
import { createCar } from './createCar'
import { createCustomers } from './createCustomers'
import { createMishaps, type Visitor } from './createMishaps'
import { createPhone, type Stage } from './createPhone'
import { createShift } from './createShift'
import { createView } from './createView'
import { createWork } from './createWork'
import { serviceOf } from './jobSteps'
import { type Hands, keepHour } from './keepHour'
import { notices } from './notices'
import {
  type Diversion,
  isCalledOffAsleep,
  moments,
  type PlannedJob,
  type Task,
  type TopUp,
  type Visit,
} from './plan'
import { payIn } from './topUp'

/** Milliseconds in which a screen slides in, also on a busy machine. */
const A_MOMENT = 1500

/** Milliseconds after which the time to answer is up, if the driver is to miss the request. */
const TIME_TO_MISS = 10_000

/**
 * A driver who does as planned, whatever happens to him. The journey keeps books on him. A visitor is another driver,
 * who may have the phone for a while.
 */
export function createDriver(place: Omit<Stage, 'self'>, self: DriverRow, visitor?: Visitor) {
  const stage = { ...place, self }
  const { page, desk, tell } = stage
  const phone = createPhone(stage)
  const car = createCar(stage)
  const customers = createCustomers(stage)
  const view = createView(stage)
  const shift = createShift(stage, phone, customers)
  const mishaps = createMishaps(stage, phone, customers, view, shift, visitor)
  const { accept, carryOut } = createWork(stage, phone, car, customers, view, mishaps)
  const topUps: TopUp[] = []

  const expectLink = () => phone.expectLink(offlineButton(page))

  const hands: Hands = {
    ask: customers.ask,
    accept,
    refuse: view.refuse,
    park: car.park,
    carryOut,
    comeHome: shift.comeHome,
    sleep: phone.sleep,
    loseNetworkFor: phone.loseNetworkFor,
    expectLink,
    expectNothingLost: customers.expectNothingLost,
  }

  /** Opens the screen or the dialog that the driver has before him when the request comes. */
  async function divert(to: Diversion): Promise<void> {
    // Only the home of a taxi leads to the bookings.
    const bookings = button(page, 'Upcoming Trips')
    if (to === 'a question') await offlineButton(page).click()
    else if (to !== 'his bookings') await openFromMenu(page, ...(to === 'his wallet' ? ['Wallet'] : []))
    else if (await bookings.isVisible()) await bookings.click()
  }

  /** The request waits for the driver to wake his phone, unless it is called off before. */
  async function hearAsleep(job: PlannedJob): Promise<Entry> {
    await car.park(job)
    const wake = await phone.sleep()
    const entry = await customers.ask(job)
    if (isCalledOffAsleep(job.fate, 'asked')) await customers.callOff(entry)
    if (job.isGivenAsleep) await desk.do('offer-again', { trip: String(entry.id), accepted: 'Y', told: 'N' })
    await wake()
    if (job.isUntold) await view.learn(entry)
    if (!job.isGivenAsleep) return entry
    await page.waitForTimeout(TIME_TO_MISS)
    // The job is his by now. The phone may show him no more than a notice of it, and then he finds the job at home.
    const otherScreen = page.getByRole('heading', { name: /^(Wallet|Upcoming Trips)$/ })
    if (await otherScreen.isVisible()) await button(page, 'Back').click()
    return entry
  }

  async function doJob(job: PlannedJob): Promise<void> {
    await shift.serveAll()
    await expectLink()
    if (job.diversion) await divert(job.diversion)
    // A request that the driver is to miss rings no longer than the car may need to park, and he never drives there.
    const park = async () => job.fate.end === 'missed' || car.park(job)
    const entry = job.isAskedAsleep
      ? await hearAsleep(job)
      : (await Promise.all([customers.ask(job), park()]))[0]
    if (!entry.isOver) await carryOut(entry, moments)
    if (job.diversion === 'a question') {
      // What the request has covered slides in again once the request has gone.
      await expect(serviceOf(job.kind).shows.popup(page)).toBeHidden()
      await page.waitForTimeout(A_MOMENT)
    }
    await shift.comeHome()
    // A mishap that still waits for its call would disturb another job.
    await page.unrouteAll({ behavior: 'ignoreErrors' })
  }

  async function topUp(payment: TopUp): Promise<void> {
    const hasCard = topUps.some(({ by }) => by === 'card')
    await payIn(page, desk, payment, hasCard)
    topUps.push(payment)
  }

  /**
   * The driver signs out, or his session ends. Another driver has the phone for a while, and then the first one signs
   * in again.
   */
  async function handOver({ tasks, isSessionEnded }: Visit): Promise<void> {
    await expectLink()
    await desk.do('inbox', { driver: String(self.id), event: 'onAdminCancel', body: '{}' })
    await expect(notices(page)).toBeAttached()
    if (isSessionEnded) await phone.loseSession()
    else {
      await goOffline(page)
      await shift.signOut()
    }
    await visitor?.visit(tasks)
    await shift.signInAgain()
    await shift.goOnlineForAll()
  }

  async function work(tasks: Task[]): Promise<void> {
    for (const task of tasks) {
      if ('job' in task) await doJob(task.job)
      else {
        tell(JSON.stringify(task))
        if ('topUp' in task) await topUp(task.topUp)
        else if ('hour' in task) {
          await shift.serveAll()
          await keepHour(stage, hands, task.hour)
        } else if ('visit' in task) await handOver(task.visit)
        else await shift.rest(task.isBreakReplyLost)
      }
    }
  }

  async function checkBooks(): Promise<void> {
    const { entries } = customers
    for (const { id, metres } of await ledgerAt(desk, self)) {
      const entry = entries.find(each => each.id === id)
      if (entry?.metres) tell(`#${id} ${entry.job.kind}: ${metres} of ${entry.metres} metres`)
    }
    await expectSameBooks(page, desk, self, { entries, topUps, online: phone.secondsOnline() })
    await button(page, 'Back').click()
  }

  return {
    startWork: shift.start,
    reload: phone.reload,
    work,

    /** Has another driver's phone for a while, and finds nothing on it but what is his own. */
    async visit(tasks: Task[] = []): Promise<void> {
      tell(`${self.name} has the phone`)
      await shift.signInAgain()
      if (tasks.length > 0) {
        await shift.goOnlineForAll()
        await work(tasks)
        await goOffline(page)
      }
      await checkBooks()
      await shift.signOut()
      tell(`${self.name} is gone`)
    },

    async endWork(): Promise<void> {
      await goOffline(page)
      await checkBooks()
    },
  }
}
