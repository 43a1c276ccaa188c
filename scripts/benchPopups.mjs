// How soon each service's request can be answered, beside a page that only writes the same message down.

/** @import { Browser, Page } from 'playwright' */
/** @import { DriverRow } from '../backend/desk/driverRows' */

/** Milliseconds that a popup may come after the note. */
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
 * When an element with this label can be touched.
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
  // The first is chosen by itself, each of them once the server has been asked.
  for (let index = 0; index < REQUESTS.length; index++) {
    if (index > 0) await page.getByRole('checkbox').nth(index).click()
    await page.getByRole('checkbox', { checked: true }).nth(index).waitFor()
  }
  await page.getByRole('button', { name: 'GO ONLINE' }).click()
  await page.getByRole('button', { name: 'Offline' }).waitFor()
}

/**
 * What the driver's phone listens to. His home shows a moment before it does.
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
  // In a window of its own: the browser hardly draws a hidden page.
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
      // The notice of the cancellation would still be fading from the next popup's buttons.
      await page.getByRole('alert').waitFor({ state: 'hidden' })
    }
    console.log(`  ${name}: ${median(delays)} ms, first ${delays[0]} ms`)
  }
  await notes.close()
}
