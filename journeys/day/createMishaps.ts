import { type Loss, loseDatabases } from '#/testing/loseDatabases'
import { pictureIn, sign } from '../deliverySteps'
import { expect } from '../journey'
import { actLate, enterDeadSpot, loseNextReply } from '../lostReply'
import { setClock } from '../phoneSteps'
import { stayAtCamera } from '../photoSteps'
import { button } from '../steps'
import { comeBack } from '../workSteps'
import type { Entry } from './books'
import type { Customers } from './createCustomers'
import type { Phone, Stage } from './createPhone'
import type { Shift } from './createShift'
import type { View } from './createView'
import { serviceOf, steps } from './jobSteps'
import { type Mishap, type Moment, NOBODY, type Task } from './plan'

/** Messages that no platform should send. */
const rubbish = [
  { event: 'onNewRequest', body: '[]' },
  { event: 'constructor', body: '"{}"' },
  { event: 'DLonNewRequest', body: '{"parcel":{"parcel_id":{"a":1}}}' },
  { event: 'onUserCancel', body: '{"trip_id":987654}' },
]

/** Milliseconds for which a dead spot lasts. */
export const OUT_OF_REACH = 5000

const changed = (holder: { request_time_out?: number }) => ({
  ...holder,
  request_time_out: Number(holder.request_time_out) + 1,
})

/** The same request with another value in a field that does not matter to the driver. */
function withOtherField(body: string): string {
  const request = JSON.parse(body)
  const holder = request.details ?? request
  return JSON.stringify({ ...request, ...(request.details ? { details: changed(holder) } : changed(holder)) })
}

/** Another driver, who may have the phone for a while. */
export type Visitor = { visit(tasks?: Task[]): Promise<void> }

/**
 * What happens to the driver before a step of his job, or to the reply to that step. He is ready for the step
 * afterwards.
 */
export function createMishaps(
  { page, desk, self }: Stage,
  phone: Phone,
  customers: Customers,
  view: View,
  shift: Shift,
  visitor?: Visitor,
): Record<Mishap, (entry: Entry, moment: Moment) => Promise<unknown>> {
  async function reload(entry: Entry, moment: Moment): Promise<void> {
    await phone.reload()
    await view.comeBack(entry, moment)
  }

  async function reopen(entry: Entry, moment: Moment): Promise<void> {
    await page.goto('/')
    await view.comeBack(entry, moment)
  }

  /**
   * The phone ends the page, or the whole browser, while the camera is open. What the driver had gathered before is there
   * again.
   */
  const loseAtCamera = (end: () => Promise<void>) => async (entry: Entry, moment: Moment) => {
    const { sign: ownSign, openProof } = steps[entry.job.kind][moment]
    await openProof?.(page, entry.job)
    await sign(page)
    await stayAtCamera(page, button(page, 'Upload Image'))
    await end()
    await view.comeBack(entry, moment)
    await openProof?.(page, entry.job)
    await expect(pictureIn(page, 'Upload Signature')).toBeAttached()
    await button(page, 'Back').click()
    await expect(ownSign(page)).toBeVisible()
  }

  /** The driver's work puts him online for its own service, and his home leads him to it. */
  async function signInAgain(entry: Entry, moment: Moment): Promise<void> {
    await shift.signInAgain(entry.job.kind)
    await view.lead(entry, moment)
  }

  /** How the databases of the page tell that they are lost. */
  const lossIn = ({ job }: Entry) => (['fails', 'fails late', 'hangs'] as const)[Math.abs(job.clock) % 3]
  let canLoseAtStart: Promise<unknown> | undefined

  return {
    'link cut': () => desk.do('cut'),
    'request again'({ id, job }) {
      const event = serviceOf(job.kind).events.request
      const body = phone.bodyAbout(id, event)
      return desk.do('inbox', {
        driver: String(self.id),
        event,
        body: job.clock % 2 ? withOtherField(body) : body,
      })
    },
    async rubbish() {
      for (const message of rubbish) await desk.do('inbox', { driver: String(self.id), ...message })
    },
    'reply lost': ({ job }, moment) => loseNextReply(page, steps[job.kind][moment].call),
    // After 25 to 35 seconds. By then the driver has stopped waiting.
    'reply late': async ({ job }, moment) =>
      actLate(page, steps[job.kind][moment].call, 30_000 + job.clock * 166),
    'dead spot': ({ job }, moment) => enterDeadSpot(page, steps[job.kind][moment].call, OUT_OF_REACH),
    'given to him': ({ id, job }) =>
      desk.do('offer-again', { trip: String(id), accepted: 'Y', told: job.clock % 2 ? 'Y' : 'N' }),
    async asleep({ job }) {
      const wake = await phone.sleep()
      const fate = { end: 'cancelled', at: 'asked', by: NOBODY, news: 'missed asleep' } as const
      await customers.callOff(await customers.ask({ ...job, fate, isAssigned: false }))
      await wake()
    },
    'clock set': ({ job }) => setClock(page, job.clock),
    'under a roof': () => desk.do('positioning', { accuracy: '800' }),
    reload,
    async 'no active trip'(entry, moment) {
      await phone.close()
      await desk.do('disturb', { answer: 'no data', path: 'active_trip' })
      await reopen(entry, moment)
    },
    async closed(entry, moment) {
      await phone.close()
      await reopen(entry, moment)
    },
    async 'closed, and the clock set'(entry, moment) {
      await phone.close()
      await setClock(page, entry.job.clock)
      await reopen(entry, moment)
    },
    async 'storage lost in a sleep'(entry) {
      // With a wrong clock the driver would come back to a dialog that asks him to set it.
      await setClock(page, 0)
      await page.evaluate<void, Loss>(loseDatabases, lossIn(entry) ?? 'fails')
      await comeBack(page)
    },
    async 'storage lost at the start'(entry, moment) {
      canLoseAtStart ??= page.addInitScript(`{
        const loss = window === top && localStorage.getItem('loss at the start')
        localStorage.removeItem('loss at the start')
        if (loss) (${loseDatabases})(loss)
      }`)
      await canLoseAtStart
      await phone.close()
      await page.evaluate(loss => localStorage.setItem('loss at the start', loss), lossIn(entry) ?? 'fails')
      await reopen(entry, moment)
    },
    'page lost at the camera': loseAtCamera(phone.reload),
    'browser lost at the camera': loseAtCamera(phone.endBrowser),
    async 'another destination'({ id, job }) {
      // Some houses away from the first destination.
      const to = job.road.to.replace(/\d\d /, '30 ')
      job.road = { ...job.road, to }
      await desk.do('destination', { trip: String(id), to })
      await desk.do('cut')
      await expect(page.getByText(to).first()).toBeVisible()
    },
    'over his limit': () => shift.bar({ debts: 'Y' }),
    'plan ended': () => shift.bar({ plan: 'expired' }),
    'outside the area': shift.leaveArea,
    async 'session ended'(entry, moment) {
      await phone.loseSession()
      await signInAgain(entry, moment)
    },
    async 'another driver'(entry, moment) {
      await phone.loseSession()
      await visitor?.visit()
      await signInAgain(entry, moment)
    },
  }
}

export type Mishaps = ReturnType<typeof createMishaps>
