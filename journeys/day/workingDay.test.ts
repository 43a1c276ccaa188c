import { appendFileSync, mkdirSync, rmSync } from 'node:fs'
import { journey } from '../journey'
import { useOwnClock } from '../phoneSteps'
import { takeSleepingBrowser } from '../sleepingBrowser'
import { createDriver } from './createDriver'
import { countTimers, expectNoGrowth, footprintOf } from './footprint'
import { planDay } from './plan'

takeSleepingBrowser()

/** The days to run, such as "7" or "1-20". Without a choice it is one new day. */
const [from = Math.ceil(Math.random() * 1e6), to = from] = (process.env.DAY_SEEDS?.split('-') ?? []).map(
  Number,
)
const seeds = Array.from({ length: to - from + 1 }, (_, at) => from + at)

/** Milliseconds. A busy machine needs long for forty jobs, which is no fault. */
const DAY_TIME = 45 * 60_000

journey.for(seeds)(
  'after a day of forty jobs phone, server and car agree, and the page is no heavier (seed %i)',
  { timeout: DAY_TIME },
  async (seed, { page, desk }) => {
    const start = Date.now()
    // The story is written as it happens, so that somebody who waits can see how far the day has come.
    const story = `traces/day-${seed}.txt`
    mkdirSync('traces', { recursive: true })
    rmSync(story, { force: true })
    const tell = (text: string) =>
      appendFileSync(story, `${((Date.now() - start) / 1000).toFixed(1)} ${text}\n`)
    const { allowsNextTrip, restless, first, steady } = planDay(seed)
    const stage = { page, desk, tell }
    const [owner, guest] = [await desk.driver('ready'), await desk.driver('no plan')]
    const driver = createDriver(stage, owner, createDriver(stage, guest))
    await useOwnClock(page.context())
    // The driver has refused notifications, so no push message ever reaches his phone.
    await page.routeWebSocket(/\/push/, () => {})
    try {
      await countTimers(page)
      await desk.do('driver', { driver: String(guest.id), plan: 'runs' })
      // A surge would change the prices that the journey expects.
      await desk.do('surge', { on: 'N' })
      if (!allowsNextTrip) await desk.do('configure', { tsc_012: '0' })
      await driver.startWork()
      await driver.work(restless)
      await driver.reload()
      await driver.work(first)
      const before = await footprintOf(page)
      await driver.work(steady)
      const after = await footprintOf(page, before)
      tell(JSON.stringify({ before, after }))
      await driver.endWork()
      expectNoGrowth(before, after)
    } catch (error) {
      for (const { time, kind, title, failed } of await desk.log())
        tell(
          `at ${((time - start) / 1000).toFixed(1)} the server: ${kind} ${title}${failed ? ', failed' : ''}`,
        )
      throw error
    }
  },
)
