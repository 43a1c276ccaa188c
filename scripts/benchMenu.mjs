// Measures the time from the press of each row of the side menu until its screen is drawn, with the processor slowed
// down four times.

/** @import { Page } from 'playwright' */

/** Milliseconds. */
const MOST = 100
/** How long a finger rests on a row. */
const TOUCH = 80

/**
 * Runs in the page: the time from the next press until the heading of another screen is drawn, even if it is still
 * sliding in.
 * @returns {Promise<number>}
 */
function timeOfNextScreen() {
  const headings = () => [...document.querySelectorAll('h1, h2, [role=heading]')]
  const old = new Set(headings())
  /** @param {Element} heading */
  const isInView = heading =>
    !old.has(heading) &&
    heading.getBoundingClientRect().x < innerWidth &&
    heading.checkVisibility({ opacityProperty: true, visibilityProperty: true })
  return new Promise(resolve =>
    window.addEventListener(
      'click',
      ({ timeStamp }) => {
        const look = () => {
          if (!headings().some(isInView)) return requestAnimationFrame(look)
          // This message arrives when the frame has been drawn.
          const { port1, port2 } = new MessageChannel()
          port1.onmessage = () => resolve(performance.now() - timeStamp)
          port2.postMessage('')
        }
        requestAnimationFrame(look)
      },
      { once: true, capture: true },
    ),
  )
}

/**
 * @param {Page} page with a home on it
 * @param {number} runs
 * @param {(times: number[]) => number} median
 */
export async function measureMenu(page, runs, median) {
  const menu = page.getByRole('navigation')
  const open = async () => {
    await page.getByRole('button', { name: 'Menu', exact: true }).click()
    await menu.getByRole('button', { name: 'Close' }).click({ trial: true })
  }
  await open()
  const texts = await menu.getByRole('button').allInnerTexts()
  // The rows that open a screen stand between these two.
  const names = texts.slice(texts.indexOf('Home') + 1, texts.indexOf('Rate Us'))
  await menu.getByRole('button', { name: 'Close' }).click()

  // Playwright reads each line of the log and where it was written, which takes time. On a driver's phone nobody does.
  await page.evaluate(() => {
    console.log = () => {}
  })
  const session = await page.context().newCDPSession(page)
  /** @param {number} rate */
  const slowDown = rate => session.send('Emulation.setCPUThrottlingRate', { rate })
  console.log(
    `From a press in the side menu to its screen, processor slowed four times (at most ${MOST} ms each):`,
  )
  for (const name of names) {
    const times = []
    for (let run = 0; run < runs; run++) {
      await open()
      const row = menu.getByRole('button', { name })
      // The row ignores a second press for two seconds. This waits until it can be pressed again.
      await row.click({ trial: true })
      const time = page.evaluate(timeOfNextScreen)
      // Playwright's own click inspects the page before and after, which takes time.
      const { x, y } = (await row.boundingBox()) ?? { x: 0, y: 0 }
      await slowDown(4)
      await session.send('Input.dispatchTouchEvent', {
        type: 'touchStart',
        touchPoints: [{ x: x + 100, y: y + 20 }],
      })
      await page.waitForTimeout(TOUCH)
      await session.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
      times.push(await time)
      await slowDown(1)
      await page.getByRole('button', { name: 'Back' }).last().click()
      await page.getByRole('button', { name: 'Menu', exact: true }).click({ trial: true })
    }
    console.log(`  ${name}: ${median(times).toFixed()} ms, first ${times[0]?.toFixed()} ms`)
  }
  await session.detach()
}
