import type { Locator, Page } from 'playwright'
import type { Place } from '../../backend/town/town'
import { openFromMenu } from '../accountSteps'
import { type Desk, expect } from '../journey'
import { loseNextReply } from '../lostReply'
import { button, closeApplication, dismissToast, signIn } from '../steps'
import { addToll } from '../taxiSteps'
import { goOffline, goOnline, offlineButton, retryWhenCutOff } from '../workSteps'
import type { Books, Entry } from './books'
import { followLink } from './followLink'
import { reopenJob, requestOf, serviceOf, steps } from './jobSteps'
import {
  type Diversion,
  kerbAt,
  type Mishap,
  type Moment,
  metresOf,
  moments,
  type PlannedJob,
  type Task,
  type TopUp,
} from './plan'
import { payIn } from './topUp'

const FIRST_ID = 5001

/** Kilometres an hour. A busy phone times its positions badly, and must not take the car for a jump. */
const SPEED = '60'

/** In degrees. */
const A_METRE_OR_TWO = 0.00002

/** Messages that no platform should send. */
const rubbish = [
  { event: 'onNewRequest', body: '[]' },
  { event: 'constructor', body: '"{}"' },
  { event: 'DLonNewRequest', body: '{"parcel":{"parcel_id":{"a":1}}}' },
  { event: 'onUserCancel', body: '{"trip_id":987654}' },
]

/** A driver who does as planned, whatever befalls him. The journey keeps books on him. */
export function createDriver(page: Page, desk: Desk, tell: (text: string) => void) {
  const link = followLink(page)
  const entries: Entry[] = []
  const topUps: TopUp[] = []

  async function startWork(): Promise<void> {
    await retryWhenCutOff(page)
    await signIn(page, await desk.driver('ready'))
    await goOnlineForAll()
  }

  async function goOnlineForAll(): Promise<void> {
    // The first service is chosen already.
    for (const name of ['Parcel', 'Delivery', 'Rental', 'Cargo']) {
      const service = page.getByRole('checkbox', { name })
      await service.click()
      await expect(service).toBeChecked()
    }
    await goOnline(page)
  }

  const isLinked = async () => (await desk.driver('ready')).topics.includes('users/')

  /** No request reaches him before. On the screen that shows this sign he is told of a lost link. */
  async function expectLink(sign: Locator): Promise<void> {
    await expect
      .poll(async () => {
        await expect(sign).toBeVisible()
        return isLinked()
      })
      .toBe(true)
  }

  /** Once a second the phone reads where it is: at the place, if one is given. */
  const reading = (place?: Place) =>
    page.waitForResponse(async answer => {
      if (!answer.url().includes('simulated_position')) return false
      const { latitude, longitude }: Place = await answer.json()
      return !place || Math.hypot(latitude - place.latitude, longitude - place.longitude) < A_METRE_OR_TWO
    })

  /** Where the customer waits. */
  async function park({ road }: PlannedJob): Promise<void> {
    const kerb = kerbAt(road.from)
    const isRead = reading(kerb)
    await desk.do('jump', { points: `${kerb.latitude},${kerb.longitude}` })
    await isRead
  }

  /** Sets out once the phone knows where, and ends when it has read that the car is there: no car stops at full speed. */
  async function drive(entry: Entry): Promise<void> {
    const { road } = entry.job
    await reading()
    const isRead = reading(kerbAt(road.to))
    await desk.do('drive', { to: road.to, speed: SPEED })
    await isRead
    entry.metres = metresOf(road)
  }

  async function payToll({ job }: Entry): Promise<void> {
    await addToll(page, (job.toll / 100).toFixed(2))
    await dismissToast(page, 'Tolls added sucessfully')
  }

  /** Ends the page, and opens a new one. */
  async function startAnew(what: 'reload' | 'closed'): Promise<void> {
    link.leave()
    if (what === 'closed') await closeApplication(page)
    await (what === 'closed' ? page.goto('/') : page.reload())
  }

  async function comeBack({ id, job }: Entry, moment: Moment): Promise<void> {
    if (moment !== 'asked' && moment !== 'ended') await reopenJob(page, job.kind, id, moment)
    await expect(steps[job.kind][moment].sign(page)).toBeVisible()
  }

  async function befall(what: Mishap, entry: Entry, moment: Moment): Promise<void> {
    const { kind } = entry.job
    const { request } = serviceOf(kind).events
    tell(`${moment}: ${what}`)
    if (what === 'reload' || what === 'closed') {
      await startAnew(what)
      await comeBack(entry, moment)
    } else if (what === 'link cut') await desk.do('cut')
    else if (what === 'reply lost') await loseNextReply(page, steps[kind][moment].call)
    else if (what === 'request again')
      await desk.do('inbox', { event: request, body: link.lastBody(request) })
    else for (const message of rubbish) await desk.do('inbox', message)
  }

  /** The button leads nowhere any more, and may go by itself before he presses it. */
  async function pressUntilFree(dead: Locator): Promise<void> {
    await expect
      .poll(async () => {
        await dead.evaluateAll(shown => shown.map(each => (each as HTMLElement).click()))
        return dead.isVisible()
      })
      .toBe(false)
  }

  /** What he or others do in place of his next step. False when he goes on. */
  async function isOver({ kind, fate }: PlannedJob, moment: Moment): Promise<boolean> {
    if (fate.end === 'missed') return true
    if (fate.end === 'refused') {
      await button(page, 'Reject').click()
      await button(page, 'YES').click()
      return true
    }
    if (fate.end !== 'cancelled' || fate.at !== moment) return false
    const { by, isHeard } = fate
    // Of a request that he has not taken he learns by the link alone, or when he answers it.
    if (isHeard && moment === 'asked') await expectLink(steps[kind].asked.sign(page))
    tell(`${moment}: ${by} cancels`)
    await desk.do('cancel', { by: isHeard ? by : `${by}, and the message is lost` })
    if (!isHeard) await pressUntilFree(steps[kind][moment].sign(page))
    return true
  }

  /** In hundredths. */
  async function readAmount({ job: { kind } }: Entry): Promise<number> {
    const fare = serviceOf(kind).shows.fare(page)
    await expect(fare).toContainText(/USD \d/)
    return Number(
      (await fare.innerText())
        .match(/USD [\d,.]+/g)
        ?.at(-1)
        ?.replace(/\D/g, ''),
    )
  }

  async function ask(job: PlannedJob): Promise<Entry> {
    const entry: Entry = {
      id: FIRST_ID + entries.length,
      job,
      metres: 0,
      seconds: { least: 0, most: 0 },
      shown: 0,
    }
    await desk.do(...requestOf(job))
    entries.push(entry)
    tell(`#${entry.id} ${JSON.stringify({ ...job, next: !!job.next })}`)
    return entry
  }

  /** Everything between two steps. False when the job has ended with it. */
  async function reach(entry: Entry, moment: Moment): Promise<boolean> {
    const { job } = entry
    await expect(steps[job.kind][moment].sign(page)).toBeVisible()
    for (const { at, what } of job.mishaps) if (at === moment) await befall(what, entry, moment)
    return !(await isOver(job, moment))
  }

  /** The next customer asks while this one is in the car. Gives the job if the driver has taken it. */
  async function hearNext({ job: { kind, next } }: Entry): Promise<Entry | undefined> {
    if (!next) return undefined
    await expectLink(steps[kind].aboard.sign(page))
    const entry = await ask(next)
    const isOffered = await reach(entry, 'asked')
    if (isOffered) await steps[next.kind].asked.take(page, desk, next)
    await expect(steps[kind].aboard.sign(page)).toBeVisible()
    return isOffered ? entry : undefined
  }

  /** From an accepted job, or from its request, to its end and to that of the job that follows it. */
  async function carryOut(entry: Entry, ahead: readonly Moment[]): Promise<void> {
    const { job } = entry
    let next: Entry | undefined
    let setOut = { pressed: 0, done: 0 }
    for (const [index, moment] of ahead.entries()) {
      if (!(await reach(entry, moment))) break
      if (moment === 'aboard') {
        next = await hearNext(entry)
        await drive(entry)
        if (job.toll) await payToll(entry)
      }
      if (moment === 'ended') entry.shown = await readAmount(entry)

      const pressed = Date.now()
      await steps[job.kind][moment].take(page, desk, job)
      const following = ahead[index + 1]
      if (following) await expect(steps[job.kind][following].sign(page)).toBeVisible()
      const done = Date.now()
      if (moment === 'arrived') setOut = { pressed, done }
      if (moment === 'aboard')
        entry.seconds = { least: (pressed - setOut.done) / 1000, most: (done - setOut.pressed) / 1000 }
    }
    tell(`#${entry.id} is over`)
    if (!next) return comeHome()
    await park(next.job)
    if (job.kind === 'food') await reopenJob(page, 'food', next.id, 'accepted')
    await carryOut(next, moments.slice(1))
  }

  async function divert(to: Diversion): Promise<void> {
    if (to === 'a question') await offlineButton(page).click()
    else await openFromMenu(page, ...(to === 'his wallet' ? ['Wallet'] : []))
  }

  /** What he had before him is there again after an order that he has not taken. */
  async function comeHome(): Promise<void> {
    const ways = ['NO', 'No', 'Back', 'Close'].map(name => button(page, name))
    await expect
      .poll(async () => {
        for (const way of ways)
          if (await way.isVisible()) await way.click({ timeout: 2000 }).catch(() => undefined)
        const isCovered = await Promise.all(ways.map(way => way.isVisible()))
        return !isCovered.includes(true) && (await offlineButton(page).isVisible())
      })
      .toBe(true)
  }

  async function doJob(job: PlannedJob): Promise<void> {
    await expectLink(offlineButton(page))
    if (job.diversion) await divert(job.diversion)
    const [entry] = await Promise.all([ask(job), park(job)])
    await carryOut(entry, moments)
  }

  async function topUp(payment: TopUp): Promise<void> {
    const hasCard = topUps.some(({ by }) => by === 'card')
    await payIn(page, desk, payment, hasCard)
    topUps.push(payment)
  }

  async function rest(isReplyLost: boolean): Promise<void> {
    if (isReplyLost) await loseNextReply(page, /update_hours/)
    await goOffline(page)
    await goOnlineForAll()
  }

  async function work(tasks: Task[]): Promise<void> {
    for (const task of tasks) {
      if ('job' in task) await doJob(task.job)
      else {
        tell(JSON.stringify(task))
        if ('topUp' in task) await topUp(task.topUp)
        else await rest(task.isBreakReplyLost)
      }
    }
  }

  return {
    startWork,
    startAnew,
    work,
    endWork: () => goOffline(page),
    books: (): Books => ({ entries, topUps, online: link.seconds() }),
  }
}
