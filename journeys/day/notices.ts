import type { Page } from 'playwright'
import { expect } from '../journey'
import type { Entry } from './books'

/** What the phone shows of the application's notices. */
export const notices = (page: Page) => page.getByRole('region', { name: 'Notifications' })

const LOSS = /cancelled|called off|another driver/i

/** News of the link, which is no job's. */
const LINK = /internet/i

/** A notice names a job that is still his, or tells of a loss: of that job, if it names one. */
function isHonest(notice: string, entries: Entry[]): boolean {
  const [, number] = /#(\d+)/.exec(notice) ?? []
  const isLoss = LOSS.test(notice)
  if (!number) return isLoss || LINK.test(notice)
  return entries.some(({ id, isOver }) => String(id) === number && isOver === isLoss)
}

/** Gives what the driver reads. A notice may go a moment after its job. */
export async function expectHonestNotices(page: Page, entries: Entry[]): Promise<string[]> {
  let shown: string[] = []
  await expect
    .poll(async () => {
      shown = await notices(page).locator('.notice').allTextContents()
      return shown.filter(notice => !isHonest(notice, entries))
    }, 'notices of what is not his')
    .toEqual([])
  return shown
}

export const hasNoticeOf = async (page: Page, { id }: Entry): Promise<boolean> =>
  (await notices(page).allTextContents()).some(text => text.includes(`#${id}`))
