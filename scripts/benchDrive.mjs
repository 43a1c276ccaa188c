// Drives for an hour on a fast clock, and measures what each position costs at the beginning and at the end.

/** @import { BrowserContext, Page } from 'playwright' */

/**
 * How many laps the car drives, and the seconds for each. They are all the same way, so that they are the same work.
 */
const HOUR = { count: 12, lapTime: 300 }
const QUICK_LOOK = { count: 3, lapTime: 20 }

/**
 * Runs in the page: a receiver that tells a position each second, and a count of all bytes that are stored.
 * @param {number} lap
 */
function equipPhone(lap) {
  document.addEventListener('readystatechange', () => {
    const settings = document.getElementById('settings')
    if (settings)
      settings.textContent = JSON.stringify({ ...JSON.parse(settings.textContent), LOCATION_URL: '' })
  })
  /** The car stands in the middle of the town until `left` is set, the time at which it leaves. */
  const car = { left: 0 }
  /** @param {PositionCallback} onPosition */
  const tell = onPosition => {
    const angle = car.left && (2 * Math.PI * (Date.now() - car.left)) / 1000 / lap
    const [latitude, longitude] = [30 + 0.0052 * Math.sin(angle), -40.006 + 0.006 * Math.cos(angle)]
    onPosition(
      /** @type {GeolocationPosition} */ ({ coords: { latitude, longitude, accuracy: 5, speed: 12 } }),
    )
  }
  navigator.geolocation.getCurrentPosition = tell
  navigator.geolocation.watchPosition = onPosition => window.setInterval(() => tell(onPosition), 1000)
  navigator.geolocation.clearWatch = watch => clearInterval(watch)

  const stored = { bytes: 0 }
  Object.assign(window, { car, stored })
  /** @type {(value: unknown) => number} */
  const sizeOf = value => {
    if (value instanceof ArrayBuffer || ArrayBuffer.isView(value)) return value.byteLength
    if (typeof value !== 'object' || !value) return String(value).length
    return Object.entries(value).reduce((sum, [key, part]) => sum + key.length + sizeOf(part), 0)
  }
  const { put } = IDBObjectStore.prototype
  IDBObjectStore.prototype.put = function (value, key) {
    stored.bytes += sizeOf(key) + sizeOf(value)
    return put.call(this, value, key)
  }
  const { setItem } = Storage.prototype
  Storage.prototype.setItem = function (key, value) {
    stored.bytes += sizeOf(key) + sizeOf(value)
    setItem.call(this, key, value)
  }
}

/**
 * @param {BrowserContext} phone one that has opened no page yet
 * @param {string} application
 * @param {boolean} isShort
 * @param {(page: Page) => Promise<void>} startWork
 */
export async function measureDrive(phone, application, isShort, startWork) {
  const { count, lapTime } = isShort ? QUICK_LOOK : HOUR
  await phone.clock.install()
  await phone.addInitScript(equipPhone, lapTime)
  await phone.request.post(`${application}desk/map`, { data: { on: 'N' } })
  const page = await phone.newPage()
  let positions = 0
  page.on('websocket', socket =>
    socket.on('framesent', ({ payload }) => {
      if (payload.includes('driver_location')) positions++
    }),
  )
  await startWork(page)
  await page.request.post(`${application}desk/request`, { data: { pickup: 'Town Hall' } })
  for (const name of ['ACCEPT', 'ARRIVED', 'PICK UP'])
    await page.getByRole('button', { name, exact: true }).click()
  await page.getByRole('button', { name: 'COMPLETE' }).waitFor()

  const browser = await phone.newCDPSession(page)
  await browser.send('Performance.enable')
  async function read() {
    const { metrics } = await browser.send('Performance.getMetrics')
    const seconds = metrics.find(({ name }) => name === 'ThreadTime')?.value ?? Number.NaN
    return { positions, time: seconds * 1000, bytes: Number(await page.evaluate('stored.bytes')) }
  }

  await page.clock.pauseAt((await page.evaluate(() => Date.now())) + 5000)
  await page.evaluate('car.left = Date.now()')
  const start = await read()
  const laps = []
  let before = start
  for (let lap = 0; lap < count; lap++) {
    for (let second = 0; second < lapTime; second++) await page.clock.fastForward(1000)
    const after = await read()
    const sent = after.positions - before.positions
    laps.push({ time: (after.time - before.time) / sent, bytes: (after.bytes - before.bytes) / sent })
    before = after
  }

  // The first lap does not count: the browser still compiles the script then, which would make the last lap look
  // better.
  const [early, late] = [laps[1], laps.at(-1)]
  if (!early || !late) return
  const megabytes = (before.bytes - start.bytes) / 1e6
  console.log(
    `A drive of ${count} laps, ${lapTime} s each: ${before.positions - start.positions} positions, ` +
      `${megabytes.toFixed(1)} MB stored (under 20 in an hour)`,
  )
  for (const [name, unit, one, other] of /** @type {const} */ ([
    ["the page's processor time", 'ms', early.time, late.time],
    ['stored', 'bytes', early.bytes, late.bytes],
  ]))
    console.log(
      `  A position, ${name}: ${one.toFixed(1)} ${unit} in the second lap, ${other.toFixed(1)} in the last: ` +
        `${(other / one).toFixed(2)} times (at most 1.2)`,
    )
}
