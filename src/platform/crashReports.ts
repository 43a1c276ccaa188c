import { BuildSettings } from '#/base/BuildSettings'
import { postReport } from './http'
import { serverTime } from './phoneClock'
import { randomId } from './randomId'
import { followScriptErrors } from './scriptErrors'

const LINE = /^\s*(?:at )?(?:(.*?) \(|(.*?)@)?(\S+?):(\d+):(\d+)\)?$/

/** The calls that led to the error, the outermost first. */
function framesOf(stack = '') {
  return stack
    .split('\n')
    .map(line => LINE.exec(line))
    .filter(match => match !== null)
    .map(([, name, otherName, filename, line, column]) => ({
      function: name ?? otherName,
      filename,
      lineno: Number(line),
      colno: Number(column),
    }))
    .reverse()
}

const { APPLICATION_ID, APP_NAME, VERSION_CODE } = BuildSettings

function eventOf(error: unknown, isFatal: boolean) {
  const { name = 'Error', message = String(error), stack } = error instanceof Error ? error : {}
  return {
    event_id: randomId(),
    timestamp: serverTime() / 1000,
    platform: 'javascript',
    level: isFatal ? 'fatal' : 'error',
    release: `${APPLICATION_ID || APP_NAME}@${VERSION_CODE}`,
    exception: { values: [{ type: name, value: message, stacktrace: { frames: framesOf(stack) } }] },
  }
}

/**
 * Sends each error that nobody caught, or that was passed to `reportCaughtError`, to the crash-report service at the
 * address, "https://KEY@HOST/PROJECT". Without an address nothing is sent.
 */
export function startCrashReports(address: string | undefined): void {
  if (!address) return
  const { protocol, host, username, pathname } = new URL(address)
  const project = pathname.slice(1)
  const url = `${protocol}//${host}/api/${project}/envelope/?sentry_version=7&sentry_key=${username}`
  let last = ''
  followScriptErrors((error, isFatal) => {
    const event = eventOf(error, isFatal)
    const what = JSON.stringify(event.exception)
    // An error that repeats, maybe at each drawing, is sent only once: reports must not use up the driver's data plan.
    if (what === last) return
    last = what
    const parts = [{ event_id: event.event_id }, { type: 'event' }, event]
    const body = parts.map(part => JSON.stringify(part)).join('\n')
    postReport(url, body).catch(() => {})
  })
}
