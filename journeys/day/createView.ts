import type { Locator } from 'playwright'
import { expect } from '../journey'
import { button, pressNotice } from '../steps'
import type { Entry } from './books'
import type { Stage } from './createPhone'
import { reopenJob, serviceOf, steps } from './jobSteps'
import { hasNoticeOf } from './notices'
import { asksAtOnce, type Kind, type Moment } from './plan'

/**
 * Presses what shows and nothing covers, and waits for nothing, since it may go by itself. Playwright would keep the
 * node of a press that it has given up, and with it a whole screen, as long as the page lives.
 */
export const pressIfThere = (things: Locator) =>
  things.evaluateAll(shown => {
    for (const each of shown as HTMLElement[]) {
      const { x, y, width, height } = each.getBoundingClientRect()
      if (each.contains(document.elementFromPoint(x + width / 2, y + height / 2))) each.click()
    }
  })

/** What the screen shows of the driver's jobs, and how he gets to them. */
export function createView({ page, desk }: Stage) {
  /** The job that opens by itself once the one at which the driver works is over. */
  let waiting: Entry | undefined

  /** Whether the screen shows the pickup of this job. Notices do not count, though they may name it too. */
  const isShown = async ({ job }: Entry) =>
    (await page
      .getByText(job.road.from)
      .and(page.locator(':not(.phone-tray *)'))
      .filter({ visible: true })
      .count()) > 0

  /** Whether the screen shows the way to this job's customer. The screen of another job may have the same button. */
  const isOpen = async (entry: Entry) =>
    (await steps[entry.job.kind].accepted.sign(page).first().isVisible()) && (await isShown(entry))

  /** What leads to the job where it waits in a list. */
  const rowsOf = ({ id }: Entry) => [
    page.getByRole('button', { name: new RegExp(`^#${id}`) }),
    page.getByRole('article', { name: `#${id}` }).getByRole('button'),
  ]

  /** Waits until a job that is over has left the screen. The next one may look alike. */
  const expectGone = (dead: Locator, press?: () => Promise<unknown>) =>
    expect
      .poll(async () => {
        await press?.()
        return (await dead.isVisible()) && !(waiting && (await isShown(waiting)))
      })
      .toBe(false)

  return {
    isShown,
    isOpen,
    expectGone,

    setWaiting(entry?: Entry): void {
      waiting = entry
    },

    /**
     * Waits for the first of these moments of a job, and tells which it is. A job that is the driver's opens by itself,
     * also before he has taken note of it, or waits in its list.
     */
    async look(entry: Entry, ...ahead: Moment[]): Promise<Moment | undefined> {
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
    },

    /** The driver finds out that his job is over, though no message has told him. */
    async findOut(kind: Kind, moment: Moment): Promise<void> {
      const dead = steps[kind][moment].sign(page)
      // The button leads nowhere any more, and may go by itself before he presses it.
      if (asksAtOnce(kind, moment)) return expectGone(dead, () => pressIfThere(dead))
      await desk.do('cut')
      await expectGone(dead)
    },

    /**
     * The driver learns of a job that was given to him without a word: it opens by itself, or its list does, or he
     * reads of it in a notice.
     */
    async learn(entry: Entry): Promise<void> {
      const isThere = async () => {
        const signs = [isOpen(entry), ...rowsOf(entry).map(row => row.first().isVisible())]
        return (await Promise.all(signs)).includes(true)
      }
      await expect
        .poll(async () => (await isThere()) || hasNoticeOf(page, entry), `told of #${entry.id}`)
        .toBe(true)
      if (!(await isThere())) await pressNotice(page, new RegExp(`#${entry.id}`))
    },

    /** Leads back to the job from a new page. */
    async comeBack({ id, job }: Entry, moment: Moment): Promise<void> {
      if (moment !== 'asked' && moment !== 'ended') await reopenJob(page, job.kind, id, moment)
      await expect(steps[job.kind][moment].sign(page)).toBeVisible()
    },

    /** The amount on the end screen, in hundredths. */
    async readAmount({ job: { kind } }: Entry): Promise<number> {
      const fare = serviceOf(kind).shows.fare(page)
      await expect(fare).toContainText(/USD \d/)
      return Number(
        (await fare.innerText())
          .match(/USD [\d,.]+/g)
          ?.at(-1)
          ?.replace(/\D/g, ''),
      )
    },

    async refuse(): Promise<void> {
      await button(page, 'Reject').click()
      await button(page, 'YES').click()
    },
  }
}

export type View = ReturnType<typeof createView>
