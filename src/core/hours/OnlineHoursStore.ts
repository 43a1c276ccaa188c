import type { Id } from '#/base/ids'
import { store } from '#/core/store/store'
import type { Row, Statement } from '#/platform/database'
import { steadyTime } from '#/platform/phoneClock'
import { getDB, selectQuery } from './driverDatabase'
import {
  forgetEndedPages,
  isBeating,
  isOnlineElsewhere,
  lastOnlineSecond,
  startBeat,
  startOfDay,
  stopBeat,
  unixSeconds,
} from './onlineBeat'
import {
  TABLE_KEY_IS_CALCULATED as COUNTED,
  TABLE_KEY_ONLINE_HOURS_DRIVER_ID as DRIVER,
  TABLE_KEY_ONLINE_HOURS_FROM_TIMESTAMP as FROM,
  TABLE_KEY_ID as ID,
  TABLE_KEY_ONLINE_HOURS_DIFFERENCE as LENGTH,
  ONLINE_HOURS_TABLE as TABLE,
  TABLE_KEY_ONLINE_HOURS_TO_TIMESTAMP as TO,
} from './onlineHoursTable'

// A driver's time online must not get lost with a page, so it stands in a database on the phone. A report may go through
// unheard: the server's total of that day then says what is still to be sent.

/** One day's online time on its way to the server. Until it is settled, no other report holds the same seconds. */
export type UncountedHours = {
  /** Unix seconds of the day's first moment. */
  day: number
  seconds: number
  /** The table's rows that make up these seconds. */
  rows: readonly number[]
  /** Where an earlier report held some of them and was not confirmed. Only its reply may have been lost. */
  doubt?: {
    /** The seconds of this day that the server is known to have. */
    counted: number
    /** What more it may have: the unconfirmed periods, summed up from the first to each. */
    sums: number[]
  }
}

export type HoursReport = {
  /** His period ends; otherwise it goes on as a new one, which the next report holds. */
  isGoingOffline?: boolean
  /** Holds only what was before this Unix second. */
  until?: number
  /** Whose hours, when nobody is signed in any more. */
  driverId?: Id
}

/** The mark of a period that has been in a report which the server has not confirmed. */
const UNCONFIRMED = 2

const columns = [DRIVER, FROM, TO, LENGTH, COUNTED].join(', ')

const openPeriod = (driver: string, start: number): Statement => [
  `INSERT INTO ${TABLE} (${columns}) SELECT ?1, ?2, 0, 0, 0
    WHERE NOT EXISTS (SELECT 1 FROM ${TABLE} WHERE ${DRIVER} = ?1 AND ${TO} = 0)
    RETURNING ${FROM}`,
  driver,
  start,
]

/** A period never ends before its start, even when the clock was set back meanwhile. */
const ended = `${TO} = MAX(${FROM}, ?1), ${LENGTH} = MAX(${FROM}, ?1) - ${FROM}`

const closePeriod = (driver: string, end: number): Statement => [
  `UPDATE ${TABLE} SET ${ended} WHERE ${TO} = 0 AND ${DRIVER} = ?2`,
  end,
  driver,
]

const closeAllPeriods = (end: number): Statement => [`UPDATE ${TABLE} SET ${ended} WHERE ${TO} = 0`, end]

/** Cuts the period that runs past this second in two. */
function dividePeriod(driver: string, end: number): Statement[] {
  const runsOver = `${DRIVER} = ?1 AND ${FROM} < ?2 AND (${TO} = 0 OR ${TO} > ?2)`
  return [
    [
      `INSERT INTO ${TABLE} (${columns})
        SELECT ${DRIVER}, ?2, ${TO}, MAX(0, ${TO} - ?2), ${COUNTED} FROM ${TABLE} WHERE ${runsOver}`,
      driver,
      end,
    ],
    [`UPDATE ${TABLE} SET ${TO} = ?2, ${LENGTH} = ?2 - ${FROM} WHERE ${runsOver}`, driver, end],
  ]
}

async function change(statement: string, rows: readonly number[]): Promise<void> {
  const database = await getDB()
  await database.keep([`${statement} WHERE ${ID} IN (SELECT value FROM json_each(?1))`, JSON.stringify(rows)])
}

/** The driver's id as the table holds it. Without a driver it is the empty text, which no row has. */
const driverOr = (fallback?: Id) => String(store.getState().session.user?.id ?? fallback ?? '')

/** Milliseconds. A report that has no answer by then gets none: the session ended. */
const LONGEST_REPORT = 120_000

/** Rows on their way to the server, and until when they count as such. */
const reported = new Map<number, number>()

const isFree = (row: number) => (reported.get(row) ?? 0) < steadyTime()

function settle(rows: readonly number[]): void {
  for (const row of rows) reported.delete(row)
}

/** The midnights that lie within a period. */
function midnightsIn(period: Row): number[] {
  const midnights: number[] = []
  const end = Number(period[TO])
  for (let next = startOfDay(Number(period[FROM]), 1); next < end; next = startOfDay(next, 1))
    midnights.push(next)
  return midnights
}

const lengthOf = (periods: Row[]) => periods.reduce((sum, period) => sum + Number(period[LENGTH]), 0)

function sumUp(day: number, periods: Row[]): UncountedHours {
  const counted = lengthOf(periods.filter(period => period[COUNTED] === 1))
  const unconfirmed = periods.filter(period => period[COUNTED] === UNCONFIRMED)
  const sums = unconfirmed.map((_period, at) => lengthOf(unconfirmed.slice(0, at + 1)))
  return {
    day,
    seconds: lengthOf(periods) - counted,
    rows: periods.map(period => Number(period[ID])),
    ...(sums.length > 0 && { doubt: { counted, sums } }),
  }
}

/** Takes the periods that no other report holds, and sums them up by the day on which they lie. */
async function reserveByDay(periods: Row[]): Promise<UncountedHours[]> {
  const free = periods.filter(period => isFree(Number(period[ID])))
  for (const period of free) reported.set(Number(period[ID]), steadyTime() + LONGEST_REPORT)
  // Marked before the report leaves, because the page may end before its reply comes.
  const fresh = free.filter(period => period[COUNTED] === 0).map(period => Number(period[ID]))
  if (fresh.length > 0) await change(`UPDATE ${TABLE} SET ${COUNTED} = ${UNCONFIRMED}`, fresh)
  const dayOf = (period: Row) => startOfDay(Number(period[FROM]))
  return [...new Set(free.map(dayOf))].map(day =>
    sumUp(
      day,
      free.filter(period => dayOf(period) === day),
    ),
  )
}

/** A period that a page left open ended with that page. Run these statements before counting or opening periods. */
async function closeLeftPeriods(): Promise<Statement[]> {
  const isForeign = await isOnlineElsewhere()
  return isForeign || isBeating() ? [] : [closeAllPeriods(lastOnlineSecond())]
}

/** Whoever goes offline must get there, also when the hours cannot be had. */
async function settled<Result>(work: () => Promise<Result>, otherwise: Result): Promise<Result> {
  try {
    return await work()
  } catch (error) {
    console.error('The database of online hours failed', error)
    return otherwise
  }
}

/**
 * The periods in which drivers were online, kept on the phone. All operations belong to the driver who is signed in,
 * or else to the one named, and always settle.
 */
export const OnlineHoursStore = {
  /** Start of the latest period in Unix seconds, 0 without one. */
  getLastOnlineHoursTimestamp: (): Promise<number> =>
    settled(async () => {
      const rows = await selectQuery(
        `SELECT ${FROM} FROM ${TABLE} WHERE ${DRIVER} = ?1 ORDER BY ${FROM} DESC LIMIT 1`,
        [driverOr()],
      )
      return Number(rows?.[0]?.[FROM] ?? 0)
    }, 0),

  /** Opens a period and tells its start, or nothing when one is open already. */
  addOnlineEntry: (): Promise<number | undefined> =>
    settled(async () => {
      const driver = driverOr()
      if (!driver) return undefined
      const database = await getDB()
      const left = await closeLeftPeriods()
      const now = unixSeconds()
      const opened = database.keep(...left, openPeriod(driver, now))
      startBeat((from, to) => {
        database.keep(closePeriod(driver, from), openPeriod(driver, to)).catch(console.error)
      })
      const [row] = await opened
      await forgetEndedPages()
      return row && now
    }, undefined),

  /** Closes the open period, if there is one and the driver is online in no other page. */
  addOfflineEntry: (driverId?: Id): Promise<void> =>
    settled(async () => {
      const driver = driverOr(driverId)
      const database = await getDB()
      const isForeign = await isOnlineElsewhere()
      const isOnlineHere = isBeating()
      stopBeat()
      if (isForeign) return
      // Since the clock was set back, the last second of a page that has ended may lie in the future.
      await database.keep(closePeriod(driver, isOnlineHere ? unixSeconds() : lastOnlineSecond()))
    }, undefined),

  /**
   * Takes the time that the server does not know yet, day by day, the earliest first. Settle each day with one of the
   * two operations below.
   */
  getUncountedHours: ({ isGoingOffline, until, driverId }: HoursReport = {}): Promise<UncountedHours[]> =>
    settled(async () => {
      const driver = driverOr(driverId)
      const database = await getDB()
      const left = await closeLeftPeriods()
      // Should the time have jumped back since the question, `until` may not have come yet.
      const end = Math.min(until ?? Number.POSITIVE_INFINITY, unixSeconds())
      const selectPeriods: Statement = [
        `SELECT ${ID}, ${FROM}, ${TO}, ${LENGTH}, ${COUNTED} FROM ${TABLE}
          WHERE ${DRIVER} = ?1 AND ${TO} > 0 AND ${FROM} < ?2 ORDER BY ${FROM}`,
        driver,
        // Since the time jumped back, a period that is over may lie in the future.
        until ?? Number.MAX_SAFE_INTEGER,
      ]
      const periods = await database.run(
        ...left,
        ...(isGoingOffline ? [closePeriod(driver, end)] : dividePeriod(driver, end)),
        selectPeriods,
      )
      const cuts = periods.flatMap(midnightsIn).flatMap(midnight => dividePeriod(driver, midnight))
      return reserveByDay(cuts.length > 0 ? await database.run(...cuts, selectPeriods) : periods)
    }, []),

  /** 1 when the server has taken these hours; 0 when it has not, so that the next report holds them. */
  updateOnlineHoursIsCalculated: (isCalculated: 0 | 1, { rows }: UncountedHours): Promise<void> =>
    settled(async () => {
      if (isCalculated === 1) await change(`UPDATE ${TABLE} SET ${COUNTED} = 1`, rows)
      settle(rows)
    }, undefined),

  /** Deletes hours of a day that is over. */
  deleteOnlineHours: ({ rows }: UncountedHours): Promise<void> =>
    settled(async () => {
      await change(`DELETE FROM ${TABLE}`, rows)
      settle(rows)
    }, undefined),

  /** Whole online seconds since midnight. The table also holds earlier days that the server has not taken yet. */
  getTodayOnlineHours: (): Promise<number> =>
    settled(async () => {
      const now = unixSeconds()
      const database = await getDB()
      const [row] = await database.run(...(await closeLeftPeriods()), [
        `SELECT SUM(MAX(0, CASE ${TO} WHEN 0 THEN ?2 ELSE ${TO} END - MAX(${FROM}, ?3))) AS seconds FROM ${TABLE}
          WHERE ${DRIVER} = ?1`,
        driverOr(),
        now,
        startOfDay(now),
      ])
      return Number(row?.seconds ?? 0)
    }, 0),

  /**
   * Whole online seconds: all, or only those the server does not know, or those of periods begun before a time.
   * Others know it by its name: keep it, but build nothing on it.
   */
  getTotalOnlineHours: (onlyUncounted = false, before?: number, driverId?: Id): Promise<number> =>
    settled(async () => {
      const database = await getDB()
      const [row] = await database.run(...(await closeLeftPeriods()), [
        `SELECT SUM(CASE ${TO} WHEN 0 THEN ?2 - ${FROM} ELSE ${LENGTH} END) AS seconds FROM ${TABLE}
          WHERE ${DRIVER} = ?1 AND (?3 OR ${COUNTED} <> 1) AND (?4 OR ${FROM} < ?2)`,
        driverOr(driverId),
        before ?? unixSeconds(),
        Number(!onlyUncounted),
        Number(!before),
      ])
      return Math.trunc(Number(row?.seconds ?? 0))
    }, 0),
}
