import type { Page } from 'playwright'
import { walkFullEdition } from './fullEdition'
import { type Desk, expect, journey } from './journey'
import { button, notice } from './steps'
import { popup, shortTrip, startWork, untilLinked } from './taxiSteps'
import { takeWholeBrowser } from './wholeBrowser'
import { offlineButton } from './workSteps'

// In this edition a ring has no end of its own.
walkFullEdition()
takeWholeBrowser({ hears: 'Lark Driver' })

/** Records in a page beside the application what that sends to the loudspeaker. Gives its level of the last half second. */
async function listen(beside: Page): Promise<() => Promise<number>> {
  await beside.evaluate(async () => {
    const tab = await navigator.mediaDevices.getDisplayMedia({ audio: true, video: true })
    const context = new AudioContext()
    const meter = new AnalyserNode(context, { fftSize: 32_768 })
    context.createMediaStreamSource(new MediaStream(tab.getAudioTracks())).connect(meter)
    const signal = new Float32Array(meter.fftSize)
    const level = () => {
      meter.getFloatTimeDomainData(signal)
      return Math.max(...signal.map(Math.abs))
    }
    Object.assign(window, { level })
  })
  return () => beside.evaluate('level()')
}

/** The next sound finds the phone's output taken by a call: its context never runs. */
const takeOutput = (page: Page) =>
  page.evaluate(() => {
    const Whole = AudioContext
    window.AudioContext = class extends Whole {
      constructor() {
        super()
        this.suspend()
        window.AudioContext = Whole
      }
    }
  })

/** The text in an element. Playwright's own ways to read a page count as a touch for the browser. */
async function readUntouched(page: Page, selector: string): Promise<string> {
  const session = await page.context().newCDPSession(page)
  const expression = `document.querySelector(${JSON.stringify(selector)})?.textContent ?? ''`
  const { result } = await session.send('Runtime.evaluate', { expression })
  await session.detach()
  return result.value
}

async function request(page: Page, desk: Desk): Promise<void> {
  await desk.do('request', shortTrip)
  await expect(popup(page)).toBeVisible()
}

async function refuse(page: Page): Promise<void> {
  await button(page, 'Reject').click()
  await button(page, 'YES').click()
  await expect(offlineButton(page)).toBeVisible()
}

journey(
  'a request rings until it is answered, also if the page could not ring before',
  async ({ page, desk, deskPage }) => {
    await startWork(page, desk)
    await deskPage.getByRole('heading').first().click()
    const level = await listen(deskPage)
    const expectRing = () => expect.poll(level).toBeGreaterThan(0.5)
    const expectSilence = () => expect.poll(level).toBe(0)
    await expectSilence()
    await request(page, desk)
    await expectRing()
    await refuse(page)
    await expectSilence()

    await page.reload()
    await expect(offlineButton(page)).toBeVisible()
    await untilLinked(desk)
    await request(page, desk)
    await expectRing()
    await refuse(page)
    await expectSilence()

    // After another site no page may ring before the first touch.
    await page.goto('about:blank')
    await page.goto('/')
    await untilLinked(desk)
    await desk.do('request', shortTrip)
    await expect.poll(() => readUntouched(page, '.phone-tray')).toContain('New Trip Request')
    expect(await level()).toBe(0)
    await page.touchscreen.tap(195, 20)
    await expectRing()
    await refuse(page)
    await expectSilence()

    await takeOutput(page)
    await request(page, desk)
    await expect(notice(page, /New Trip Request/)).toBeAttached()
    expect(await level()).toBe(0)
    await popup(page).tap()
    await expectRing()
    await refuse(page)
    await expectSilence()
    await request(page, desk)
    await expectRing()
  },
)
