import { type BrowserContext, type Page, request } from 'playwright'
import { acknowledgeHints, HINTS, journey } from '../journey'
import { IPHONE } from '../steps'
import { startFrontServer } from './frontServer'
import { ERRANDS_BEGIN, firstScripts } from './iphone'
import { type Call, startWebKit } from './startWebKit'
import { WebKitPage } from './WebKitPage'

/** What helps to find out why a journey has failed. */
async function report(page: WebKitPage, journeyName: string, faults: string[]): Promise<Error> {
  const path = `traces/${journeyName.replace(/\W+/g, '-')}.png`
  await page.screenshot({ path }).catch(() => {})
  const shown = await page.evaluate('document.body.innerText')
  return new Error([...faults, `At the end the page showed, as in ${path}:`, shown].join('\n'))
}

/**
 * Gives the journeys of a file the browser of an iPhone, or of one with the oldest system that the application serves.
 * The page has those of Playwright's methods that the shared steps use.
 */
export function takeWebKit({ isOld = false } = {}): void {
  journey.override('phone', async ({ world, address }, { onCleanup }) => {
    const calls = await request.newContext({
      baseURL: address,
      extraHTTPHeaders: { cookie: `world=${world}` },
    })
    onCleanup(() => calls.dispose())
    for (const service of ['autopilot', 'map']) await calls.post(`/desk/${service}`, { data: { on: 'N' } })
    return { request: calls } as BrowserContext
  })

  journey.override('page', async ({ phone, world, address, serviceWorkers, task }, { onCleanup }) => {
    const first = firstScripts(isOld, serviceWorkers === 'allow')
    const front = await startFrontServer({ address, world, first })
    const browser = await startWebKit(IPHONE)
    let isLeft = false
    // WebDriver leaves a page whose databases are lost, though it lives on. From then on the page asks for its scripts itself.
    const call: Call = (method, path, body) => {
      if (!isLeft || path !== '/execute/async') return browser.call(method, path, body)
      const { script, args } = body as { script: string; args: unknown[] }
      return front.run(`(function () { ${script} }).apply(null, [...${JSON.stringify(args)}, done])`)
    }
    async function loseStorage(): Promise<void> {
      if (!isLeft) await page.evaluate(name => void dispatchEvent(new Event(name)), ERRANDS_BEGIN)
      isLeft = true
      await browser.endStorage()
    }
    const page = new WebKitPage(call, front.address, phone.request, loseStorage)
    onCleanup(async () => {
      try {
        if (task.result?.errors || front.faults.length > 0) throw await report(page, task.name, front.faults)
      } finally {
        await browser.end()
        front.end()
      }
    })
    const shared = page as unknown as Page
    await acknowledgeHints(shared, ...HINTS)
    return shared
  })
}
