import type { Locator } from 'playwright'
import { pickupCard } from '../foodSteps'
import { expect } from '../journey'
import { button, pressNotice } from '../steps'
import { offlineButton } from '../workSteps'
import type { Entry } from './books'
import type { Stage } from './createPhone'
import { serviceOf, steps } from './jobSteps'
import { hasNoticeOf } from './notices'
import { asksAtOnce, type Kind, type Moment } from './plan'

/**
 * Presses all of these elements that the driver can reach, because nothing covers them. It does not wait for them, because they may
 * disappear by themselves. It does not use a click of Playwright either: after one that was given up, Playwright keeps
 * the element, and with it the whole screen, in memory as long as the page lives. Tells whether there was any.
 */
export const pressIfThere = (targets: Locator): Promise<boolean> =>
  targets.evaluateAll(elements => {
    const free = (elements as HTMLElement[]).filter(each => {
      // A long list may end below the screen.
      each.scrollIntoView({ block: 'nearest' })
      const { x, y, width, height } = each.getBoundingClientRect()
      return each.contains(document.elementFromPoint(x + width / 2, y + height / 2))
    })
    for (const each of free) each.click()
    return free.length > 0
  })

/** Milliseconds in which a screen may open over the one that was just seen. */
const A_MOMENT = 1500

/** What the home calls the services. The first one is chosen already when the driver signs in. */
export const titles: Record<Kind, string> = {
  taxi: 'E-Hailing',
  rental: 'Rental',
  parcel: 'Parcel',
  cargo: 'Cargo',
  food: 'Delivery',
}

/** What the screen shows of the driver's jobs, and how he gets to them. */
export function createView({ page, desk }: Stage) {
  /** Whether the screen shows the pickup of this job. Notices do not count, though they may name it too. */
  const isShown = async ({ job }: Entry) =>
    (await page
      .getByText(job.road.from)
      .and(page.locator(':not(.phone-tray *)'))
      .filter({ visible: true })
      .count()) > 0

  /**
   * Whether the job's screen is open, on the way to its customer. The button alone does not prove it, because the
   * screen of another job may have the same.
   */
  const isOpen = async (entry: Entry) =>
    (await steps[entry.job.kind].accepted.sign(page).first().isVisible()) && (await isShown(entry))

  /**
   * Whether the job's screen is before the driver, so that his next press concerns this job. Notices and lists name jobs,
   * too.
   */
  async function isInFront({ id, job: { kind } }: Entry): Promise<boolean> {
    const { accepted, arrived, aboard } = steps[kind]
    const signs = [accepted, arrived, aboard].map(({ sign }) => sign(page).first().isVisible())
    const number = page.getByText(new RegExp(`^(Order )?#${id}$`)).filter({ visible: true })
    return (await Promise.all(signs)).includes(true) && (await number.count()) > 0
  }

  /** Checks that this job fills the screen, and that no other opens over it a moment later. */
  async function expectInFront(entry: Entry): Promise<void> {
    await expect.poll(() => isInFront(entry), `#${entry.id} fills the screen`).toBe(true)
    await page.waitForTimeout(A_MOMENT)
    expect(await isInFront(entry), `#${entry.id} still fills the screen`).toBe(true)
  }

  /** Takes the driver one screen nearer to his list of this service, from another job or from his home. */
  async function goTowardsList(kind: Kind): Promise<void> {
    const services = page.getByRole('button', {
      name: new RegExp(`^(${Object.values(titles).join('|')})$`),
    })
    if (!(await offlineButton(page).isVisible())) await pressIfThere(button(page, 'Back'))
    else if (kind === 'food' && (await pressIfThere(button(page, 'Orders')))) return
    else if (await pressIfThere(services.first())) await button(page, titles[kind]).last().click()
  }

  /** The buttons that open the job from a list. */
  const rowsOf = ({ id }: Entry) => [
    page.getByRole('button', { name: new RegExp(`^#${id}`) }),
    page.getByRole('article', { name: `#${id}` }).getByRole('button'),
  ]

  /**
   * Waits until a job that is over has left the screen. Another one that comes forward may have the same buttons, so
   * these prove nothing. `press` is called as long as the job is there.
   */
  async function expectGone(entry: Entry, moment: Moment, press?: () => Promise<unknown>): Promise<void> {
    const request = steps[entry.job.kind].asked.sign(page)
    const isThere = () => (moment === 'asked' ? request.isVisible() : isInFront(entry))
    await expect
      .poll(async () => {
        if (await isThere()) await press?.()
        return isThere()
      }, `#${entry.id} has left the screen`)
      .toBe(false)
  }

  /** Leads the driver from wherever he is to one of his jobs. */
  async function lead(entry: Entry, moment: Moment): Promise<void> {
    const { kind } = entry.job
    await expect
      .poll(async () => {
        if (await isInFront(entry)) return true
        const rows = await Promise.all(rowsOf(entry).map(row => pressIfThere(row.first())))
        if (!rows.includes(true)) await goTowardsList(kind)
        await page.waitForTimeout(A_MOMENT)
        return isInFront(entry)
      }, `the way to #${entry.id}`)
      .toBe(true)
    if (kind === 'food' && moment === 'arrived') await pressIfThere(pickupCard(page))
  }

  return {
    lead,
    expectInFront,
    isShown,
    isOpen,
    expectGone,

    /**
     * Waits until the screen shows the job at one of these moments, and returns that moment. If the job waits in a
     * list, this opens it from there. A job that was given to the driver may open by itself before he has pressed OKAY.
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

    /**
     * The job is over, but no message has told the driver. He finds out by his next press, or when the live link comes
     * back.
     */
    async findOut(entry: Entry, moment: Moment): Promise<void> {
      const { kind } = entry.job
      // The press makes the phone ask the server. The button may also disappear by itself before that.
      if (asksAtOnce(kind, moment))
        return expectGone(entry, moment, () => pressIfThere(steps[kind][moment].sign(page)))
      await desk.do('cut')
      await expectGone(entry, moment)
    },

    /**
     * The driver learns of a job that was given to him without any message: the job or its list opens by itself, or he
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

    /** The page was loaded anew. The driver must stand where he stood, without a press. */
    async comeBack(entry: Entry, moment: Moment): Promise<void> {
      if (moment !== 'asked' && moment !== 'ended') {
        await expectInFront(entry)
        await lead(entry, moment)
      }
      await expect(steps[entry.job.kind][moment].sign(page)).toBeVisible()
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
