import { expect } from '../journey'
import { type Entry, ledgerAt } from './books'
import type { Stage } from './createPhone'
import { requestOf } from './jobSteps'
import type { PlannedJob } from './plan'

const FIRST_ID = 5001

/** The stages of a job that somebody has taken from the driver, or that he has given back. */
const LOST = /refused|missed|cancelled/

/** Those who ask for the driver, and what the server has written down of their jobs. */
export function createCustomers({ desk, self, tell }: Stage) {
  const entries: Entry[] = []

  return {
    /** All jobs that were asked of the driver, the oldest first. */
    entries,

    async ask(job: PlannedJob): Promise<Entry> {
      const jobs = await desk.panel('Jobs')
      const entry: Entry = {
        id: FIRST_ID + (jobs?.length ?? 0),
        job,
        metres: 0,
        setOut: { pressed: 0, done: 0 },
        seconds: { least: 0, most: 0 },
        shown: 0,
        isOver: false,
      }
      const [form, fields] = requestOf(job)
      await desk.do(form, { driver: String(self.id), ...fields })
      entries.push(entry)
      tell(`#${entry.id} ${JSON.stringify({ ...job, next: !!job.next })}`)
      return entry
    },

    /** Calls a job off, if that is its fate. */
    async callOff(entry: Entry): Promise<void> {
      const { id, job } = entry
      const { fate } = job
      if (fate.end !== 'cancelled') return
      entry.isOver = true
      tell(`${fate.by} cancels #${id}`)
      await desk.do('cancel', { trip: String(id), by: fate.by, told: fate.news === 'unheard' ? 'N' : 'Y' })
    },

    /** What has become of a job, as the server has it. */
    stageOf: async ({ id }: Entry) => (await ledgerAt(desk, self)).find(row => row.id === id)?.stage,

    /** Neither the phone nor anybody else may take from the driver what is his. */
    async expectNothingLost(): Promise<void> {
      const ledger = await ledgerAt(desk, self)
      const lost = ledger.filter(({ stage }, at) => !entries[at]?.isOver && LOST.test(String(stage)))
      expect(lost, 'lost without his doing').toEqual([])
    },
  }
}

export type Customers = ReturnType<typeof createCustomers>
