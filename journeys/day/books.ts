import type { Page } from 'playwright'
import type { DriverRow } from '../../backend/desk/driverRows'
import { rowOf } from '../accountSteps'
import { chooseService, figures, jobRows, openFromMenu } from '../earningsSteps'
import { type Desk, expect } from '../journey'
import { button } from '../steps'
import { expectBalance, openWallet } from '../walletSteps'
import { type Kind, kinds, type Moment, metresToKerb, NOBODY, type PlannedJob, type TopUp } from './plan'

/** What the journey itself knows of a job for which the driver was asked. */
export type Entry = {
  id: number
  job: PlannedJob
  /** How far the job is. Absent until the driver has seen it. */
  moment?: Moment
  /** Metres for which the customer has to pay. */
  metres: number
  /** When the driver set out with the customer or the load, in milliseconds: between his press and the next screen. */
  setOut: { pressed: number; done: number }
  /** Seconds between setting out and the end. */
  seconds: { least: number; most: number }
  /** What the driver was told to collect or to have earned, in hundredths. */
  shown: number
  /** The driver has ended the job, or knows that it is lost. Until then it is his, or he may still answer. */
  isOver: boolean
}

export type Books = {
  /** The oldest first. */
  entries: Entry[]
  /** Seconds. */
  online: { least: number; most: number }
  topUps: TopUp[]
}

type Price = { base: number; least: number; kilometre: number; minute: number }

/** In hundredths. The price of food is the courier's fee. */
const prices: Record<Kind, Price> = {
  taxi: { base: 300, least: 350, kilometre: 200, minute: 25 },
  rental: { base: 2000, least: 0, kilometre: 200, minute: 0 },
  parcel: { base: 400, least: 450, kilometre: 200, minute: 10 },
  cargo: { base: 1200, least: 1250, kilometre: 300, minute: 10 },
  food: { base: 200, least: 0, kilometre: 100, minute: 0 },
}

const priceOf = (kind: Kind, metres: number, seconds: number): number => {
  const { base, least, kilometre, minute } = prices[kind]
  return Math.max(least, base + (kilometre * metres) / 1000 + (minute * seconds) / 60)
}

/** What the order from each vendor costs with tax and packing, in hundredths. */
const baskets: Record<string, number> = {
  'The Copper Pot': 1700,
  'Corner Bakery': 985,
  'Noodle Garden': 1425,
}

/**
 * Metres. The phone reads its position once a second, in which the car drives 17, and may miss one reading at an end.
 * The road that it reports is rounded to ten.
 */
const TOLERANCE = 25

/** Metres that the road may be too long: under a roof it begins at the vendor's door, and not where the car stands. */
const surplusOf = ({ mishaps, road }: PlannedJob): number =>
  TOLERANCE + (mishaps.some(({ what }) => what === 'under a roof') ? metresToKerb(road.from) : 0)

const hundredths = (amount: unknown) => Math.round(Number(amount) * 100)
const asAmount = (cents: number) => `USD ${(cents / 100).toFixed(2)}`

/** The driver's jobs as the desk lists them, the oldest first. */
export async function ledgerAt(desk: Desk, { name }: DriverRow) {
  const rows = (await desk.panel('Jobs')) ?? []
  return rows
    .filter(([, , driver]) => name.startsWith(`${driver} `))
    .toReversed()
    .map(([id, , , stage, , amount, distance]) => ({
      id,
      stage,
      cents: hundredths(amount),
      metres: Number(distance) * 1000,
    }))
}

type Row = Awaited<ReturnType<typeof ledgerAt>>[number]

/** What a sender pays for booking his courier ahead, in hundredths. */
const BOOKED_AHEAD = 100

const stages = { completed: /^completed$/, refused: /^refused$/, missed: /^(refused|missed)$/ }

function expectSameJob({ id, job, metres, seconds, shown }: Entry, row: Row | undefined): void {
  const { kind, fate, toll } = job
  const name = `#${id}, ${kind}`
  expect(row?.id, name).toBe(id)
  const cancelled = (by: string) => (by === NOBODY ? 'missed' : `cancelled by ${by}`)
  expect(row?.stage, name).toMatch(fate.end === 'cancelled' ? cancelled(fate.by) : stages[fate.end])
  if (!row || fate.end !== 'completed') return
  const longest = metres + surplusOf(job)
  const driven = `${name}: ${row.metres} of ${metres} metres`
  expect(row.metres, driven).toBeGreaterThan(metres - TOLERANCE)
  expect(row.metres, driven).toBeLessThan(longest)
  // A courier of a parcel collects the estimated price, which does not count the time of the handovers.
  const leastTime = kind === 'parcel' ? 0 : seconds.least
  const extra = toll + (kind === 'parcel' && job.isBooked ? BOOKED_AHEAD : 0)
  const least = priceOf(kind, metres - TOLERANCE, leastTime) + extra
  const most = priceOf(kind, longest, seconds.most) + extra
  expect(row.cents, `${name}: at least`).toBeGreaterThanOrEqual(Math.floor(least) - 1)
  expect(row.cents, `${name}: at most`).toBeLessThanOrEqual(Math.ceil(most))
  expect(shown, `${name}: on the end screen`).toBe(
    kind === 'food' ? cashOf(job, row.cents) : shownOf(job, row.cents),
  )
}

const billOf = ({ road }: PlannedJob, fee: number) => (baskets[road.from] ?? 0) + fee

/** What a courier collects from the customer of an order. */
const cashOf = (job: PlannedJob, fee: number) => (job.payment === 'cash' ? billOf(job, fee) : 0)

/** The amount that the driver sees. It leaves out what the sender has paid by card for booking ahead. */
const shownOf = ({ kind, isBooked, payment }: PlannedJob, cents: number) =>
  kind === 'parcel' && isBooked && payment === 'card' ? cents - BOOKED_AHEAD : cents

/**
 * The rows of a job in today's summary. It lists the orders that a courier has refused, but none that he has missed.
 */
function rowsOf({ job }: Entry, { stage, cents }: Row): RegExp[] {
  const row = (amount: number, end: string) => [new RegExp(`${asAmount(amount)}.*${end}$`)]
  if (stage === 'missed') return []
  if (job.kind === 'food')
    return stage === 'completed' ? row(billOf(job, cents), 'Delivered') : [/Cancelled$/]
  if (stage === 'completed') return row(shownOf(job, cents), 'Completed')
  return String(stage).startsWith('cancelled') ? row(0, 'Cancelled') : []
}

/** The wallet's entries, each with its number and amount. */
const walletRows = (page: Page) =>
  page
    .getByText(/^#\d+$/)
    .filter({ visible: true })
    .locator('xpath=../..')

/**
 * The rows that are not expected, and the expected ones that are missing. The order may differ for two jobs at once.
 */
function differences(rows: string[], expected: RegExp[]): (string | RegExp)[] {
  const left = [...rows]
  const missing = expected.filter(pattern => {
    const at = left.findIndex(row => pattern.test(row))
    if (at >= 0) left.splice(at, 1)
    return at < 0
  })
  return [...left, ...missing]
}

/** Compares what the journey, the server and the driver's screens say about the day. */
export async function expectSameBooks(
  page: Page,
  desk: Desk,
  driver: DriverRow,
  { entries, online, topUps }: Books,
): Promise<void> {
  const ledger = await ledgerAt(desk, driver)
  expect(ledger).toHaveLength(entries.length)
  for (const [index, entry] of entries.entries()) expectSameJob(entry, ledger[index])

  const hours = async () =>
    Object.values((await rowOf(page, driver))?.hours ?? {}).reduce((sum, each) => sum + each, 0)
  await expect.poll(hours).toBeGreaterThanOrEqual(Math.floor(online.least))
  const seconds = await hours()
  expect(seconds).toBeLessThanOrEqual(Math.ceil(online.most))
  // A late report may still add its seconds.
  const [least = 0, most = 0] = [seconds, online.most].map(each => Math.floor(each / 60))
  const minutes = Array.from({ length: most - least + 1 }, (_, more) => least + more)

  await openFromMenu(page, 'Summary')
  for (const kind of kinds) {
    await chooseService(page, kind)
    const rows = entries.flatMap((entry, index) => {
      const row = ledger[index]
      return row && entry.job.kind === kind ? rowsOf(entry, row) : []
    })
    const done = entries.filter(({ job }) => job.kind === kind && job.fate.end === 'completed').length
    await expect(figures(page)).toHaveText([
      new RegExp(`^${done}\\D`),
      new RegExp(`^0h : (${minutes.join('|')})m`),
    ])
    const shownRows = async () =>
      (await jobRows(page).allInnerTexts()).map(text => text.replace(/\s+/g, ' ').trim())
    await expect.poll(async () => differences(await shownRows(), rows)).toEqual([])
  }
  await button(page, 'Back').click()

  const credits = ledger.flatMap(({ cents }, index) =>
    cents > 0 && entries[index]?.job.payment !== 'cash' ? [cents] : [],
  )
  const money = [...topUps.map(({ amount }) => amount), ...credits]
  await openWallet(page)
  await expectBalance(page, money.reduce((sum, cents) => sum + cents, 0) / 100)
  const seen = new Map<string, string>()
  await expect
    .poll(async () => {
      for (const row of await walletRows(page).all()) {
        const text = await row.innerText()
        seen.set(text.match(/#\d+/)?.[0] ?? '', text.match(/USD [\d,.]+/)?.[0] ?? '')
      }
      await walletRows(page).evaluateAll(rows => rows.at(-1)?.scrollIntoView())
      return [...seen.values()].sort()
    })
    .toEqual(money.map(asAmount).sort())
}
