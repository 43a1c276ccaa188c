import type { Page } from 'playwright'
import { expect } from '../journey'
import type { Entry } from './books'

/** The part of the screen that shows the application's notices. */
export const notices = (page: Page) => page.getByRole('region', { name: 'Notifications' })

const LOSS = /cancelled|called off|another driver/i

/** Notices of the live link, which name no job. */
const LINK = /internet/i

/**
 * A notice must name a job that is still the driver's, or tell him of a loss. If a notice of a loss names a job, that
 * job must be over.
 */
function isHonest(notice: string, entries: Entry[]): boolean {
  const [, number] = /#(\d+)/.exec(notice) ?? []
  const isLoss = LOSS.test(notice)
  if (!number) return isLoss || LINK.test(notice)
  return entries.some(({ id, isOver }) => String(id) === number && isOver === isLoss)
}

/** Checks all notices, and gives their texts. A notice may go a moment after its job. */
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
