import { expectSameBooks } from './day/books'
import { createDriver } from './day/createDriver'
import { countTimers, expectNoGrowth, footprintOf } from './day/footprint'
import { planDay } from './day/plan'
import { journey } from './journey'

/** Another day: `DAY_SEED=7 npm run journeys -- workingDay`. */
const seed = Number(process.env.DAY_SEED || 8)

/** Milliseconds. Forty jobs are much for a busy machine, and that is no fault. */
const DAY_TIME = 45 * 60_000

journey(
  `after a day of forty jobs phone, server and car agree, and the page is no heavier (seed ${seed})`,
  async ({ page, desk }) => {
    const start = Date.now()
    const story: string[] = []
    const tell = (text: string) => {
      story.push(`${((Date.now() - start) / 1000).toFixed(1)} ${text}`)
    }
    const { restless, first, steady } = planDay(seed)
    const driver = createDriver(page, desk, tell)
    try {
      await countTimers(page)
      // It would be one more thing for the tariff to know.
      await desk.do('surge', { on: 'N' })
      await driver.startWork()
      await driver.work(restless)
      await driver.startAnew('reload')
      await driver.work(first)
      const before = await footprintOf(page)
      await driver.work(steady)
      const after = await footprintOf(page)
      tell(JSON.stringify({ before, after }))
      await driver.endWork()
      await expectSameBooks(page, desk, driver.books())
      expectNoGrowth(before, after)
    } catch (error) {
      console.log(`The day with the seed ${seed} so far:\n${story.join('\n')}`)
      throw error
    }
  },
  DAY_TIME,
)
