import type { BrowserContext, Logger } from 'playwright'

/** What goes on by itself once a journey has set it up: answers in the server's place, and the phone's positions. */
const BY_ITSELF = / route\.|fetch \S*simulated_position/

const FOREIGN = /node_modules|followSteps/

/** Playwright fills the few lines that a stack usually has with its own. */
function errorHere(message: string): Error {
  const { stackTraceLimit } = Error
  Error.stackTraceLimit = 50
  const error = new Error(message)
  Error.stackTraceLimit = stackTraceLimit
  return error
}

type Calls = Record<string, (...args: unknown[]) => Promise<unknown>>

/**
 * Follows the steps that a journey takes on its phones, and ends a journey that has taken none for so many
 * milliseconds. Nearly every step has a limit of its own, but some have none, such as the closing of a page.
 */
export function followSteps(giveUp: (reason: Error) => void, patience: number) {
  const phones: Pick<BrowserContext, 'pages'>[] = []
  /** What the journey waits for, also while it takes other steps. */
  const awaited = new Set<{ step: string }>()
  let last = errorHere('none')

  const timer = setTimeout(() => {
    const places = phones.flatMap(phone => phone.pages()).map(page => page.url())
    const lines = last.stack?.split('\n').filter(line => !FOREIGN.test(line))
    last.message = [
      `Nothing has moved for ${patience / 1000} s`,
      `Last step: ${last.message}`,
      ...(awaited.size > 0 ? [`Still awaited: ${[...awaited].map(({ step }) => step).join(', ')}`] : []),
      `Pages: ${places.join(', ')}`,
    ].join('. ')
    last.stack = lines?.join('\n')
    giveUp(last)
  }, patience)

  function note(step: string): void {
    if (BY_ITSELF.test(step)) return
    last = errorHere(step)
    timer.refresh()
  }

  const logger: Logger = {
    isEnabled: () => true,
    log: (_name, _severity, message) => note(String(message)),
  }

  /** Has these functions of an object count as steps from their start to their end. */
  function followCalls(object: object, ...names: string[]): void {
    const calls = object as Calls
    for (const name of names) {
      const run = calls[name]?.bind(object)
      if (!run) throw new Error(`There is no ${name}`)
      calls[name] = async (...args) => {
        const call = { step: `${name} ${String(args[0]).slice(0, 100)}` }
        note(`=> ${call.step}`)
        awaited.add(call)
        try {
          return await run(...args)
        } finally {
          awaited.delete(call)
        }
      }
    }
  }

  /**
   * Playwright does not log the calls that the journey itself sends to the server. It logs an awaited event only when
   * that event comes.
   */
  function follow(phone: Pick<BrowserContext, 'pages' | 'request' | 'on'>): void {
    phones.push(phone)
    followCalls(phone.request, 'fetch')
    phone.on('page', page => followCalls(page, 'waitForRequest', 'waitForResponse', 'waitForEvent'))
  }

  return { follow, logger, end: () => clearTimeout(timer) }
}
