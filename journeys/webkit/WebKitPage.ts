import { mkdir, writeFile } from 'node:fs/promises'
import { dirname } from 'node:path'
import { setTimeout } from 'node:timers/promises'
import { asLocator, getByLabelSelector, getByRoleSelector, getByTextSelector } from 'ivya'
import type { APIRequestContext, Locator } from 'playwright'
import { tapUntilTaken, type Watched } from '../../scripts/taps.mjs'
import type { Point } from '../finger'
import { PATIENCE } from '../journey'
import { OWN } from './frontServer'
import type { Notes } from './iphone'
import type { Call } from './startWebKit'

/** Milliseconds between two looks at the page. */
const PAUSE = 100

/** How WebDriver writes the keys that type nothing. */
const KEYS: Record<string, string> = { Enter: '\uE007', Backspace: '\uE003' }

/** What Playwright's `expect` asks of a locator. */
type Question = {
  isNot?: boolean
  timeout?: number
  /** The name and the value of an attribute. */
  expressionArg?: string
  expectedText?: { string?: string }[]
}

/** Runs in the page: what it shows of the elements. */
function describe(elements: Element[], attribute: string | undefined) {
  const [first] = elements
  const { width = 0, height = 0 } = first?.getBoundingClientRect() ?? {}
  return {
    count: elements.length,
    isShown: !!first && width > 0 && height > 0 && getComputedStyle(first).visibility === 'visible',
    isDisabled: !!first?.closest(':disabled, [aria-disabled=true]'),
    attribute: attribute && first?.getAttribute(attribute),
  }
}

/** How to answer each question that the journeys ask by `expect`. */
const ANSWERS: Record<string, (seen: ReturnType<typeof describe>, question: Question) => boolean> = {
  'to.be.visible': ({ isShown }) => isShown,
  'to.be.hidden': ({ isShown }) => !isShown,
  'to.be.attached': ({ count }) => count > 0,
  'to.be.enabled': ({ count, isDisabled }) => count > 0 && !isDisabled,
  'to.be.disabled': ({ isDisabled }) => isDisabled,
  'to.have.attribute.value': ({ attribute }, { expectedText }) => attribute === expectedText?.[0]?.string,
}

/** Runs in the page: where a finger would touch the element, or what keeps it from that. */
async function aim([element, ...others]: Element[]): Promise<Point | string> {
  if (!element) return 'is not there'
  if (others.length > 0) return `is one of ${others.length + 1}`
  if (element.closest(':disabled, [aria-disabled=true]')) return 'is disabled'
  const before = element.getBoundingClientRect()
  await new Promise(done => requestAnimationFrame(() => requestAnimationFrame(done)))
  const { x, y, width, height } = element.getBoundingClientRect()
  if (width === 0 || height === 0) return 'is hidden'
  if (x !== before.x || y !== before.y) return 'moves'
  const middle = { x: x + width / 2, y: y + height / 2 }
  const touched = document.elementFromPoint(middle.x, middle.y)
  const page: Watched = window
  if (page.isHit?.(element, touched)) {
    page.aimed = element
    return middle
  }
  element.scrollIntoView({ block: 'center' })
  return `lies under ${touched?.outerHTML.slice(0, 200)}`
}

type ByRole = Parameters<Locator['getByRole']>
type ByText = Parameters<Locator['getByText']>

/** Both a page and a locator look for elements. */
abstract class Finder {
  abstract locator(selector: string): WebKitLocator

  getByRole(role: ByRole[0], { description: _, ...options }: NonNullable<ByRole[1]> = {}): WebKitLocator {
    return this.locator(getByRoleSelector(role, options))
  }

  getByText(...text: ByText): WebKitLocator {
    return this.locator(getByTextSelector(...text))
  }

  getByLabel(...text: ByText): WebKitLocator {
    return this.locator(getByLabelSelector(...text))
  }
}

class WebKitLocator extends Finder {
  /** By this, `expect` knows a locator. */
  readonly _apiName = 'Locator'

  constructor(
    private readonly owner: WebKitPage,
    private readonly selector: string,
  ) {
    super()
  }

  page = () => this.owner

  override toString = () => asLocator('javascript', this.selector)

  locator(selector: string): WebKitLocator {
    return new WebKitLocator(this.owner, `${this.selector} >> ${selector}`)
  }

  or = (other: WebKitLocator) => this.locator(`internal:or=${JSON.stringify(other.selector)}`)

  and = (other: WebKitLocator) => this.locator(`internal:and=${JSON.stringify(other.selector)}`)

  first = () => this.locator('nth=0')

  filter({ hasText, visible }: { hasText?: string | RegExp; visible?: boolean }): WebKitLocator {
    if (visible !== undefined) return this.locator(`visible=${visible}`)
    const text = typeof hasText === 'string' ? `${JSON.stringify(hasText)}i` : hasText
    return this.locator(`internal:has-text=${text}`)
  }

  /** Runs the text of a function in the page, with all elements that are there at this moment. */
  private query<Result>(work: string, argument: unknown): Promise<Result> {
    const find = `async (selector, argument) => {
      const { Ivya } = await import('${OWN}index.js')
      return (${work})(Ivya.create({ browser: 'webkit' }).queryLocatorSelectorAll(selector, document), argument)
    }`
    return this.owner.run(find, this.selector, argument)
  }

  evaluateAll<Result, Argument>(
    work: (elements: Element[], argument: Argument) => Result,
    argument?: Argument,
  ): Promise<Awaited<Result>> {
    return this.query<Awaited<Result>>(String(work), argument)
  }

  /** Runs a function in the page with the element, once it is there. */
  async evaluate<Result, Argument>(
    work: (element: HTMLElement, argument: Argument) => Result,
    argument?: Argument,
  ): Promise<Awaited<Result>> {
    await this.waitFor({ state: 'attached' })
    return this.query<Awaited<Result>>(`([element], argument) => (${work})(element, argument)`, argument)
  }

  async _expect(question: string, details: Question) {
    const answer = ANSWERS[question]
    if (!answer) throw new Error(`No journey in WebKit has asked "${question}" before`)
    const { isNot = false, timeout = PATIENCE, expressionArg } = details
    for (const limit = Date.now() + timeout; ; await setTimeout(PAUSE)) {
      const seen = await this.evaluateAll(describe, expressionArg)
      const matches = answer(seen, details)
      if (matches !== isNot) return { matches }
      if (Date.now() > limit) return { matches, received: { value: JSON.stringify(seen) }, timedOut: true }
    }
  }

  async waitFor({ state = 'visible' } = {}): Promise<void> {
    const { matches } = await this._expect(`to.be.${state}`, {})
    if (!matches) throw new Error(`${this} is not ${state}`)
  }

  isVisible = async () => (await this.evaluateAll(describe, undefined)).isShown

  boundingBox = () => this.evaluate(element => element.getBoundingClientRect().toJSON())

  /** Waits until a finger can touch the element. With `trial` it does not. */
  async click({ timeout = PATIENCE, trial = false } = {}): Promise<void> {
    const findPlace = async () => {
      for (const limit = Date.now() + timeout; ; await setTimeout(PAUSE)) {
        await this.owner.clearTheWay()
        const place = await this.evaluateAll(aim)
        if (typeof place !== 'string') return place
        if (Date.now() > limit) throw new Error(`${this} takes no tap: it ${place}`)
      }
    }
    const tap = async () => this.owner.tap(await findPlace())
    await (trial ? findPlace() : tapUntilTaken(this.owner, this, tap))
  }

  /** Types a text in place of what the field holds. */
  async fill(text: string): Promise<void> {
    await this.click()
    await this.evaluate(field => (field as HTMLInputElement).select())
    await this.owner.type(text || 'Backspace')
  }

  async press(key: string): Promise<void> {
    await this.evaluate(element => element.focus())
    await this.owner.type(key)
  }
}

type Photo = { name: string; mimeType: string; buffer: Buffer }

/** Runs in the page: gives the photo to the field that has last asked for a file. */
async function hand({ name, type, address }: { name: string; type: string; address: string }) {
  const photo = await (await fetch(address)).blob()
  const files = new DataTransfer()
  files.items.add(new File([photo], name, { type }))
  const { asking } = window as unknown as Notes
  if (!asking) return
  asking.files = files.files
  asking.dispatchEvent(new Event('change', { bubbles: true }))
}

type Obstacle = { locator: WebKitLocator; clear(): Promise<void> }

/**
 * A page in WebKit. It has what the journeys' steps use of Playwright's pages, and no more, because Playwright drives no
 * WebKit but its own.
 */
export class WebKitPage extends Finder {
  private readonly obstacles: Obstacle[] = []

  constructor(
    private readonly call: Call,
    private readonly address: string,
    readonly request: APIRequestContext,
    /** Takes the databases from the page, as an iPhone may do in a sleep. */
    readonly loseStorage: () => Promise<void>,
  ) {
    super()
  }

  locator(selector: string): WebKitLocator {
    return new WebKitLocator(this, selector)
  }

  /** Runs the text of a function in the page, and waits for what it promises. */
  async run<Result>(work: string, ...args: unknown[]): Promise<Result> {
    const script = `const args = [...arguments], done = args.pop()
      new Promise(resolve => resolve((${work})(...args))).then(
        result => done({ result }),
        error => done({ error: error + '\\n' + error.stack }),
      )`
    const answer = await this.call('POST', '/execute/async', { script, args: args.map(each => each ?? null) })
    const { result, error } = answer as { result: Result; error?: string }
    if (error) throw new Error(error)
    return result
  }

  evaluate<Result, Argument>(
    work: string | ((argument: Argument) => Result),
    argument?: Argument,
  ): Promise<Awaited<Result>> {
    return this.run(typeof work === 'string' ? `() => ${work}` : String(work), argument)
  }

  goto = (path: string) => this.call('POST', '/url', { url: new URL(path, this.address).href })

  reload = () => this.call('POST', '/refresh')

  /**
   * Taps the page. The browser takes that for an act of its user, so it then lets the page ask for permissions and play
   * sounds.
   */
  async tap({ x, y }: Point): Promise<void> {
    const actions = [
      { type: 'pointerMove', x: Math.round(x), y: Math.round(y) },
      { type: 'pointerDown', button: 0 },
      { type: 'pointerUp', button: 0 },
    ]
    await this.call('POST', '/actions', { actions: [{ type: 'pointer', id: 'finger', actions }] })
  }

  /** Types a text, or presses the key with this name. */
  async type(text: string): Promise<void> {
    const keys = [...(KEYS[text] ?? text)]
    const actions = keys.flatMap(value => [
      { type: 'keyDown', value },
      { type: 'keyUp', value },
    ])
    await this.call('POST', '/actions', { actions: [{ type: 'key', id: 'keyboard', actions }] })
  }

  async addLocatorHandler(locator: WebKitLocator, clear: () => Promise<void>): Promise<void> {
    this.obstacles.push({ locator, clear })
  }

  /** Removes what may show at any moment and lie over all else. */
  async clearTheWay(): Promise<void> {
    const all = this.obstacles.splice(0)
    for (const { locator, clear } of all) if (await locator.isVisible()) await clear()
    this.obstacles.push(...all)
  }

  /** Waits until the page asks for a photo. */
  async waitForEvent(_event: 'filechooser') {
    const limit = Date.now() + PATIENCE
    while (!(await this.evaluate('!!window.asking'))) {
      if (Date.now() > limit) throw new Error('The page asks for no file')
      await setTimeout(PAUSE)
    }
    return {
      setFiles: ({ name, mimeType: type, buffer }: Photo) =>
        this.evaluate(hand, { name, type, address: `data:${type};base64,${buffer.toString('base64')}` }),
    }
  }

  async screenshot({ path }: { path: string }): Promise<void> {
    const picture = await this.call('GET', '/screenshot')
    await mkdir(dirname(path), { recursive: true })
    await writeFile(path, String(picture), 'base64')
  }
}
