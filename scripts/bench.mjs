// Builds the application and measures how soon a driver can use it, compared with an empty page of the same libraries.
// Each start stays on the splash for a fixed time, whatever the machine. "npm run bench -- line drive" runs only the
// named measurements. "npm run bench -- short" runs all of them once and quickly, which only shows that they work.
import { cpSync, existsSync, mkdtempSync, rmSync } from 'node:fs'
import { availableParallelism, loadavg, tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium } from 'playwright'
import { build, preview } from 'vite'
import { measureBattery } from './benchBattery.mjs'
import { measureDrive } from './benchDrive.mjs'
import { measureMenu } from './benchMenu.mjs'
import { measurePopups } from './benchPopups.mjs'
import { findChromium, quickChromium } from './chromium.mjs'
import './sampleEdition.mjs'
import { giveFinger } from './taps.mjs'

/** @import { Page } from 'playwright' */
/** @import { DriverRow } from '../backend/desk/driverRows' */
/** @import { LogEntry } from '../backend/core/WorldLog' */

const wanted = process.argv.slice(2).filter(word => word !== 'short')
const isShort = process.argv.includes('short')
const RUNS = isShort ? 1 : 9
/** Milliseconds after which a measurement is given up. */
const LONGEST = 10 * 60_000

/** @param {number[]} times */
const median = times =>
  times.toSorted((one, other) => one - other)[Math.floor(times.length / 2)] ?? Number.NaN

const folder = mkdtempSync(join(tmpdir(), 'bench-'))

/** @param {'starts' | 'line' | 'link' | 'popups' | 'menu' | 'drive' | 'battery'} measure */
const isWanted = measure => wanted.length === 0 || wanted.includes(measure)

/** @type {string[]} The files that the browser has requested from the server. */
const askedFiles = []

/**
 * @param {string} name
 * @param {string} input
 */
async function buildPage(name, input) {
  const outDir = join(folder, name)
  await build({ logLevel: 'warn', build: { outDir, emptyOutDir: true, rolldownOptions: { input } } })
  return outDir
}

/**
 * Serves a page with a back end of its own.
 * @param {string} outDir
 */
async function serve(outDir) {
  const server = await preview({ logLevel: 'error', build: { outDir } })
  server.httpServer.prependListener('request', ({ method, url = '' }) => {
    const [path = ''] = url.split('?')
    // The browser asks for a new service worker by itself, and no start waits for that.
    if (method === 'GET' && path !== '/serviceWorker.js' && existsSync(join(outDir, path)))
      askedFiles.push(path)
  })
  return server.resolvedUrls?.local[0] ?? ''
}

const files = await buildPage('application', 'index.html')
// The broker only accepts pages from the application's own address, so the listener is served with it.
if (isWanted('popups'))
  cpSync(await buildPage('listener', 'scripts/listener/index.html'), files, { recursive: true, force: false })
const application = await serve(files)
const emptyPage = isWanted('starts')
  ? `${await serve(await buildPage('empty', 'scripts/emptyPage/index.html'))}scripts/emptyPage/index.html`
  : ''

/** Runs in the page: marks the time at which the first of these elements can be touched. */
function followScreen() {
  const signs = '[aria-label="SIGN IN"], [aria-label="Offline"], [aria-label="Empty"]'
  /** @param {Element} element */
  const isTouchable = element => {
    const { x, y, width, height } = element.getBoundingClientRect()
    return element.contains(document.elementFromPoint(x + width / 2, y + height / 2))
  }
  const look = () => {
    const sign = document.querySelector(signs)
    if (sign && isTouchable(sign)) performance.mark('usable')
    else requestAnimationFrame(look)
  }
  look()
}

/**
 * Milliseconds from the start of the page until something shows, and until it can be used.
 * @param {Page} page
 * @param {string} address
 */
async function timesOf(page, address) {
  await page.goto(address)
  await page.waitForFunction(() => performance.getEntriesByName('usable').length > 0)
  return page.evaluate(() => {
    /** @param {string} name */
    const timeOf = name => performance.getEntriesByName(name)[0]?.startTime ?? Number.NaN
    return { shown: timeOf('first-contentful-paint'), usable: timeOf('usable') }
  })
}

/**
 * Measures both pages by turns, so that other work of the machine slows down both.
 * @param {string} name
 * @param {Page} page
 */
async function compare(name, page) {
  const starts = []
  for (let run = 0; run < RUNS; run++)
    starts.push({
      own: await timesOf(page, application),
      empty: await timesOf(page, emptyPage),
    })
  const splash = median(starts.map(({ own }) => own.shown))
  const usable = median(starts.map(({ own }) => own.usable))
  const least = median(starts.map(({ empty }) => empty.usable))
  console.log(
    `${name}: ${usable.toFixed()} ms, its splash ${splash.toFixed()} ms (an empty page: ${least.toFixed()} ms)`,
  )
}

const OPEN_LINE = { offline: false, latency: 0, downloadThroughput: -1, uploadThroughput: -1 }
/** 1.6 Mbit/s. */
const SLOW_LINE = { offline: false, latency: 150, downloadThroughput: 200_000, uploadThroughput: 93_750 }

/**
 * Slows the page's processor down four times.
 * @param {Page} page
 */
async function slowDown(page) {
  const session = await page.context().newCDPSession(page)
  await session.send('Network.enable')
  await session.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  return {
    /** @param {typeof OPEN_LINE} line */
    takeLine: line => session.send('Network.emulateNetworkConditions', line),
    async end() {
      await session.send('Network.emulateNetworkConditions', OPEN_LINE)
      await session.send('Emulation.setCPUThrottlingRate', { rate: 1 })
      await session.detach()
    },
  }
}

/**
 * Milliseconds from the start of the page until something shows, on a slow phone and a slow line.
 * @param {Page} page
 */
async function timeOfPaint(page) {
  const { takeLine, end } = await slowDown(page)
  await takeLine(SLOW_LINE)
  await page.goto(application, { waitUntil: 'commit' })
  const time = await page.waitForFunction(
    () => performance.getEntriesByName('first-contentful-paint')[0]?.startTime,
  )
  await end()
  return (await time.jsonValue()) ?? Number.NaN
}

/**
 * Measures how long a driver looks at an empty screen.
 * @param {Page} page
 */
async function measureFirstPaint(page) {
  const first = []
  for (let run = 0; run < RUNS; run++) {
    const phone = await newPhone('main')
    first.push(await timeOfPaint(await phone.newPage()))
    await phone.close()
  }
  // After this start the phone has stored the page.
  await page.goto(application)
  await page.evaluate(() => navigator.serviceWorker.ready)
  const later = []
  for (let run = 0; run < RUNS; run++) later.push(await timeOfPaint(page))
  console.log(
    `First paint, processor slowed four times and on a slow line: ${median(first).toFixed()} ms at the first start ` +
      `(at most 1000), ${median(later).toFixed()} ms at a later one (at most 600)`,
  )
}

/**
 * Measures later starts on a slow phone, by turns with a fast and a slow connection.
 * @param {string} name
 * @param {Page} page
 */
async function compareLines(name, page) {
  // The service worker has loaded everything ahead when it has requested nothing for eight seconds.
  for (let asked = -1; asked < askedFiles.length; await page.waitForTimeout(8000)) asked = askedFiles.length
  const { takeLine, end } = await slowDown(page)
  /** @param {typeof OPEN_LINE} line */
  const timeOn = async line => {
    await takeLine(line)
    return (await timesOf(page, application)).usable
  }
  askedFiles.length = 0
  const starts = []
  for (let run = 0; run < RUNS; run++)
    starts.push({ slow: await timeOn(SLOW_LINE), open: await timeOn(OPEN_LINE) })
  await end()
  const [slow, open] = [median(starts.map(start => start.slow)), median(starts.map(start => start.open))]
  console.log(
    `${name}, processor slowed four times: ${slow.toFixed()} ms on a slow line, ${open.toFixed()} ms on an open one: ` +
      `${(slow / open).toFixed(2)} times (at most 1.2). Files asked of the network: ${askedFiles.join(' ') || 'none'}`,
  )
}

/** @param {Page} page */
async function openFirstTime(page) {
  await page.goto(application)
  await page.getByRole('alertdialog').getByRole('button', { name: 'OKAY' }).click()
}

/** @param {Page} page */
async function goOnline(page) {
  /** @param {string} name */
  const press = name => page.getByRole('button', { name, exact: true }).click()
  /** @type {DriverRow[]} */
  const drivers = await (await page.request.get(`${application}desk/drivers`)).json()
  const driver = drivers.find(({ state }) => state === 'ready')
  await page.goto(application)
  await press('SIGN IN')
  await page.getByLabel('Mobile Number').fill(driver?.phone_number ?? '')
  await press('CONTINUE')
  const password = page.getByLabel('Password', { exact: true })
  await password.waitFor()
  await page.getByRole('dialog').waitFor({ state: 'hidden' })
  await password.fill(driver?.password ?? '')
  await password.press('Enter')
  for (const name of ['Select services to start', 'Click go online to begin'])
    await page.getByRole('dialog', { name }).getByRole('button').click()
  await press('GO ONLINE')
  await page.getByRole('button', { name: 'Offline' }).waitFor()
}

/**
 * When each report of a position reached the broker. The keys are the times that the reports contain.
 * @param {Page} page
 */
async function timesOfReports(page) {
  /** @type {LogEntry[]} */
  const entries = await (await page.request.get(`${application}desk/log`)).json()
  const reports = entries.filter(({ details }) => Object(details).topic?.endsWith('driver_location'))
  return new Map(reports.map(({ time, details }) => [Number(Object(details).time), time]))
}

/** Runs in the page: records when it sends each report, with the time that the report contains. */
function followReports() {
  /** @type {[report: number, time: number][]} */
  const sent = []
  Object.assign(window, { sent })
  const { send } = WebSocket.prototype
  WebSocket.prototype.send = function (message) {
    const text = ArrayBuffer.isView(message) ? new TextDecoder().decode(message) : ''
    const [, report] = /driver_location.*"time":(\d+)/.exec(text) ?? []
    if (report) sent.push([Number(report), Date.now()])
    send.call(this, message)
  }
}

/** @param {Page} page */
async function measureLink(page) {
  await page.addInitScript(followReports)
  await page.goto(application)
  /** @type {[report: number, time: number][]} */
  let sent = []
  while (sent.length < RUNS) {
    await page.waitForTimeout(1000)
    sent = await page.evaluate('sent')
  }
  await page.waitForTimeout(1000)
  const heard = await timesOfReports(page)
  const delays = sent.map(([report, time]) => (heard.get(report) ?? Number.NaN) - time)
  console.log(`From the phone's report of a position until the broker has it: ${median(delays)} ms`)
}

/**
 * @param {string} world the name of this phone's own platform at the local back end
 * @param {import('playwright').Browser} [on]
 */
async function newPhone(world, on = browser) {
  const phone = await on.newContext({
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    isMobile: true,
    permissions: ['geolocation'],
  })
  await giveFinger(phone)
  // The driver has read that his phone shows no notifications. Without windows, browsers never show any.
  await phone.addInitScript(
    () => location.protocol.startsWith('http') && localStorage.setItem('home-screen-told', 'yes'),
  )
  await phone.addCookies([{ name: 'world', value: world, url: application }])
  // No request may disturb the measurement.
  await phone.request.post(`${application}desk/autopilot`, { data: { on: 'N' } })
  return phone
}

async function measureWaiting() {
  const phone = await newPhone('main')
  await phone.addInitScript(followScreen)
  const page = await phone.newPage()
  await openFirstTime(page)

  console.log(`Medians of ${RUNS} runs`)
  if (isWanted('starts')) {
    await compare('First screen', page)
    await measureFirstPaint(page)
  }
  await goOnline(page)
  if (isWanted('starts')) await compare('Usable online home', page)
  if (isWanted('line')) await compareLines('Usable online home', page)
  if (isWanted('link')) await measureLink(page)
  if (isWanted('popups')) await measurePopups(page, { application, runs: RUNS, median })
  await phone.close()
}

/**
 * Measures the side menu in a browser without windows, because windows cost time. The other measurements need them:
 * without windows the browser does not draw two pages side by side.
 */
async function measureMenuAlone() {
  const quick = await chromium.launch(quickChromium)
  const page = await (await newPhone('menu', quick)).newPage()
  await openFirstTime(page)
  await goOnline(page)
  // Wait until the home has opened its map, which must not count for the menu.
  await page.waitForTimeout(2000)
  await measureMenu(page, RUNS, median)
  await quick.close()
}

/**
 * @param {string} name
 * @param {() => Promise<void>} measure
 */
async function attempt(name, measure) {
  /** @type {ReturnType<typeof setTimeout> | undefined} */
  let limit
  const late = new Promise((_resolve, reject) => {
    limit = setTimeout(() => reject(new Error('It took too long')), LONGEST)
  })
  try {
    await Promise.race([measure(), late])
  } catch (error) {
    console.error(`${name} FAILED:`, error)
    process.exitCode = 1
  } finally {
    clearTimeout(limit)
  }
}

const browser = await chromium.launch({ executablePath: findChromium() })
try {
  if (/** @type {const} */ (['starts', 'line', 'link', 'popups']).some(isWanted))
    await attempt('Starts and requests', measureWaiting)
  if (isWanted('menu')) await attempt('The side menu', measureMenuAlone)
  /** @param {Page} page */
  const startWork = async page => {
    await openFirstTime(page)
    await goOnline(page)
    // Without the live link no request reaches the driver. The first reported position shows that the link is open.
    while ((await timesOfReports(page)).size === 0) await page.waitForTimeout(200)
  }
  if (isWanted('drive'))
    await attempt('The drive', async () =>
      measureDrive(await newPhone('drive'), application, isShort, startWork),
    )
  if (isWanted('battery'))
    await attempt('The battery', async () =>
      measureBattery(await newPhone('battery'), application, isShort, startWork),
    )
  console.log(`The machine's load: ${loadavg()[1]?.toFixed(1)} on ${availableParallelism()} cores`)
} finally {
  await browser.close()
  rmSync(folder, { recursive: true })
}
process.exit()
