import { within } from '#/base/within'
import { steadyTime } from './phoneClock'
import { reloadWhenFree } from './reload'
import { onReturn } from './sleep'

/** Milliseconds that a small read may take, and one that first opens the database, for which a program may load. */
const LONGEST_READ = 5000
const LONGEST_OPENING = 20_000
/** Milliseconds by which a timer may be late if the page runs. */
const LATENESS = 1000

type Care = {
  /** Whether a read has worked since the page began. If none ever does, a reload would mend nothing. */
  hasWorked: () => boolean
  /** A small read. */
  read: () => Promise<unknown>
  /** Drops the open database with all that waits for it, so that the next read opens it again. */
  openAnew: () => void
}

async function answers(read: Care['read'], limit: number): Promise<boolean> {
  const askedAt = steadyTime()
  const hasAnswered = await within(
    limit,
    read().then(() => true),
  )
  // If the page itself stood still meanwhile, the answer may be waiting.
  if (!hasAnswered && steadyTime() - askedAt > limit + LATENESS) return answers(read, limit)
  return hasAnswered === true
}

/**
 * A phone may end a page's databases while it sleeps, without a word. An iPhone may give them back only to a new page. So
 * each time that the driver comes back, this tries the database, then opens it anew, and at last reloads the page.
 */
export function lookAfterDatabase({ hasWorked, read, openAnew }: Care): void {
  let isLooking = false
  async function look(): Promise<void> {
    if (await answers(read, LONGEST_READ)) return
    openAnew()
    if (await answers(read, LONGEST_OPENING)) return
    openAnew()
    console.warn('The database has failed, and only a reload can mend it')
    await reloadWhenFree()
  }
  onReturn(() => {
    if (isLooking || !hasWorked()) return
    isLooking = true
    look().finally(() => {
      isLooking = false
    })
  })
}
