import { expect, test } from 'vitest'
import { openTestPage } from '../../phone/testing/openTestPage'

type CrashReports = typeof import('./crashReports')
type Sent = { url: string; body: string }

/** The errors happen in a page of their own, because the test runner would count one in this page as a failure. */
async function openPage() {
  const { page, module, close } = await openTestPage<CrashReports>(
    new URL('./crashReports.ts', import.meta.url).href,
  )
  const sent: Sent[] = []
  page.fetch = async (url, init) => {
    sent.push({ url: String(url), body: String(init?.body) })
    return new Response()
  }
  const fail = (error: unknown) => page.dispatchEvent(new ErrorEvent('error', { error }))
  const reject = (reason: unknown) =>
    page.dispatchEvent(
      new PromiseRejectionEvent('unhandledrejection', { promise: Promise.resolve(), reason }),
    )
  const reports = () => sent.map(({ url, body }) => ({ url, event: JSON.parse(body.split('\n')[2] ?? '') }))
  return { page, start: module.startCrashReports, fail, reject, reports, close }
}

test('sends nothing without an address', async () => {
  const { start, fail, reports, close } = await openPage()
  start('')
  fail(new Error('unheard'))
  expect(reports()).toEqual([])
  close()
})

test('sends each uncaught error once, with its place and whether it was fatal', async () => {
  const { page, start, fail, reject, reports, close } = await openPage()
  start('https://0123456789abcdef0123456789abcdef@crash.example/42')
  const error = new page.TypeError('no trip')
  fail(error)
  fail(error)
  // The browser's notice of a layout that took two rounds is an `error` event without an error.
  fail(undefined)
  reject('refused')

  expect(reports()).toMatchObject([
    {
      url: 'https://crash.example/api/42/envelope/?sentry_version=7&sentry_key=0123456789abcdef0123456789abcdef',
      event: { level: 'fatal', exception: { values: [{ type: 'TypeError', value: 'no trip' }] } },
    },
    { event: { level: 'error', exception: { values: [{ value: 'refused' }] } } },
  ])
  expect(reports()[0]?.event.exception.values[0].stacktrace.frames.at(-1)).toMatchObject({
    filename: expect.stringContaining('crashReports.test'),
    lineno: expect.any(Number),
  })
  close()
})
