/*
 * Checks what the service worker does for a phone with a poor line: it starts the application
 * without a network, and it fetches the files of the build ahead, even when the line flickers or
 * falls silent. Requests are told apart by whether the worker sent them, and untilHeld marks the
 * point from which the phone can do without the network. A start that shows a request is judged by
 * the count of silent starts, which must come back to 0.
 */
import type { Route } from 'playwright'
import { heldFiles, silentStarts, untilHeld } from './buildSteps'
import { expect, journey } from './journey'
import { driveUnseen, expectWholeRoad, setOutWithRider, useOwnPositions } from './phoneSteps'
import { button, closeApplication, expectTold, notice, openFirstTime } from './steps'
import { popup, shortTrip, startWork } from './taxiSteps'
import { retryWhenCutOff } from './workSteps'

journey.override('serviceWorkers', 'allow')

journey(
  'a start in flight mode leads to the running trip, which keeps all its kilometres; an alarm is sent when the mode ends',
  async ({ page, phone, desk }) => {
    await useOwnPositions(phone)
    const answeredByWorker: string[] = []
    page.on('response', response => response.fromServiceWorker() && answeredByWorker.push(response.url()))
    await setOutWithRider(page, desk)
    await untilHeld(page)
    const held = await heldFiles(page)
    expect(held.filter(file => file.startsWith('/CountryFlags/')).length).toBeLessThan(3)
    expect(held.filter(file => /^\/assets\/(ru-|inter-greek)/.test(file))).toEqual([])

    await closeApplication(page)
    await driveUnseen(page)
    await phone.setOffline(true)
    // The line above does not cut off the service worker.
    await phone.route('**', route => (route.request().serviceWorker() ? route.abort() : route.fallback()))
    // With the network off and the worker's own requests aborted, the page can come only from what
    // the phone already holds.
    await page.goto('/')
    await expect(button(page, 'COMPLETE')).toBeVisible()
    await button(page, 'SOS').click()
    await expectTold(page, /^Your alarm waits for a connection/)

    await phone.unrouteAll()
    await phone.setOffline(false)
    await expect(notice(page, /Alarm sent/)).toBeAttached()
    await retryWhenCutOff(page)
    await expectWholeRoad(page)

    await page.goto('/desk')
    expect(answeredByWorker).toContainEqual(expect.stringContaining('/assets/OnTrip'))
    // The visit to the desk gives this check something to catch: answers from /api and /desk must
    // not come from the worker.
    expect(answeredByWorker.filter(address => /\/(api|desk)\b/.test(address))).toEqual([])
  },
)

journey('a start with a request counts as a good start of the build', async ({ page, desk }) => {
  await startWork(page, desk)
  await expect.poll(() => silentStarts(page)).toBe(0)
  await desk.do('request', shortTrip)
  await expect(popup(page)).toBeVisible()
  await page.reload()
  await expect(popup(page)).toBeVisible()
  await expect.poll(() => silentStarts(page)).toBe(0)
})

journey('a phone whose network comes and goes loads each file of the build once', async ({ page, phone }) => {
  const asked: string[] = []
  phone.on('request', request => request.serviceWorker() && asked.push(request.url()))
  await openFirstTime(page)
  await expect.poll(() => asked.length).toBeGreaterThan(50)
  // The events are made up while the loading is under way. If each of them began it anew, many
  // files would be asked for twice.
  await page.evaluate(() => {
    for (let count = 0; count < 5; count++) dispatchEvent(new Event('online'))
  })
  await untilHeld(page)
  // The first files may be asked for by the page, too.
  expect(asked.length - new Set(asked).size).toBeLessThan(20)
})

journey(
  'a phone whose line falls silent while it loads the build soon has all of it',
  async ({ page, phone }) => {
    let asked = 0
    let silent = 0
    let isPatient = true
    const waiting: Route[] = []
    // The worker's first 50 requests pass. Later ones are kept in waiting while isPatient holds;
    // after that three are left hanging, and from the fourth on they pass.
    await phone.route(/\/assets\//, route => {
      if (!route.request().serviceWorker() || ++asked <= 50) return route.fallback()
      if (isPatient) return void waiting.push(route)
      // As many files as are loaded at a time get neither an answer nor an error.
      return ++silent > 3 ? route.fallback() : undefined
    })
    await openFirstTime(page)
    await expect.poll(() => waiting.length).toBeGreaterThan(0)
    // Cuts time limits that the worker sets from now on to a fifteenth, so 15 s become 1 s.
    // Requests already waiting keep their long limit, so they are let through below instead of
    // being left silent.
    await phone.serviceWorkers()[0]?.evaluate(() => {
      const { timeout } = AbortSignal
      AbortSignal.timeout = limit => timeout.call(AbortSignal, limit / 15)
    })
    isPatient = false
    for (const route of waiting) await route.fallback()
    await untilHeld(page)
    // A fourth request proves that the loading went on past the three that got no answer.
    expect(silent).toBeGreaterThan(3)
  },
)
