// Measures how soon the driver can answer a request of each service, compared with a page that only writes the same
// message down.

/** @import { Browser, Page } from 'playwright' */
/** @import { DriverRow } from '../backend/desk/driverRows' */

/** Milliseconds by which the popup may come later than the note on the other page. */
const MOST = 30

/** The desk's button for each service. */
const REQUESTS = [
  ['Taxi', 'request'],
  ['Rental', 'rental-request'],
  ['Food', 'food-request'],
  ['Parcel', 'parcel-request'],
  ['Cargo', 'cargo-request'],
]

/**
 * Resolves with the time at which an element with this label can be touched.
 * @param {Page} page
 * @param {string} label
 * @returns {Promise<number>}
 */
const timeOf = (page, label) =>
  page.evaluate(
    selector =>
      new Promise(resolve => {
        const look = () => {
          const sign = document.querySelector(selector)
          const { x, y, width, height } = sign?.getBoundingClientRect() ?? new DOMRect()
          if (sign?.contains(document.elementFromPoint(x + width / 2, y + height / 2))) resolve(Date.now())
          else requestAnimationFrame(look)
        }
        look()
      }),
    `[aria-label="${label}"]`,
  )

/** @param {Page} page an online home */
async function chooseAllServices(page) {
  for (const name of ['Offline', 'YES']) await page.getByRole('button', { name, exact: true }).click()
  // The first service is chosen by itself. Each is checked only when the server has agreed.
  for (let index = 0; index < REQUESTS.length; index++) {
    if (index > 0) await page.getByRole('checkbox').nth(index).click()
    await page.getByRole('checkbox', { checked: true }).nth(index).waitFor()
  }
  await page.getByRole('button', { name: 'GO ONLINE' }).click()
  await page.getByRole('button', { name: 'Offline' }).waitFor()
}

/**
 * The topic to which the driver's phone listens. The phone begins to listen only a moment after the home shows.
 * @param {Page} page
 * @param {string} application
 */
async function findTopic(page, application) {
  for (;;) {
    /** @type {DriverRow[]} */
    const drivers = await (await page.request.get(`${application}desk/drivers`)).json()
    const topic = drivers.find(({ topics }) => topics)?.topics
    if (topic) return topic
    await page.waitForTimeout(100)
  }
}

/**
 * @param {Page} page an online home
 * @param {{ application: string, runs: number, median: (times: number[]) => number }} bench
 */
export async function measurePopups(page, { application, runs, median }) {
  await chooseAllServices(page)
  // A new page in its own window, because the browser hardly ever draws a hidden page.
  const notes = await /** @type {Browser} */ (page.context().browser()).newPage()
  const topic = await findTopic(page, application)
  const broker = encodeURIComponent(application.replace('http', 'ws'))
  await notes.goto(`${application}scripts/listener/index.html?topic=${topic}&broker=${broker}`)
  await notes.getByText('Listening').waitFor()

  console.log(`From a request's note on another page to its popup (at most ${MOST} ms each):`)
  let heard = 0
  for (const [name, action] of REQUESTS) {
    const delays = []
    for (let run = 0; run < runs; run++) {
      const times = Promise.all([timeOf(page, 'ACCEPT'), timeOf(notes, String(heard + 1))])
      await page.request.post(`${application}desk/${action}`)
      const [own, written] = await times
      delays.push(own - written)
      await page.request.post(`${application}desk/cancel`)
      heard += 2
      await notes.getByLabel(String(heard), { exact: true }).waitFor()
      await page.getByRole('button', { name: 'Offline' }).waitFor()
      // The notice of the cancellation must have faded, or it would still cover the next popup's buttons.
      await page.getByRole('alert').waitFor({ state: 'hidden' })
    }
    console.log(`  ${name}: ${median(delays)} ms, first ${delays[0]} ms`)
  }
  await notes.close()
}
