/*
 * Checks how online time is recorded, divided into days and reported, so that each second reaches
 * the server once and under the right date. Most tests go online, move a fake clock, and then read
 * totals or look at what was sent. The early ones use the store alone: `take` hands out hours for
 * a report, and `updateOnlineHoursIsCalculated` says whether the server accepted them. The later
 * ones go through `DriverHomeApi` with a faked server. Times are local, and the hours are counted
 * in seconds.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { setSessionField, setTripField, store } from '#/core/store/store'
import { liveState } from '#/live/channel/liveState'
import { rollOverOnlineHours } from '#/live/hours/rollOverOnlineHours'
import { DriverHomeApi } from '#/net/clients/DriverHomeApi'
import { answerByPath, refused } from '#/testing/answerByPath'
import { hidePage, passTime } from '#/testing/passTime'
import { type HoursReport, OnlineHoursStore } from './OnlineHoursStore'

const {
  addOnlineEntry,
  addOfflineEntry,
  getUncountedHours,
  getTotalOnlineHours,
  updateOnlineHoursIsCalculated,
} = OnlineHoursStore

/**
 * Takes the day of the month and the time: "10T10:00:00" is ten o'clock on the 10th. Without a
 * zone it is local time, as the days of the driver are.
 */
const timeOf = (time: string) => new Date(`2026-03-${time}`).getTime()
const secondsAt = (time: string) => timeOf(time) / 1000

const at = (time: string) => passTime(timeOf(time))

/** Gets the hours to be reported, for tests that stay within one day. */
const take = async (report?: HoursReport) =>
  (await getUncountedHours(report))[0] ?? { day: 0, seconds: 0, rows: [] }

/**
 * Without an id the session has a user but no driver, as after signing out.
 */
const signIn = (id?: number) => store.dispatch(setSessionField('user', id === undefined ? {} : { id }))

/** The id of a driver who has never been online on this phone. */
const newDriver = () => Math.floor(Math.random() * 1e9)

// The database's program is large, and this may be its first use.
vi.setConfig({ testTimeout: 120_000 })

// The recorded periods are kept by driver, so a new id gives each test an empty history. The clock
// starts at ten on the 10th. `setTimeout` is not faked, so code that waits on it still goes on.
beforeEach(() => {
  localStorage.clear()
  vi.useFakeTimers({
    toFake: ['Date', 'performance', 'setInterval', 'clearInterval'],
    now: timeOf('10T10:00:00'),
  })
  hidePage()
  store.dispatch(setTripField('clockAhead', undefined))
  signIn(newDriver())
})
// An open period is closed while the fake clock still runs; with the real time it would get a
// senseless length.
afterEach(async () => {
  await addOfflineEntry()
  vi.restoreAllMocks()
  vi.useRealTimers()
})

test('on a new phone there are no online hours', async () => {
  expect(await OnlineHoursStore.getLastOnlineHoursTimestamp()).toBe(0)
  expect(await getTotalOnlineHours()).toBe(0)
  expect(store.getState().session.db_version).toBe(1)
})

// Going online twice opens one period, and the second call returns nothing. Going offline again at
// 11:00 must not stretch the period that ended at 10:45, so 2700 seconds remain.
test('online time counts until the driver first goes offline, also while he is still online', async () => {
  expect(await addOnlineEntry()).toBe(secondsAt('10T10:00:00'))
  expect(await addOnlineEntry()).toBeUndefined()
  at('10T10:30:00')
  expect(await getTotalOnlineHours()).toBe(1800)
  // The second argument ends the count at 10:20, though the driver is still online at 10:30.
  expect(await getTotalOnlineHours(false, secondsAt('10T10:20:00'))).toBe(1200)
  at('10T10:45:00')
  await addOfflineEntry()
  at('10T11:00:00')
  await addOfflineEntry()
  expect(await getTotalOnlineHours()).toBe(2700)
  expect(await OnlineHoursStore.getLastOnlineHoursTimestamp()).toBe(secondsAt('10T10:00:00'))
})

test.each([
  ['back', '10T09:40:00', undefined],
  ['back by a minute', '10T10:09:00', undefined],
  ['forward', '10T10:40:00', undefined],
  ['forward by a minute', '10T10:11:00', undefined],
  ['back after it was compared', '10T09:40:00', 0],
  ['forward after it was compared', '10T10:40:00', 0],
])(
  "the online hours stay right if the phone's clock is set %s, also after another page has ended",
  async (_, time, ahead) => {
    store.dispatch(setTripField('clockAhead', ahead))
    await addOnlineEntry()
    at('10T10:09:55')
    // Stands for a mark that another page left five seconds before the clock is set.
    localStorage.setItem('online elsewhere', String(secondsAt('10T10:09:55')))
    at('10T10:10:00')
    hidePage(false)
    // Only the date jumps here, as when someone sets the clock; no time passes. The minute after
    // it does pass, so the true online time is 600 + 60 = 660 seconds, whatever the clock shows.
    vi.setSystemTime(timeOf(time))
    vi.advanceTimersByTime(60_000)
    const hours = await take({ isGoingOffline: true })
    expect(Math.abs(hours.seconds - 660)).toBeLessThanOrEqual(1)
    expect(await getTotalOnlineHours()).toBe(hours.seconds)
  },
)

test('a driver who goes online again while his going offline is being reported goes on counting', async () => {
  hoursServer()
  await addOnlineEntry()
  at('10T10:10:00')
  // Not awaited yet: the driver must be online again before the report has ended.
  const report = DriverHomeApi.updateOnlineHrs(true)
  await addOnlineEntry()
  await report
  at('10T10:30:00')
  expect(await getTotalOnlineHours()).toBe(1800)
})

test("today's online time contains nothing of yesterday, reported or not", async () => {
  await addOnlineEntry()
  at('10T10:10:00')
  await addOfflineEntry()
  at('10T23:50:00')
  await addOnlineEntry()
  at('11T00:05:00')
  // Ten minutes in the morning and fifteen around midnight make 1500 seconds, of which the last
  // five minutes belong to today.
  expect(await getTotalOnlineHours()).toBe(1500)
  expect(await OnlineHoursStore.getTodayOnlineHours()).toBe(300)
})

test('a live link that breaks in its first second leaves no period open', async () => {
  await addOnlineEntry()
  await addOfflineEntry()
  at('10T12:00:00')
  expect(await getTotalOnlineHours()).toBe(0)
  // A start time comes back only if no period was open, so the first one was really closed.
  expect(await addOnlineEntry()).toBe(secondsAt('10T12:00:00'))
})

test('a report settles only its own hours, also if the driver is online again before the server answers', async () => {
  await addOnlineEntry()
  at('10T10:30:00')
  const hours = await take({ isGoingOffline: true })
  expect(hours.seconds).toBe(1800)
  at('10T10:31:00')
  await addOnlineEntry()
  at('10T10:40:00')
  // Settles the 1800 seconds taken above, though nine more minutes have passed since 10:31. Those
  // stay unreported, as the 540 shows; the total of 2340 contains both.
  await updateOnlineHoursIsCalculated(1, hours)
  expect(await getTotalOnlineHours(true)).toBe(540)
  expect(await getTotalOnlineHours()).toBe(2340)
  at('10T11:31:00')
  expect((await take()).seconds).toBe(3600)
})

test('two reports at the same time do not contain the same hours, and refused hours are reported again', async () => {
  await addOnlineEntry()
  at('10T11:00:00')
  // Whichever call comes first takes the whole hour, and the other finds nothing left.
  const [first, second] = await Promise.all([take(), take()])
  expect([first.seconds, second.seconds]).toEqual([3600, 0])
  // The 0 marks the report as refused. Its hour is free again and goes out with the ten seconds
  // since.
  await updateOnlineHoursIsCalculated(0, first)
  at('10T11:00:10')
  expect((await take()).seconds).toBe(3610)
})

test('hours belong to the driver who was online, also after his session has ended', async () => {
  const [first, second] = [newDriver(), newDriver()]
  signIn(first)
  await addOnlineEntry()
  at('10T10:10:00')
  signIn(undefined)
  // Nobody is signed in any more, so the driver's id must be passed, or his period could not be
  // found.
  await addOfflineEntry(first)
  at('10T10:20:00')
  expect(await getTotalOnlineHours(false, undefined, first)).toBe(600)
  expect(await addOnlineEntry()).toBeUndefined()
  signIn(second)
  await addOnlineEntry()
  at('10T10:25:00')
  await updateOnlineHoursIsCalculated(1, await take())
  signIn(first)
  // Settling the second driver's hours must leave the first one's ten minutes unreported.
  expect(await getTotalOnlineHours(true)).toBe(600)
})

/**
 * Fakes the server's answer to reports and forgets earlier requests. The function it returns lists
 * the reports sent since then, as date and seconds.
 */
function hoursServer(answer: object = {}) {
  const { sent } = answerByPath({ update_hours: answer })
  vi.mocked(window.fetch).mockClear()
  return () => sent('update_hours').map(({ date, hours }) => `${date} ${hours}`)
}

test.each([
  ['he goes offline', '12T00:10:00', () => DriverHomeApi.updateOnlineHrs(true), '2026-03-12 600', 600],
  ['the next day ends', '13T00:02:00', rollOverOnlineHours, '2026-03-12 86400', 120],
])(
  'hours that the server refused are sent again under their own dates when %s',
  async (_, time, report, lastDay, today) => {
    // From ten o'clock to midnight are 14 hours, or 50400 seconds; the 11th is a full day of
    // 86400.
    const days = ['2026-03-10 50400', '2026-03-11 86400']
    let told = hoursServer(refused(1))
    liveState.onlineHoursStamp = (await addOnlineEntry()) ?? 0
    await rollOverOnlineHours()
    // The day has not ended yet, so there is nothing to roll over.
    expect(told()).toEqual([])
    // For a whole day no position has come, so midnight went unnoticed.
    at('12T00:00:30')
    await rollOverOnlineHours()
    expect(told()).toEqual(days)

    told = hoursServer()
    at(time)
    await report()
    // Asks once more for everything before the 12th. Those days are settled by now, so the list
    // below must not contain them twice.
    await DriverHomeApi.reportOnlineHours({ until: secondsAt('12T00:00:00') })
    expect(told()).toEqual([...days, lastDay])
    // Accepted days no longer count, which leaves the time since the last midnight: 600 or 120
    // seconds.
    expect(await getTotalOnlineHours()).toBe(today)
  },
)

test('if midnight went unnoticed, the hours are divided between the two days when the driver goes offline', async () => {
  const told = hoursServer()
  await addOnlineEntry()
  at('11T00:05:00')
  // Both calls meet the same unreported hours, yet each day may go out only once.
  await Promise.all([DriverHomeApi.updateOnlineHrs(true), DriverHomeApi.updateOnlineHrs(true)])
  expect(told()).toEqual(['2026-03-10 50400', '2026-03-11 300'])
})

const HOUR = 3_600_000

// On the server it is an hour earlier. The phone's 00:50 is still 23:50 on the 10th, so no day has
// ended. From 23:10 to midnight are 3000 seconds, and 1200 more follow until 00:20.
test("if the phone's clock is ahead, hours are still booked on the server's days", async () => {
  const told = hoursServer()
  store.dispatch(setTripField('clockAhead', HOUR))
  at('11T00:10:00')
  liveState.onlineHoursStamp = (await addOnlineEntry()) ?? 0
  at('11T00:50:00')
  await rollOverOnlineHours()
  expect(told()).toEqual([])
  at('11T01:20:00')
  await DriverHomeApi.updateOnlineHrs(true)
  expect(told()).toEqual(['2026-03-10 3000', '2026-03-11 1200'])
})

test.each([
  ['ahead', HOUR, 0],
  ['behind', -HOUR, 0],
  ['ahead', HOUR, 30],
  ['behind', -HOUR, 30],
])(
  "no hours are lost or added when the phone's clock proves %s by %i, %i minutes before the end",
  async (_, by, rest) => {
    const told = hoursServer()
    await addOnlineEntry()
    at('10T10:20:00')
    // The difference becomes known in the middle of a period. If it shifted only one end, an hour
    // would appear or vanish; the report must hold 1200 or 3000 seconds.
    store.dispatch(setTripField('clockAhead', by))
    at(`10T10:${20 + rest}:00`)
    await DriverHomeApi.updateOnlineHrs(true)
    expect(told()).toEqual([`2026-03-10 ${(20 + rest) * 60}`])
  },
)

/**
 * Two of these look alike to the phone: in both the call fails, but only with a lost reply has the
 * server booked the hours.
 */
type Fate = 'answered' | 'reply lost' | 'never came'

// After a failed call, what the server has booked decides what is still owed. In the last row the
// 5000 seconds come from another phone and must not pass for the report that never came: 5000 + 2
// * 600 = 6200.
test.each<[fates: Fate[], fromAnotherPhone: number]>([
  [['reply lost', 'answered'], 0],
  [['answered', 'reply lost', 'reply lost', 'answered'], 0],
  [['reply lost', 'never came', 'answered'], 0],
  [['never came', 'answered'], 5000],
])(
  'the server counts each second once when the reports fare like this: %j',
  async (fates, fromAnotherPhone) => {
    let booked = fromAnotherPhone
    let fate: Fate
    const server = answerByPath({
      earning: () => ({ online_hours: booked }),
      update_hours() {
        // Books the hours of the latest report before the call may fail, as a server does whose
        // reply gets lost.
        if (fate !== 'never came') booked += server.sent('update_hours').at(-1).hours
        if (fate !== 'answered') throw new TypeError('Failed to fetch')
        return {}
      },
    })
    await addOnlineEntry()
    for (const [index, next] of fates.entries()) {
      fate = next
      // The reports are ten minutes apart, so each adds 600 seconds of online time.
      at(`10T10:${index + 1}0:00`)
      await DriverHomeApi.updateOnlineHrs(false)
    }
    expect(booked).toBe(fromAnotherPhone + 600 * fates.length)
    expect(await getTotalOnlineHours(true)).toBe(0)
    // The question to the server covers the whole day, from its first second to its last.
    expect(server.asked('earning')[0]).toMatchObject({
      start_date: String(secondsAt('10T00:00:00')),
      end_date: String(secondsAt('10T23:59:59')),
    })
  },
)
