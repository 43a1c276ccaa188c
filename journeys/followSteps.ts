import type { BrowserContext, Logger } from 'playwright'

/** What a journey has set up to go on by itself. */
const BY_ITSELF = / route\./

const FOREIGN = /node_modules|followSteps/

/** The browser's driver fills the few lines that are usual with its own. */
function errorHere(message: string): Error {
  const { stackTraceLimit } = Error
  Error.stackTraceLimit = 50
  const error = new Error(message)
  Error.stackTraceLimit = stackTraceLimit
  return error
}

/**
 * Follows the steps that a journey takes on its phones. Nearly each has a limit of its own, but the closing of a page, for
 * one, has none. So a journey without any step for so many milliseconds is stuck, however slow the machine.
 */
export function followSteps(giveUp: (reason: Error) => void, patience: number) {
  const phones: Pick<BrowserContext, 'pages'>[] = []
  let last = errorHere('none')

  const timer = setTimeout(() => {
    const places = phones.flatMap(phone => phone.pages()).map(page => page.url())
    const lines = last.stack?.split('\n').filter(line => !FOREIGN.test(line))
    last.message = `Nothing has moved for ${patience / 1000} s. Last step: ${last.message}. Pages: ${places.join(', ')}`
    last.stack = lines?.join('\n')
    giveUp(last)
  }, patience)

  const logger: Logger = {
    isEnabled: () => true,
    log(_name, _severity, message) {
      if (BY_ITSELF.test(String(message))) return
      last = errorHere(String(message))
      timer.refresh()
    },
  }

  return { phones, logger, end: () => clearTimeout(timer) }
}
