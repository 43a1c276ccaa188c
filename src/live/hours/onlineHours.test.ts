import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { noteNames } from '#/platform/siteNotes'
import { hidePage, passTime } from '#/testing/passTime'
import { waitFor } from '#/testing/waitFor'
import { openTestPage } from '../../../phone/testing/openTestPage'

const HEAD = `<script>
  for (const name of ['Date', 'performance', 'setInterval', 'clearInterval', 'fetch']) window[name] = parent[name]
  Object.defineProperty(document, 'hidden', { get: () => parent.document.hidden })
  addEventListener('pagehide', event => parent.hasCrashed && event.stopImmediatePropagation())
</script>`

const driver = Math.floor(Math.random() * 1e9)
const reports: { hours: number; date: string }[] = []
const told = () => reports.splice(0)

async function openPage() {
  const address = new URL('../../testing/hoursTestPage.ts', import.meta.url).href
  const { module, close } = await openTestPage<typeof import('#/testing/hoursTestPage')>(address, HEAD)
  module.signIn(driver)
  return { ...module, close }
}

let page: Awaited<ReturnType<typeof openPage>>

function endPage({ hasCrashed = false } = {}): void {
  Object.assign(window, { hasCrashed })
  page.close()
  vi.clearAllTimers()
}

const at = (time: string) => passTime(new Date(`2026-03-${time}`).getTime())

/**
 * Waits until the page has settled the days before, and has opened a period for the new one. If the time jumped earlier,
 * the page would take its database for lost.
 */
async function newDay(): Promise<void> {
  const { getTotalOnlineHours } = page.OnlineHoursStore
  await waitFor(async () => expect(await getTotalOnlineHours()).toBeLessThan(60))
  await getTotalOnlineHours()
}

// The program of the database is large, and it may have to be loaded first.
vi.setConfig({ testTimeout: 120_000 })

beforeEach(async () => {
  localStorage.clear()
  vi.useFakeTimers({
    toFake: ['Date', 'performance', 'setInterval', 'clearInterval'],
    now: new Date('2026-03-10T08:00:00'),
  })
  hidePage()
  vi.spyOn(window, 'fetch').mockImplementation(async (address, init) => {
    if (String(address).includes('update_hours')) {
      const { hours, date } = JSON.parse(String(init?.body))
      reports.push({ hours, date })
    }
    return new Response('{"status":1}')
  })
  page = await openPage()
})
afterEach(() => {
  endPage()
  vi.restoreAllMocks()
  vi.useRealTimers()
})

function seconds(time: string): number {
  const [hours = 0, minutes = 0, rest = 0] = time.split(':').map(Number)
  return hours * 3600 + minutes * 60 + rest
}

test('the reported hours of a long day are right to the second', async () => {
  await page.connect()
  at('10T10:15:30')
  await page.disconnect()
  at('10T10:16:05')
  await page.connect()
  // The driver reloads the page.
  at('10T11:00:00')
  endPage()
  at('10T11:00:02')
  page = await openPage()
  await page.connect()
  // The browser crashes, and the driver needs a while to notice.
  at('10T13:20:10')
  endPage({ hasCrashed: true })
  at('10T13:25:00')
  page = await openPage()
  await page.connect()
  // The phone sleeps for an hour. Only when it wakes does it notice that the link has broken.
  at('10T15:00:00')
  vi.setSystemTime(new Date('2026-03-10T16:00:00'))
  await page.disconnect()
  at('10T16:00:05')
  await page.connect()
  at('10T18:00:00')
  await page.goOffline()
  const day = ['2:15:30', '0:43:55', '2:20:08', '1:35:00', '1:59:55'].map(seconds)
  expect(told()).toEqual([{ hours: day.reduce((sum, each) => sum + each), date: '2026-03-10' }])

  at('10T22:30:15')
  await page.connect()
  at('11T00:00:04')
  // The second position comes while the day is still being reported because of the first one.
  await Promise.all([page.fix(), page.fix()])
  await newDay()
  expect(told()).toEqual([{ hours: seconds('1:29:45'), date: '2026-03-10' }])
  at('11T02:00:00')
  await page.goOffline()
  expect(told()).toEqual([{ hours: seconds('2:00:00'), date: '2026-03-11' }])

  at('11T23:00:00')
  await page.connect()
  at('11T23:50:00')
  await page.disconnect()
  at('12T00:10:00')
  await page.reconnect()
  await newDay()
  expect(told()).toEqual([{ hours: seconds('0:50:00'), date: '2026-03-11' }])
  at('12T01:00:00')
  await page.goOffline()
  expect(told()).toEqual([{ hours: seconds('0:50:00'), date: '2026-03-12' }])
})

test('a second page neither stops the count of the first one nor counts the same hours again', async () => {
  await page.connect()
  at('10T09:00:00')
  const second = await openPage()
  await second.connect()
  at('10T10:00:00')
  await second.disconnect()
  second.close()
  at('10T11:00:00')
  await page.goOffline()
  expect(told()).toEqual([{ hours: seconds('3:00:00'), date: '2026-03-10' }])
})

test('a page that the phone has frozen for good does not go on counting', async () => {
  await page.connect()
  at('10T09:00:00')
  vi.clearAllTimers()
  at('10T10:00:00')
  const second = await openPage()
  await second.connect()
  at('10T11:00:00')
  await second.disconnect()
  at('10T12:00:00')
  await second.goOffline()
  expect(told()).toEqual([{ hours: seconds('2:00:00'), date: '2026-03-10' }])
  second.close()
})

test('no hours are added if the clock is set back, even if the page ends before and after that', async () => {
  await page.connect()
  at('10T09:00:00')
  endPage()
  vi.setSystemTime(new Date('2026-03-10T08:30:00'))
  page = await openPage()
  await page.connect()
  // The last seconds of the page before are now in the future.
  await waitFor(() => expect(noteNames().filter(name => name.startsWith('online '))).toHaveLength(1))
  at('10T08:40:00')
  endPage()
  at('10T08:40:10')
  page = await openPage()
  await page.connect()
  at('10T08:50:10')
  await page.goOffline()
  expect(told()).toEqual([{ hours: seconds('1:20:00'), date: '2026-03-10' }])
})
