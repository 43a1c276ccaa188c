import type { Locator } from 'playwright'
import type { DriverRow } from '../../backend/desk/driverRows'
import type { Place } from '../../backend/town/town'
import { openFromMenu, rowOf } from '../accountSteps'
import { pictureIn, sign } from '../deliverySteps'
import { expect, PATIENCE } from '../journey'
import { enterDeadSpot, holdCalls, loseNetwork, loseNextReply } from '../lostReply'
import { setClock } from '../phoneSteps'
import { openCamera } from '../photoSteps'
import { endSession } from '../signedIn'
import { fallAsleep } from '../sleepingBrowser'
import {
  button,
  closeApplication,
  dismissToast,
  enterNumber,
  enterPassword,
  pressNotice,
  signIn,
  signInButton,
} from '../steps'
import { addToll } from '../taxiSteps'
import { goOffline, goOnline, offlineButton, onlineButton } from '../workSteps'
import { type Entry, expectSameBooks, ledgerAt } from './books'
import { followLink } from './followLink'
import { reopenJob, requestOf, serviceOf, steps } from './jobSteps'
import { type Hands, keepHour, type Stage } from './keepHour'
import { expectHonestNotices, hasNoticeOf, notices } from './notices'
import {
  asksAtOnce,
  type Diversion,
  isCalledOffAsleep,
  type Kind,
  kerbAt,
  type Mishap,
  type Moment,
  metresOf,
  moments,
  NOBODY,
  type PlannedJob,
  type Task,
  type TopUp,
  type Visit,
} from './plan'
import { payIn } from './topUp'

const FIRST_ID = 5001

/** Kilometres an hour. A busy phone times its positions badly, and must not take the car for a jump. */
const SPEED = '60'

/** In degrees. */
const A_METRE_OR_TWO = 0.00002

const isSamePlace = (one: Place | undefined, other: Place) =>
  !!one && Math.hypot(one.latitude - other.latitude, one.longitude - other.longitude) < A_METRE_OR_TWO

/** Messages that no platform should send. */
const rubbish = [
  { event: 'onNewRequest', body: '[]' },
  { event: 'constructor', body: '"{}"' },
  { event: 'DLonNewRequest', body: '{"parcel":{"parcel_id":{"a":1}}}' },
  { event: 'onUserCancel', body: '{"trip_id":987654}' },
]

/** Milliseconds for which a dead spot lasts. */
const OUT_OF_REACH = 5000

/** Milliseconds without a network after which neither phone nor broker keeps a live link. */
const LINKLESS = 65_000

/** Milliseconds in which a screen slides in, also on a busy machine. */
const A_MOMENT = 1500

/** Milliseconds after which the time of a request is up that he is to miss. */
const TIME_TO_MISS = 10_000

/** How the server has a job that has been taken from its driver, or that he has given back. */
const LOST = /refused|missed|cancelled/

/** A request that comes again differs at times from the first in what does not matter to the driver. */
function withOtherField(body: string): string {
  const request = JSON.parse(body)
  const holder = request.details ?? request
  return JSON.stringify({ ...request, ...(request.details ? { details: changed(holder) } : changed(holder)) })
}

const changed = (holder: { request_time_out?: number }) => ({
  ...holder,
  request_time_out: Number(holder.request_time_out) + 1,
})

/**
 * Presses what shows and nothing covers, and waits for nothing: it may go by itself. The tool that works the browser may
 * keep the node of a press that it has given up, and with it a whole screen, as long as the page lives.
 */
const pressIfThere = (things: Locator) =>
  things.evaluateAll(shown => {
    for (const each of shown as HTMLElement[]) {
      const { x, y, width, height } = each.getBoundingClientRect()
      if (each.contains(document.elementFromPoint(x + width / 2, y + height / 2))) each.click()
    }
  })

type Visitor = { visit(tasks?: Task[]): Promise<void> }

/** A driver who does as planned, whatever befalls him. The journey keeps books on him. A visitor may have his phone. */
export function createDriver({ page, desk, tell }: Stage, self: DriverRow, visitor?: Visitor) {
  const driver = String(self.id)
  const link = followLink(page, driver)
  const entries: Entry[] = []
  const topUps: TopUp[] = []
  /** The only service for which he is online; nothing when he is for all. */
  let onlyService: Kind | undefined
  /** He may finish what he has in hand, and no more. */
  let isBarred = false
  let isOutside = false

  async function startWork(): Promise<void> {
    await signIn(page, self)
    await goOnlineForAll()
  }

  async function goOnlineForAll(): Promise<void> {
    // The first one is chosen already, and all are where only his session had ended.
    for (const name of ['Parcel', 'Delivery', 'Rental', 'Cargo']) {
      const service = page.getByRole('checkbox', { name })
      if (!(await service.isChecked())) await service.click()
      await expect(service).toBeChecked()
    }
    await goOnline(page)
    onlyService = undefined
  }

  const isLinked = async () => !!(await rowOf(page, self))?.topics.includes('users/')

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
      return !place || isSamePlace(await answer.json(), place)
    })

  /** His phone lies in his pocket, and nothing reaches it. What this gives back wakes it. */
  async function sleep(): Promise<() => Promise<void>> {
    tell('he sleeps')
    // Whoever comes back with a clock that is wrong has to set it before he goes on.
    await setClock(page, 0)
    const wake = await fallAsleep(page)
    await desk.do('cut')
    await expect.poll(isLinked).toBe(false)
    return wake
  }

  /** What this gives waits for the end of that time, in milliseconds, and until the link is back by itself. */
  async function loseNetworkFor(time: number): Promise<() => Promise<void>> {
    tell(`no network for ${time / 1000} s`)
    const entered = Date.now()
    const leave = await loseNetwork(page)
    return async () => {
      await page.waitForTimeout(Math.max(0, entered + time - Date.now()))
      await leave()
      tell('the network is back')
      link.noteGap((Date.now() - entered) / 1000)
      await expect.poll(isLinked, 'the link is back by itself').toBe(true)
    }
  }

  /**
   * Puts the car where the customer waits. The phone tells the server of its place once it has taken note of it itself: a
   * road that begins earlier would begin at the old place.
   */
  async function park({ road }: PlannedJob): Promise<void> {
    const kerb = kerbAt(road.from)
    await desk.do('jump', { points: `${kerb.latitude},${kerb.longitude}` })
    const isThere = async () => isSamePlace((await rowOf(page, self))?.place, kerb)
    await expect.poll(isThere, `the phone tells that it is at ${road.from}`).toBe(true)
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

  async function reload(): Promise<void> {
    link.leave()
    await page.reload()
  }

  async function close(): Promise<void> {
    link.leave()
    await closeApplication(page)
  }

  async function comeBack({ id, job }: Entry, moment: Moment): Promise<void> {
    if (moment !== 'asked' && moment !== 'ended') await reopenJob(page, job.kind, id, moment)
    await expect(steps[job.kind][moment].sign(page)).toBeVisible()
  }

  async function reopen(entry: Entry, moment: Moment): Promise<void> {
    await page.goto('/')
    await comeBack(entry, moment)
  }

  /** The phone ends the page as its camera opens. What he had gathered before is there again. */
  async function losePageAtCamera(entry: Entry, moment: Moment): Promise<void> {
    const { sign: ownSign, openProof } = steps[entry.job.kind][moment]
    await openProof?.(page, entry.job)
    await sign(page)
    await openCamera(page, button(page, 'Upload Image'))
    await reload()
    await comeBack(entry, moment)
    await openProof?.(page, entry.job)
    await expect(pictureIn(page, 'Upload Signature')).toBeAttached()
    await button(page, 'Back').click()
    await expect(ownSign(page)).toBeVisible()
  }

  /** The server ends his session while the application is closed. */
  async function loseSession(): Promise<void> {
    link.leave()
    await endSession(page, desk)
  }

  /** Whoever had the phone before has left no notice on it. */
  async function signInAgain(): Promise<void> {
    await expect(notices(page)).not.toBeAttached()
    await enterNumber(page, self)
    await enterPassword(page, self.password)
  }

  async function signOut(): Promise<void> {
    for (const name of ['Menu', 'Logout', 'Yes']) await button(page, name).click()
    await expect(signInButton(page)).toBeVisible()
  }

  async function checkBooks(): Promise<void> {
    await expectSameBooks(page, desk, self, { entries, topUps, online: link.seconds() })
    await button(page, 'Back').click()
  }

  /** Has another driver's phone for a while, and finds nothing on it but what is his. */
  async function visit(tasks: Task[] = []): Promise<void> {
    tell(`${self.name} has the phone`)
    await signInAgain()
    if (tasks.length > 0) {
      await goOnlineForAll()
      await work(tasks)
      await goOffline(page)
    }
    await checkBooks()
    await signOut()
    tell(`${self.name} is gone`)
  }

  /** His work puts him online for its own service, and his home leads him to it. */
  async function resume(entry: Entry, moment: Moment): Promise<void> {
    await signInAgain()
    onlyService = entry.job.kind
    await comeBack(entry, moment)
  }

  /** The phone hears of it once its link is back. */
  async function bar(reason: Record<string, string>): Promise<void> {
    isBarred = true
    await desk.do('driver', { driver, ...reason })
    await desk.do('cut')
  }

  /** With his work done he is offline, until he has paid or is back in the area. */
  async function settle(): Promise<void> {
    await expect.poll(() => rowOf(page, self)).toMatchObject({ online: [], topics: '' })
    const issue = page.getByRole('button', { name: 'There are some issue' })
    await expect(issue).toBeVisible()
    await desk.do('driver', { driver, debts: 'N', plan: 'runs', region: 'inside' })
    isBarred = false
    tell('he may work again')
    // The home looks again as he comes back to it.
    await openFromMenu(page, 'Wallet')
    await button(page, 'Back').click()
    await expect(issue).toBeHidden()
    await expect(page.getByRole('checkbox', { name: 'E-Hailing' })).toBeChecked()
    await goOnlineForAll()
  }

  const befall: Record<Mishap, (entry: Entry, moment: Moment) => Promise<unknown>> = {
    'link cut': () => desk.do('cut'),
    'request again'({ id, job }) {
      const event = serviceOf(job.kind).events.request
      const body = link.bodyAbout(id, event)
      return desk.do('inbox', { driver, event, body: job.clock % 2 ? withOtherField(body) : body })
    },
    async rubbish() {
      for (const message of rubbish) await desk.do('inbox', { driver, ...message })
    },
    'reply lost': ({ job }, moment) => loseNextReply(page, steps[job.kind][moment].call),
    'dead spot': ({ job }, moment) => enterDeadSpot(page, steps[job.kind][moment].call, OUT_OF_REACH),
    'given to him': ({ id, job }) =>
      desk.do('offer-again', { trip: String(id), accepted: 'Y', told: job.clock % 2 ? 'Y' : 'N' }),
    async asleep({ job }) {
      const wake = await sleep()
      const fate = { end: 'cancelled', at: 'asked', by: NOBODY, news: 'missed asleep' } as const
      await callOff(await ask({ ...job, fate, isAssigned: false }))
      await wake()
    },
    'clock set': ({ job }) => setClock(page, job.clock),
    async reload(entry, moment) {
      await reload()
      await comeBack(entry, moment)
    },
    async 'no active trip'(entry, moment) {
      await close()
      await desk.do('disturb', { answer: 'no data', path: 'active_trip' })
      await reopen(entry, moment)
    },
    async closed(entry, moment) {
      await close()
      await reopen(entry, moment)
    },
    async 'closed, and the clock set'(entry, moment) {
      await close()
      await setClock(page, entry.job.clock)
      await reopen(entry, moment)
    },
    'page lost at the camera': losePageAtCamera,
    async 'another destination'({ id, job }) {
      // Some houses from where he was to go.
      const to = job.road.to.replace(/\d\d /, '30 ')
      job.road = { ...job.road, to }
      await desk.do('destination', { trip: String(id), to })
      await desk.do('cut')
      await expect(page.getByText(to).first()).toBeVisible()
    },
    'over his limit': () => bar({ debts: 'Y' }),
    'plan ended': () => bar({ plan: 'expired' }),
    'outside the area'() {
      // Whatever else bars him acts at once.
      isOutside = !isBarred
      return bar({ region: 'outside' })
    },
    async 'session ended'(entry, moment) {
      await loseSession()
      await resume(entry, moment)
    },
    async 'another driver'(entry, moment) {
      await loseSession()
      await visitor?.visit()
      await resume(entry, moment)
    },
  }

  /** The pickup of a job whose turn has come. Notices may name it too. */
  const isShown = async ({ job }: Entry) =>
    (await page
      .getByText(job.road.from)
      .and(page.locator(':not(.phone-tray *)'))
      .filter({ visible: true })
      .count()) > 0

  /** Whether the phone shows the way to this job's customer. The screen of another job may have the same button. */
  const isOpen = async (entry: Entry) =>
    (await steps[entry.job.kind].accepted.sign(page).first().isVisible()) && (await isShown(entry))

  /** The job that opens by itself once the one at which he works is over. */
  let waiting: Entry | undefined

  /** Waits until a job that is over leaves the screen. The next one may look alike. */
  const expectGone = (dead: Locator, press?: () => Promise<unknown>) =>
    expect
      .poll(async () => {
        await press?.()
        return (await dead.isVisible()) && !(waiting && (await isShown(waiting)))
      })
      .toBe(false)

  /** The button leads nowhere any more, and may go by itself before he presses it. */
  const pressUntilFree = (dead: Locator) => expectGone(dead, () => pressIfThere(dead))

  /** No message has told him that his job is over. */
  async function findOut(kind: Kind, moment: Moment): Promise<void> {
    const dead = steps[kind][moment].sign(page)
    if (asksAtOnce(kind, moment)) return pressUntilFree(dead)
    await desk.do('cut')
    await expectGone(dead)
  }

  async function refuse(): Promise<void> {
    await button(page, 'Reject').click()
    await button(page, 'YES').click()
  }

  /** What he or others do in place of his next step. False when he goes on. */
  async function isOver(entry: Entry, moment: Moment): Promise<boolean> {
    const { kind, fate } = entry.job
    if (fate.end === 'missed') return true
    if (fate.end === 'refused') {
      await refuse()
      return true
    }
    if (fate.end !== 'cancelled' || fate.at !== moment) return false
    const { sign } = steps[kind][moment]
    const { news } = fate
    // Of a request that he has not taken he learns by the link alone, or when he answers it.
    if (news === 'heard' && moment === 'asked') await expectLink(sign(page))
    const wake = news === 'missed asleep' ? await sleep() : undefined
    await callOff(entry)
    await wake?.()
    if (news === 'unheard') await findOut(kind, moment)
    else await expectGone(sign(page))
    return true
  }

  async function callOff(entry: Entry): Promise<void> {
    const { id, job } = entry
    const { fate } = job
    if (fate.end !== 'cancelled') return
    entry.isOver = true
    tell(`${fate.by} cancels #${id}`)
    await desk.do('cancel', { trip: String(id), by: fate.by, told: fate.news === 'unheard' ? 'N' : 'Y' })
  }

  /** Neither the phone nor anybody else has taken from him what is his. */
  async function expectNothingLost(): Promise<void> {
    const ledger = await ledgerAt(desk, self)
    const lost = ledger.filter(({ stage }, at) => !entries[at]?.isOver && LOST.test(String(stage)))
    expect(lost, 'lost without his doing').toEqual([])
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
    const jobs = await desk.panel('Jobs')
    const entry: Entry = {
      id: FIRST_ID + (jobs?.length ?? 0),
      job,
      metres: 0,
      seconds: { least: 0, most: 0 },
      shown: 0,
      isOver: false,
    }
    const [form, fields] = requestOf(job)
    await desk.do(form, { driver, ...fields })
    entries.push(entry)
    tell(`#${entry.id} ${JSON.stringify({ ...job, next: !!job.next })}`)
    return entry
  }

  /** Everything between two steps. False when the job has ended with it. */
  async function reach(entry: Entry, moment: Moment): Promise<boolean> {
    const { job } = entry
    await expect(steps[job.kind][moment].sign(page)).toBeVisible()
    tell(`#${entry.id} ${moment}`)
    await expectNothingLost()
    await expectHonestNotices(page, entries)
    for (const { at, what } of job.mishaps) {
      if (at !== moment) continue
      tell(`${moment}: ${what}`)
      await befall[what](entry, moment)
    }
    entry.isOver = await isOver(entry, moment)
    return !entry.isOver
  }

  /** What leads to the job where it waits in a list. */
  const rowsOf = ({ id }: Entry) => [
    page.getByRole('button', { name: new RegExp(`^#${id}`) }),
    page.getByRole('article', { name: `#${id}` }).getByRole('button'),
  ]

  /**
   * Waits for the first of these moments of a job. One that is his opens by itself, also before he has taken note of it, or
   * waits in its list.
   */
  async function look(entry: Entry, ...ahead: Moment[]): Promise<Moment | undefined> {
    const { kind } = entry.job
    const rows = rowsOf(entry)
    let seen: Moment | undefined
    await expect
      .poll(async () => {
        for (const moment of ahead) {
          const isNow = moment === 'accepted' ? isOpen(entry) : steps[kind][moment].sign(page).isVisible()
          if (await isNow) seen ??= moment
        }
        for (const row of seen ? [] : rows) await pressIfThere(row.first())
        return seen
      })
      .toBeDefined()
    return seen
  }

  /** What he has in his list waits while he takes a rider. */
  async function driveAside(entry: Entry): Promise<void> {
    const { ride, kind } = entry.job
    if (!ride) return
    await expectLink(steps[kind].accepted.sign(page))
    await goAside(entry, ride, async () => carryOut(await ask(ride), moments))
  }

  /** Does another job before he goes on with this one. */
  async function goAside(entry: Entry, other: PlannedJob, work: () => Promise<void>): Promise<void> {
    await park(other)
    await work()
    await park(entry.job)
    await look(entry, 'accepted')
  }

  /** The next customer asks while he works for this one. Gives the job if the driver has taken it. */
  async function hearNext({ job: { kind, next } }: Entry, moment: Moment): Promise<Entry | undefined> {
    if (!next) return undefined
    await expectLink(steps[kind][moment].sign(page))
    const entry = await answerNext(next)
    await expect(steps[kind][moment].sign(page)).toBeVisible()
    return entry
  }

  async function answerNext(next: PlannedJob): Promise<Entry | undefined> {
    const entry = await ask(next)
    if (next.isRefusedByPhone) {
      const stage = async () => (await ledgerAt(desk, self)).find(({ id }) => id === entry.id)?.stage
      await expect.poll(stage, 'the company allows no next trip').toBe('refused')
      entry.isOver = true
      return undefined
    }
    if (!(await reach(entry, 'asked'))) return undefined
    await accept(entry)
    return entry
  }

  /** The next customer asks while nobody has heard his accept. */
  async function acceptUnheard(entry: Entry, next: PlannedJob): Promise<Entry | undefined> {
    const { asked } = steps[entry.job.kind]
    const release = await holdCalls(page, String(entry.id))
    tell(`the accept of #${entry.id} hangs`)
    await asked.take(page, desk, entry)
    const following = await answerNext(next)
    // Else he would answer this one.
    if (next.fate.end === 'missed') await expect(steps[next.kind].asked.sign(page)).toBeHidden()
    release()
    await untilTaken(entry, async () => (await isOpen(entry)) || (!!following && isOpen(following)))
    if (!following || (await isOpen(entry))) return following
    // The other customer's answer came first, and so does he.
    waiting = entry
    await goAside(entry, following.job, () => carryOut(following, moments.slice(1)))
    waiting = undefined
    return undefined
  }

  /** The second order is ready while he stands at the first one's vendor. Its notice leads there, and he comes back. */
  async function hearReady({ id, job }: Entry, other: Entry): Promise<void> {
    const wake = job.clock % 2 ? await sleep() : undefined
    await desk.do('food-vendor', { order: String(other.id) })
    await wake?.()
    tell(`#${other.id} is ready`)
    await pressNotice(page, new RegExp(`#${other.id}.*ready`))
    await expect(steps.food.accepted.sign(page)).toContainText(`#${other.id}`)
    await button(page, 'Back').click()
    await reopenJob(page, 'food', id, 'arrived')
  }

  /**
   * Nobody hears that he ends the job. He drives on, and ends it again once he has a network: the way out is no part of it.
   * The minutes are, for they run by the server's clock.
   */
  async function endUnheard(entry: Entry): Promise<void> {
    const { kind, road, deadSpot } = entry.job
    const { take, repeat = () => take(page, desk, entry) } = steps[kind].aboard
    const leave = await loseNetworkFor(deadSpot === 'a minute' ? LINKLESS : OUT_OF_REACH)
    await take(page, desk, entry)
    await expect(page.getByText(/check your internet connection/).first()).toBeVisible()
    await desk.do('drive', { to: road.from, speed: SPEED })
    await reading(kerbAt(road.from))
    await leave()
    await repeat(page)
  }

  /** An accept may reach nobody, as in a dead spot: then the request is there again, and he answers it again. */
  async function accept(entry: Entry, isTaken?: () => Promise<boolean>): Promise<void> {
    await steps[entry.job.kind].asked.take(page, desk, entry)
    await untilTaken(entry, isTaken)
  }

  async function untilTaken(entry: Entry, isTaken = () => isAccepted(entry)): Promise<void> {
    const { sign } = steps[entry.job.kind].asked
    await expect
      .poll(async () => {
        await pressIfThere(sign(page))
        return isTaken()
      })
      .toBe(true)
  }

  const isAccepted = async ({ id }: Entry) =>
    (await ledgerAt(desk, self)).some(row => row.id === id && row.stage === 'accepted')

  /** From an accepted job, or from its request, to its end and to that of the job that follows it. */
  async function carryOut(entry: Entry, ahead: readonly Moment[]): Promise<void> {
    const { job } = entry
    let next: Entry | undefined
    let setOut = { pressed: 0, done: 0 }
    for (const [index, moment] of ahead.entries()) {
      if (moment === 'asked' && (await look(entry, 'asked', 'accepted')) === 'accepted') continue
      if (!(await reach(entry, moment))) break
      if (moment === 'accepted') await driveAside(entry)
      if (moment === job.nextAt && moment !== 'asked') next = await hearNext(entry, moment)
      if (moment === 'arrived' && next?.job.kind === 'food') await hearReady(entry, next)
      if (moment === 'aboard') await Promise.all([drive(entry), job.toll > 0 && payToll(entry)])
      if (moment === 'ended') entry.shown = await readAmount(entry)

      const pressed = Date.now()
      const isTaken = moment === 'asked' && (await look(entry, 'asked', 'accepted')) === 'accepted'
      if (moment === 'aboard' && job.deadSpot) await endUnheard(entry)
      else if (moment !== 'asked') await steps[job.kind][moment].take(page, desk, entry)
      else if (job.next && job.nextAt === 'asked') next = await acceptUnheard(entry, job.next)
      else if (!isTaken) await accept(entry, () => isOpen(entry))
      const following = ahead[index + 1]
      if (following) await expect(steps[job.kind][following].sign(page)).toBeVisible()
      const done = Date.now()
      if (moment === 'arrived') setOut = { pressed, done }
      if (moment === 'aboard')
        entry.seconds = { least: (pressed - setOut.done) / 1000, most: (done - setOut.pressed) / 1000 }
    }
    entry.isOver = true
    tell(`#${entry.id} is over`)
    if (!next) return
    await park(next.job)
    await look(next, 'accepted')
    await carryOut(next, moments.slice(1))
  }

  /** Only the home of a taxi leads there. */
  async function openBookings(): Promise<void> {
    const way = button(page, 'Upcoming Trips')
    if (await way.isVisible()) await way.click()
  }

  async function divert(to: Diversion): Promise<void> {
    if (to === 'a question') await offlineButton(page).click()
    else if (to === 'his bookings') await openBookings()
    else await openFromMenu(page, ...(to === 'his wallet' ? ['Wallet'] : []))
  }

  /** What he had before him is there again after an order that he has not taken. */
  async function comeHome(): Promise<void> {
    // Neither limit nor plan counts for orders.
    const isOnline = !isBarred || onlyService === 'food'
    if (isOutside) {
      // Until the area acts he has time for a garage.
      isOutside = false
      await closeUntil(offlineButton(page))
      const leave = await loseNetworkFor(LINKLESS)
      await leave()
    }
    await closeUntil(isOnline ? offlineButton(page) : onlineButton(page))
    await expectHonestNotices(page, entries)
    if (!isBarred) return
    if (isOnline) await goOffline(page)
    await settle()
  }

  async function closeUntil(home: Locator): Promise<void> {
    const ways = ['NO', 'No', 'Back', 'Close'].map(name => button(page, name))
    await expect
      .poll(
        async () => {
          for (const way of ways) await pressIfThere(way)
          const isCovered = await Promise.all(ways.map(way => way.isVisible()))
          return !isCovered.includes(true) && (await home.isVisible())
        },
        // Two minutes pass until nobody waits any more for a driver who has left the area.
        { timeout: 2 * PATIENCE },
      )
      .toBe(true)
  }

  async function doJob(job: PlannedJob): Promise<void> {
    if (onlyService) await rest(false)
    await expectLink(offlineButton(page))
    if (job.diversion) await divert(job.diversion)
    const entry = job.isAskedAsleep ? await hearAsleep(job) : (await Promise.all([ask(job), park(job)]))[0]
    if (!entry.isOver) await carryOut(entry, moments)
    if (job.diversion === 'a question') {
      // What a request has covered slides in again once that has gone.
      await expect(serviceOf(job.kind).shows.popup(page)).toBeHidden()
      await page.waitForTimeout(A_MOMENT)
    }
    await comeHome()
    // A mishap that has found no call to befall would befall another job.
    await page.unrouteAll({ behavior: 'ignoreErrors' })
  }

  /** The request waits for his return, unless it is called off before. */
  async function hearAsleep(job: PlannedJob): Promise<Entry> {
    await park(job)
    const wake = await sleep()
    const entry = await ask(job)
    if (isCalledOffAsleep(job.fate, 'asked')) await callOff(entry)
    if (job.isGivenAsleep) await desk.do('offer-again', { trip: String(entry.id), accepted: 'Y', told: 'N' })
    await wake()
    if (job.isUntold) await learn(entry)
    if (!job.isGivenAsleep) return entry
    await page.waitForTimeout(TIME_TO_MISS)
    // Of what is his by now he may only read, and finds it at home.
    const otherScreen = page.getByRole('heading', { name: /^(Wallet|Upcoming Trips)$/ })
    if (await otherScreen.isVisible()) await button(page, 'Back').click()
    return entry
  }

  /** A job that was given to him without a word opens by itself, as may its list; else he reads of it. */
  async function learn(entry: Entry): Promise<void> {
    const isThere = async () =>
      (await Promise.all([isOpen(entry), ...rowsOf(entry).map(row => row.first().isVisible())])).includes(
        true,
      )
    await expect
      .poll(async () => (await isThere()) || hasNoticeOf(page, entry), `told of #${entry.id}`)
      .toBe(true)
    if (!(await isThere())) await pressNotice(page, new RegExp(`#${entry.id}`))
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

  /** Signs out, or his session ends; another driver has the phone, and he returns. */
  async function handOver({ tasks, isSessionEnded }: Visit): Promise<void> {
    await expectLink(offlineButton(page))
    await desk.do('inbox', { driver, event: 'onAdminCancel', body: '{}' })
    await expect(notices(page)).toBeAttached()
    if (isSessionEnded) await loseSession()
    else {
      await goOffline(page)
      await signOut()
    }
    await visitor?.visit(tasks)
    await signInAgain()
    await goOnlineForAll()
  }

  async function work(tasks: Task[]): Promise<void> {
    for (const task of tasks) {
      if ('job' in task) await doJob(task.job)
      else {
        tell(JSON.stringify(task))
        if ('topUp' in task) await topUp(task.topUp)
        else if ('hour' in task) {
          if (onlyService) await rest(false)
          await keepHour({ page, desk, tell }, hands, task.hour)
        } else if ('visit' in task) await handOver(task.visit)
        else await rest(task.isBreakReplyLost)
      }
    }
  }

  const hands: Hands = {
    ask,
    accept,
    refuse,
    park,
    carryOut,
    comeHome,
    sleep,
    loseNetworkFor,
    expectLink: () => expectLink(offlineButton(page)),
    expectNothingLost,
  }

  return {
    startWork,
    reload,
    work,
    visit,
    async endWork(): Promise<void> {
      await goOffline(page)
      await checkBooks()
    },
  }
}
