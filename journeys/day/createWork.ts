import type { Page } from 'playwright'
import { expect } from '../journey'
import { holdCalls } from '../lostReply'
import { expectTold, pressNotice, toast } from '../steps'
import { addToll } from '../taxiSteps'
import type { Entry } from './books'
import type { Car } from './createCar'
import type { Customers } from './createCustomers'
import { type Mishaps, OUT_OF_REACH } from './createMishaps'
import { LINKLESS, type Phone, type Stage } from './createPhone'
import { pressIfThere, type View } from './createView'
import { inFrontWith } from './inFront'
import { serviceOf, steps } from './jobSteps'
import { expectHonestNotices } from './notices'
import { type Moment, moments, type PlannedJob } from './plan'

/** Milliseconds after which no answer comes any more to a call that the driver has given up. */
const LATEST_ANSWER = 20_000

/** What the driver reads if his press has not got through. */
const failure = (page: Page) =>
  toast(page).filter({ hasText: /Something went wrong|check your internet connection/ })

/** The driver does a job as planned, whatever happens to him, and those that come while he is at it. */
export function createWork(
  { page, desk, tell }: Stage,
  phone: Phone,
  car: Car,
  customers: Customers,
  view: View,
  mishaps: Mishaps,
) {
  const { ask } = customers
  const { isOpen, look } = view

  async function payToll({ job }: Entry): Promise<void> {
    await addToll(page, (job.toll / 100).toFixed(2))
    await expectTold(page, 'Tolls added sucessfully')
  }

  /** What the driver or others do in place of his next step. False when he goes on. */
  async function isOver(entry: Entry, moment: Moment): Promise<boolean> {
    const { kind, fate } = entry.job
    if (fate.end === 'missed') return true
    if (fate.end === 'refused') {
      await view.refuse()
      return true
    }
    if (fate.end !== 'cancelled' || fate.at !== moment) return false
    const { sign } = steps[kind][moment]
    const { news } = fate
    // The driver learns that a request is called off only by the live link, or when he answers it.
    if (news === 'heard' && moment === 'asked') await phone.expectLink(sign(page))
    const wake = news === 'missed asleep' ? await phone.sleep() : undefined
    await customers.callOff(entry)
    await wake?.()
    if (news === 'unheard') await view.findOut(entry, moment)
    else await view.expectGone(entry, moment)
    return true
  }

  /** All that happens between two steps. False when the job has ended with it. */
  async function reach(entry: Entry, moment: Moment): Promise<boolean> {
    const { job } = entry
    await expect(steps[job.kind][moment].sign(page)).toBeVisible()
    entry.moment = moment
    tell(`#${entry.id} ${moment}`)
    await customers.expectNothingLost()
    await expectHonestNotices(page, customers.entries)
    for (const { at, what } of job.mishaps) {
      if (at !== moment) continue
      tell(`${moment}: ${what}`)
      await mishaps[what](entry, moment)
    }
    entry.isOver = await isOver(entry, moment)
    return !entry.isOver
  }

  const isAccepted = async (entry: Entry) => (await customers.stageOf(entry)) === 'accepted'

  async function untilTaken(entry: Entry, isTaken = () => isAccepted(entry)): Promise<void> {
    const { sign } = steps[entry.job.kind].asked
    await expect
      .poll(async () => {
        await pressIfThere(sign(page))
        return isTaken()
      })
      .toBe(true)
  }

  /**
   * In a dead spot the server does not hear the accept. The request then shows again, and the driver answers it again.
   */
  async function accept(entry: Entry, isTaken?: () => Promise<boolean>): Promise<void> {
    await steps[entry.job.kind].asked.take(page, desk, entry)
    await untilTaken(entry, isTaken)
  }

  /** The driver does another job before he goes on with this one. */
  async function goAside(
    entry: Entry,
    moment: Moment,
    other: PlannedJob,
    work: () => Promise<void>,
  ): Promise<void> {
    await car.park(other)
    await work()
    await car.park(entry.job)
    await view.lead(entry, moment)
  }

  /** An order or a load that the driver has in his list waits while he takes a rider. */
  async function driveAside(entry: Entry, moment: Moment): Promise<void> {
    const { ride, kind } = entry.job
    if (!ride) return
    await phone.expectLink(steps[kind][moment].sign(page))
    if (moment === 'aboard') return makeWay(entry, ride)
    await goAside(entry, moment, ride, async () => carryOut(await ask(ride), moments))
    await car.stand(entry)
  }

  /** A rider asks half way to where the load belongs. The load waits aboard until he has got out. */
  async function makeWay(entry: Entry, ride: PlannedJob): Promise<void> {
    await car.carryHalfway(entry)
    const rider = await answerNext(ride, entry)
    if (!rider) return
    await car.fetch(rider)
    await carryOut(rider, moments.slice(1))
    await view.lead(entry, 'aboard')
  }

  /** Half way to one customer, the driver fetches what another one waits for. Then he goes on with the first. */
  async function fetchNext(entry: Entry, next: Entry): Promise<void> {
    await car.carryHalfway(entry)
    await view.lead(next, 'accepted')
    await car.fetch(next)
    await carryOut(next, ['accepted', 'arrived'])
    await view.lead(entry, 'aboard')
  }

  /** Checks what fills the driver's screen now that he has a further job. After a reload he stands where he stood. */
  async function judge(added: Entry, before: Entry): Promise<void> {
    await expect(serviceOf(added.job.kind).shows.popup(page)).toBeHidden()
    const front = inFrontWith(added, before, customers.entries)
    await view.expectInFront(front)
    if (!added.job.isReloaded) return
    tell(`reloaded beside #${before.id}`)
    await phone.reload()
    await view.expectInFront(front)
  }

  /** Another customer asks while the driver works for the one before. Returns the new job if he has taken it. */
  async function answerNext(next: PlannedJob, before?: Entry): Promise<Entry | undefined> {
    const entry = await ask(next)
    if (next.isRefusedByPhone) {
      await expect.poll(() => customers.stageOf(entry), 'the company allows no next trip').toBe('refused')
      entry.isOver = true
      return undefined
    }
    if (!(await reach(entry, 'asked'))) return undefined
    await accept(entry)
    entry.moment = 'accepted'
    if (before) await judge(entry, before)
    return entry
  }

  /** The next customer asks while the driver works for this one. Returns the next job if he has taken it. */
  async function hearNext(entry: Entry, moment: Moment): Promise<Entry | undefined> {
    const { kind, next } = entry.job
    if (!next) return undefined
    await phone.expectLink(steps[kind][moment].sign(page))
    const following = await answerNext(next, entry)
    await view.lead(entry, moment)
    await expect(steps[kind][moment].sign(page)).toBeVisible()
    return following
  }

  /** The next customer asks while the driver's accept of this job has not got through. */
  async function acceptUnheard(entry: Entry, next: PlannedJob): Promise<Entry | undefined> {
    const release = await holdCalls(page, String(entry.id))
    tell(`the accept of #${entry.id} hangs`)
    await steps[entry.job.kind].asked.take(page, desk, entry)
    const following = await answerNext(next)
    // Otherwise the driver would accept the missed request below, and not the first one.
    if (next.fate.end === 'missed') await expect(steps[next.kind].asked.sign(page)).toBeHidden()
    release()
    await untilTaken(entry, async () => (await isOpen(entry)) || (!!following && isOpen(following)))
    if (!following || (await isOpen(entry))) return following
    // The server has answered the other accept first, so that job comes first.
    await goAside(entry, 'accepted', following.job, () => carryOut(following, moments.slice(1)))
    return undefined
  }

  /**
   * The second order is ready while the driver stands at the first one's vendor. The notice leads him to the second
   * order, and he comes back to the first.
   */
  async function hearReady(entry: Entry, other: Entry): Promise<void> {
    const wake = entry.job.clock % 2 ? await phone.sleep() : undefined
    await desk.do('food-vendor', { order: String(other.id) })
    await wake?.()
    tell(`#${other.id} is ready`)
    await pressNotice(page, new RegExp(`#${other.id}.*ready`))
    await expect(steps.food.accepted.sign(page)).toContainText(`#${other.id}`)
    await view.lead(entry, 'arrived')
  }

  /**
   * Waits until the screen shows the next step. As often as the driver reads that his press has not got through, he
   * presses again: at once, or only after the time in which a late answer may still come.
   */
  async function untilDone({ job }: Entry, moment: Moment, isToldBefore = false): Promise<void> {
    const following = moments[moments.indexOf(moment) + 1]
    if (!following) return
    const again = () => steps[job.kind][moment].again?.(job) ?? []
    let left = isToldBefore ? again() : []
    await expect
      .poll(async () => {
        if (await steps[job.kind][following].sign(page).isVisible()) return true
        if (await pressIfThere(failure(page))) {
          tell(`${moment}: he reads that his press has failed`)
          left = again()
          if (job.clock % 2) await page.waitForTimeout(LATEST_ANSWER)
          return false
        }
        const [name] = left
        const isPressed =
          name && (await pressIfThere(page.getByRole('button', { name, exact: true, disabled: false })))
        if (isPressed) left = left.slice(1)
        return false
      })
      .toBe(true)
  }

  /**
   * The driver ends the job where he has no network. He drives on, and ends it again once he has one. What he has
   * driven meanwhile is no part of the road. The minutes count, because they run by the server's clock.
   */
  async function endUnheard(entry: Entry): Promise<void> {
    const { kind, road, deadSpot } = entry.job
    const leave = await phone.loseNetworkFor(deadSpot === 'a minute' ? LINKLESS : OUT_OF_REACH)
    await steps[kind].aboard.take(page, desk, entry)
    await expect(page.getByText(/check your internet connection/).first()).toBeVisible()
    await car.driveOn(road.from)
    await leave()
    await untilDone(entry, 'aboard', true)
  }

  /**
   * Takes the driver's next step. Returns the next job, if the driver has accepted one meanwhile and still has to do
   * it.
   */
  async function take(entry: Entry, moment: Moment): Promise<Entry | undefined> {
    const { kind, next, nextAt, deadSpot } = entry.job
    if (moment === 'asked' && next && nextAt === 'asked') return acceptUnheard(entry, next)
    if (moment === 'aboard' && deadSpot) await endUnheard(entry)
    else if (moment !== 'asked') await steps[kind][moment].take(page, desk, entry)
    // A mishap may have given the job to the driver.
    else if ((await look(entry, 'asked', 'accepted')) === 'asked') await accept(entry, () => isOpen(entry))
    return undefined
  }

  /** From an accepted job, or from its request, to its end and to that of the job that follows it. */
  async function carryOut(entry: Entry, ahead: readonly Moment[]): Promise<void> {
    const { job } = entry
    let next: Entry | undefined
    for (const moment of ahead) {
      if (moment === 'asked' && (await look(entry, 'asked', 'accepted')) === 'accepted') continue
      if (!(await reach(entry, moment))) break
      if (moment === job.rideAt) await driveAside(entry, moment)
      if (moment === job.nextAt && moment !== 'asked') next = await hearNext(entry, moment)
      if (moment === 'arrived' && job.kind === 'food' && next?.job.kind === 'food')
        await hearReady(entry, next)
      if (moment === 'aboard' && job.isShared && next) await fetchNext(entry, next)
      if (moment === 'aboard') await car.carry(entry)
      // If the driver has accepted the next job in a dead spot, he is out of it by the end of the road.
      if (moment === 'aboard' && job.toll > 0) await payToll(entry)
      if (moment === 'ended') entry.shown = await view.readAmount(entry)

      // He has read what has failed before.
      await pressIfThere(failure(page))
      const pressed = Date.now()
      next = (await take(entry, moment)) ?? next
      await untilDone(entry, moment)
      const done = Date.now()
      entry.moment = moments[moments.indexOf(moment) + 1]
      if (moment === 'arrived') entry.setOut = { pressed, done }
      const { setOut } = entry
      if (moment === 'aboard')
        entry.seconds = { least: (pressed - setOut.done) / 1000, most: (done - setOut.pressed) / 1000 }
    }
    if (entry.moment === 'aboard' && !entry.isOver) return
    entry.isOver = true
    tell(`#${entry.id} is over`)
    if (!next || next.isOver) return
    const { moment = 'accepted' } = next
    if (moment === 'accepted') await car.park(next.job)
    await view.lead(next, moment)
    await carryOut(next, moments.slice(moments.indexOf(moment)))
  }

  return { accept, carryOut }
}
