import { expect, PATIENCE } from '../journey'
import { button } from '../steps'
import { offlineButton } from '../workSteps'
import type { Entry } from './books'
import type { Stage } from './createPhone'
import { serviceOf, steps } from './jobSteps'
import { hasNoticeOf } from './notices'
import { type Hour, type Moment, moments, type PlannedJob } from './plan'

/** What the driver can do, whatever the job. */
export type Hands = {
  ask(job: PlannedJob): Promise<Entry>
  accept(entry: Entry): Promise<void>
  refuse(): Promise<void>
  park(job: PlannedJob): Promise<void>
  carryOut(entry: Entry, ahead: readonly Moment[]): Promise<void>
  comeHome(): Promise<void>
  sleep(): Promise<() => Promise<void>>
  loseNetworkFor(time: number): Promise<() => Promise<void>>
  expectLink(): Promise<void>
  expectNothingLost(): Promise<void>
}

/** Milliseconds without a network in which the driver confirms a booking. */
const UNHEARD = 12_000

/** Milliseconds in which the next question may slide in over the one that the driver has just answered. */
const A_MOMENT = 3000

const A_LOOK = 500

/** The main button of a reminder. */
const YES = /^(OKAY|START|LET'?S PICK .*)$/i

/**
 * The driver takes several bookings for the same hour, or is given them. He is reminded of all, and says yes or no to
 * each.
 */
export async function keepHour(
  { page, desk, tell }: Stage,
  hands: Hands,
  { bookings, isGiven, isAsleep, isDeadSpot, request }: Hour,
): Promise<void> {
  const reminder = page.getByRole('heading', { name: /Schedule Reminder$/ })
  const list = page.getByRole('heading', { name: 'Upcoming Trips' })
  /** Whether the driver has no network the next time that he says yes. */
  let isUnheard = isDeadSpot

  const remind = ({ id, job }: Entry) =>
    desk.do(job.kind === 'taxi' ? 'remind' : `${job.kind}-remind`, { trip: String(id), seconds: '600' })

  async function sayYes(): Promise<void> {
    const leave = isUnheard ? await hands.loseNetworkFor(UNHEARD) : undefined
    isUnheard = false
    await page.getByRole('button', { name: YES }).last().click()
    await leave?.()
  }

  /** Answers the reminder on the screen. Some reminders only inform the driver, and he cannot say no to them. */
  async function answerReminder(waiting: Entry[]) {
    const number = await page
      .getByText(/^#\d+$/)
      .filter({ visible: true })
      .last()
      .innerText()
    const booking = waiting.find(({ id }) => number === `#${id}`)
    if (!booking) throw new Error(`He is reminded of ${number}, which is not his to begin`)
    const isRefused = booking.job.fate.end === 'refused'
    tell(`he is reminded of ${number}, and says ${isRefused ? 'no' : 'yes'}`)
    const isAnswered = !isRefused || (await button(page, 'Reject').isVisible())
    if (!isRefused) await sayYes()
    else if (isAnswered) await hands.refuse()
    else await page.keyboard.press('Escape')
    booking.isOver = isRefused && isAnswered
    return { booking, isAnswered }
  }

  /**
   * Reminds the driver of a booking again. Unless he has been told of it before, a reminder or a notice must first
   * appear by itself.
   */
  async function hearAgain(booking: Entry, isTold: boolean): Promise<void> {
    const hasRead = async () => (await reminder.isVisible()) || hasNoticeOf(page, booking)
    if (!isTold) await expect.poll(hasRead, `told of #${booking.id}`).toBe(true)
    if (!(await reminder.isVisible())) await remind(booking)
  }

  /** The driver says yes or no to each booking, and does those that he has said yes to. */
  async function keep(taken: Entry[]): Promise<void> {
    const [waiting, begun, told] = [new Set(taken), new Set<Entry>(), new Set<Entry>()]
    let [idle, pause] = [0, A_MOMENT]
    while (waiting.size + begun.size > 0) {
      await page.waitForTimeout(pause)
      pause = A_LOOK
      await hands.expectNothingLost()
      const [first] = waiting
      const isShown = await Promise.all(
        [...begun].map(({ job }) => page.getByText(job.road.from).first().isVisible()),
      )
      const shown = [...begun][isShown.indexOf(true)]
      if (await reminder.isVisible()) {
        const { booking, isAnswered } = await answerReminder([...waiting])
        pause = A_MOMENT
        told.add(booking)
        if (isAnswered) waiting.delete(booking)
        if (isAnswered && !booking.isOver) begun.add(booking)
      } else if (shown && (await steps[shown.job.kind].accepted.sign(page).isVisible())) {
        begun.delete(shown)
        await hands.park(shown.job)
        await hands.carryOut(shown, moments.slice(1))
      } else if (first && begun.size === 0 && (await offlineButton(page).isVisible())) {
        await hearAgain(first, told.has(first))
        told.add(first)
      } else if (first && begun.size === 0 && (await list.isVisible())) {
        // The home has led the driver to the list, since a booking in it is due.
        await button(page, 'Back').click()
      } else if (idle++ * A_LOOK > PATIENCE) throw new Error('Nothing leads him to his bookings')
    }
  }

  async function takeAll(): Promise<Entry[]> {
    const taken: Entry[] = []
    for (const job of bookings) {
      await hands.expectLink()
      const entry = await hands.ask(job)
      taken.push(entry)
      await hands.accept(entry)
      await hands.comeHome()
    }
    return taken
  }

  /** The dispatcher gives the driver all bookings while his phone sleeps. He reads of each when it wakes. */
  async function wakeWithAll(): Promise<Entry[]> {
    await hands.expectLink()
    const wake = await hands.sleep()
    const given: Entry[] = []
    for (const job of bookings) given.push(await hands.ask({ ...job, isAssigned: true, isUntold: true }))
    await wake()
    for (const entry of given)
      await expect.poll(() => hasNoticeOf(page, entry), `told of #${entry.id}`).toBe(true)
    return given
  }

  const taken = isGiven ? await wakeWithAll() : await takeAll()
  await hands.expectLink()
  const wake = isAsleep ? await hands.sleep() : undefined
  for (const entry of taken) await remind(entry)
  const rival = await hands.ask(request)
  await wake?.()
  // The request lies over all reminders.
  await expect(serviceOf(request.kind).shows.popup(page)).toBeVisible()
  await hands.refuse()
  rival.isOver = true
  await keep(taken)
  await hands.comeHome()
}
