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
  startOfDay,
  startOnlineBeat,
  stopOnlineBeat,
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

// A driver's online time must not be lost when the page ends, so it is kept in a database on the phone. The server may
// count a report though its reply is lost. Then the server's total for that day tells what is still to be sent.

/** Online time of one day that is to be reported. Until the report is settled, no other report contains these seconds. */
export type UncountedHours = {
  /** Midnight at the start of the day, in Unix seconds. */
  day: number
  seconds: number
  /** The table's rows that make up these seconds. */
  rows: readonly number[]
  /**
   * Set if an earlier report with some of these seconds was never confirmed. The server may have counted them all the
   * same.
   */
  doubt?: {
    /** The seconds of this day that the server has confirmed. */
    counted: number
    /**
     * How many more the server may have counted: the length of the first unconfirmed period, of the first two, and so on.
     */
    sums: number[]
  }
}

export type HoursReport = {
  /** If true, the driver's online time ends here. Otherwise it goes on in a new period, for the next report. */
  isGoingOffline?: boolean
  /** If given, only the time before this Unix second is reported. */
  until?: number
  /** The driver whose hours are meant, if nobody is signed in any more. */
  driverId?: Id
}

/** Marks a period that was part of a report, but that the server has not confirmed. */
const UNCONFIRMED = 2

const columns = [DRIVER, FROM, TO, LENGTH, COUNTED].join(', ')

const openPeriod = (driver: string, start: number): Statement => [
  `INSERT INTO ${TABLE} (${columns}) SELECT ?1, ?2, 0, 0, 0
    WHERE NOT EXISTS (SELECT 1 FROM ${TABLE} WHERE ${DRIVER} = ?1 AND ${TO} = 0)
    RETURNING ${FROM}`,
  driver,
  start,
]

/** Even if the clock was set back meanwhile, a period must not end before its start. */
const ended = `${TO} = MAX(${FROM}, ?1), ${LENGTH} = MAX(${FROM}, ?1) - ${FROM}`

const closePeriod = (driver: string, end: number): Statement => [
  `UPDATE ${TABLE} SET ${ended} WHERE ${TO} = 0 AND ${DRIVER} = ?2`,
  end,
  driver,
]

const closeAllPeriods = (end: number): Statement => [`UPDATE ${TABLE} SET ${ended} WHERE ${TO} = 0`, end]

/** Cuts a period in two at this second, if it goes on beyond it. */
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

/**
 * The id of the signed-in driver, or else `fallback`, as the table has it. With neither it is an empty text, which
 * matches no row.
 */
const driverOr = (fallback?: Id) => String(store.getState().session.user?.id ?? fallback ?? '')

/** Milliseconds after which a report counts as never answered, as when the session has ended meanwhile. */
const LONGEST_REPORT = 120_000

/** The rows that are just being reported, each with the `steadyTime` until which no other report may contain it. */
const reported = new Map<number, number>()

const isFree = (row: number) => (reported.get(row) ?? 0) < steadyTime()

function settle(rows: readonly number[]): void {
  for (const row of rows) reported.delete(row)
}

/** The midnights at which a period must be divided, because hours are booked by day. */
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

/** Reserves the periods that are in no other report, and sums them up for each day. */
async function reserveByDay(periods: Row[]): Promise<UncountedHours[]> {
  const free = periods.filter(period => isFree(Number(period[ID])))
  for (const period of free) reported.set(Number(period[ID]), steadyTime() + LONGEST_REPORT)
  // Mark the periods before the report is sent, because the page may end before the reply comes.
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

/**
 * Gives the statements that close the periods left open by a page that has ended, at the last second of that page. Run
 * them before counting or opening periods.
 */
async function closeLeftPeriods(): Promise<Statement[]> {
  const isForeign = await isOnlineElsewhere()
  return isForeign || isBeating() ? [] : [closeAllPeriods(lastOnlineSecond())]
}

/** If the database fails, returns `otherwise` and does not reject. Going offline must never fail because of the hours. */
async function neverReject<Result>(work: () => Promise<Result>, otherwise: Result): Promise<Result> {
  try {
    return await work()
  } catch (error) {
    console.error('The database of online hours failed', error)
    return otherwise
  }
}

/**
 * The online time of drivers, kept on the phone as periods. All operations concern the driver who is signed in, or else
 * the given one. They never reject.
 */
export const OnlineHoursStore = {
  /** The start of the latest period in Unix seconds; 0 if there is none. */
  getLastOnlineHoursTimestamp: (): Promise<number> =>
    neverReject(async () => {
      const rows = await selectQuery(
        `SELECT ${FROM} FROM ${TABLE} WHERE ${DRIVER} = ?1 ORDER BY ${FROM} DESC LIMIT 1`,
        [driverOr()],
      )
      return Number(rows?.[0]?.[FROM] ?? 0)
    }, 0),

  /** Begins a period and returns its start. `undefined` if one is open already. */
  addOnlineEntry: (): Promise<number | undefined> =>
    neverReject(async () => {
      const driver = driverOr()
      if (!driver) return undefined
      const database = await getDB()
      const left = await closeLeftPeriods()
      const now = unixSeconds()
      const opened = database.keep(...left, openPeriod(driver, now))
      startOnlineBeat((from, to) => {
        database.keep(closePeriod(driver, from), openPeriod(driver, to)).catch(console.error)
      })
      const [row] = await opened
      await forgetEndedPages()
      return row && now
    }, undefined),

  /** Ends the open period, unless the driver is still online in another page. */
  addOfflineEntry: (driverId?: Id): Promise<void> =>
    neverReject(async () => {
      const driver = driverOr(driverId)
      const database = await getDB()
      const isForeign = await isOnlineElsewhere()
      const isOnlineHere = isBeating()
      stopOnlineBeat()
      if (isForeign) return
      // If the driver was not online in this page, only the last recorded second is known. Do not use it otherwise:
      // after the clock was set back, it may lie in the future.
      await database.keep(closePeriod(driver, isOnlineHere ? unixSeconds() : lastOnlineSecond()))
    }, undefined),

  /**
   * Gets the online time that is still to be reported, one entry per day, the earliest first. The caller must settle each
   * entry with one of the two operations below.
   */
  getUncountedHours: ({ isGoingOffline, until, driverId }: HoursReport = {}): Promise<UncountedHours[]> =>
    neverReject(async () => {
      const driver = driverOr(driverId)
      const database = await getDB()
      const left = await closeLeftPeriods()
      // If the clock was set back since the caller chose `until`, that moment may still lie ahead.
      const end = Math.min(until ?? Number.POSITIVE_INFINITY, unixSeconds())
      const selectPeriods: Statement = [
        `SELECT ${ID}, ${FROM}, ${TO}, ${LENGTH}, ${COUNTED} FROM ${TABLE}
          WHERE ${DRIVER} = ?1 AND ${TO} > 0 AND ${FROM} < ?2 ORDER BY ${FROM}`,
        driver,
        // Without `until` there is no limit: after the clock was set back, a period that is over may lie in the future.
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

  /** Settles reported hours. 1: the server has counted them. 0: it has not, so the next report contains them again. */
  updateOnlineHoursIsCalculated: (isCalculated: 0 | 1, { rows }: UncountedHours): Promise<void> =>
    neverReject(async () => {
      if (isCalculated === 1) await change(`UPDATE ${TABLE} SET ${COUNTED} = 1`, rows)
      settle(rows)
    }, undefined),

  /** Settles reported hours of a past day by deleting them, because only today's are still needed. */
  deleteOnlineHours: ({ rows }: UncountedHours): Promise<void> =>
    neverReject(async () => {
      await change(`DELETE FROM ${TABLE}`, rows)
      settle(rows)
    }, undefined),

  /** The seconds online since midnight. The table may also have earlier days, which the server has not counted yet. */
  getTodayOnlineHours: (): Promise<number> =>
    neverReject(async () => {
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
   * The seconds online in all periods on the phone. With `onlyUncounted`, only those that the server has not confirmed;
   * with `before`, only periods that began before that time. Nothing here uses it. Others may know it by this name, so
   * keep it, but do not build on it.
   */
  getTotalOnlineHours: (onlyUncounted = false, before?: number, driverId?: Id): Promise<number> =>
    neverReject(async () => {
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
