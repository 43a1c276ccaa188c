/*
 * Runs the number registration, its removal and the masked call against a replaced `window.fetch`,
 * so what counts is the requests sent, the `is_engage_registered` field in the store, and the
 * address handed to the dialler. Every path begins with a request for a token, and the fake
 * service answers that one separately from the request that follows. The last tests cover a token
 * that comes later than the driver waits, and the field being cleared when a driver is forgotten.
 */
import { Linking } from 'react-native'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { RunSettings } from '#/base/BuildSettings'
import { setSessionField, store } from '#/core/store/store'
import { mountStack } from '#/testing/mount'
import { signIn } from '#/testing/session'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { Snackbar } from '#/ui/dialogs/Snackbar'
import { callEnageOnTrip, deleteBusinessNumberToEngage, registerBusinessNumberToEngage } from './callMasking'
import { forgetDriver } from './signOut'

/**
 * `CALL_MASKING_URL` must not be empty, or `engageToken` returns without any request. The fake
 * service in `answerWith` recognises its own requests by this same `/masking` start.
 */
const settings = {
  CALL_MASKING_URL: '/masking',
  CALL_MASKING_CLIENT: 'client',
  CALL_MASKING_PROGRAM: 'program',
  CALL_MASKING_SERVICE_PROVIDER: 'service',
  CALL_MASKING_CONTENT_PROVIDER: 'content',
}

type Answer = { status?: number; body: object }

beforeEach(() => {
  Object.assign(RunSettings, settings)
  store.dispatch(setSessionField('user', { id: 7, dial_code: '+1', phone_number: '5550100' }))
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
  // `RunSettings` is shared, so values left in it would reach whatever runs next.
  for (const name of Object.keys(settings)) Object.assign(RunSettings, { [name]: '' })
})

/** The service first answers with a token, and then with this answer. */
function answerWith(token: string | undefined, { status = 200, body }: Answer = { body: {} }) {
  const requests: string[] = []
  vi.spyOn(window, 'fetch').mockImplementation(async (address, init) => {
    // Other requests of the app get an empty answer and are not recorded, so that the counts and
    // positions in `requests` hold for the masking service alone.
    if (!String(address).startsWith('/masking')) return new Response()
    const headers = new Headers(init?.headers)
    requests.push(`${init?.method} ${address} ${headers.get('Authorization')} ${init?.body}`)
    // With an undefined token `JSON.stringify` drops the key and the body is `{}`. `engageToken`
    // then gives an empty string.
    if (String(address).endsWith('/token')) return new Response(JSON.stringify({ accessToken: token }))
    return new Response(JSON.stringify(body), { status })
  })
  return requests
}

const isRegistered = () => store.getState().session.is_engage_registered

// The 409 row arrives as a `Refusal`, and only its exact message makes it count as registered.
// Another refusal leaves the field as it was.
test.each([
  ['takes it', { body: { message: 'Success' } }, true],
  [
    'has it already',
    { status: 409, body: { message: 'ANumber already exists under this Service Provider.' } },
    true,
  ],
  ['refuses it', { status: 400, body: { message: 'No such provider' } }, false],
])('a number counts as registered when the service %s', async (_, answer, isKnown) => {
  store.dispatch(setSessionField('is_engage_registered', false))
  const requests = answerWith('t', answer)
  await registerBusinessNumberToEngage('+15550100', 'Ada Marsh')
  expect(isRegistered()).toBe(isKnown)
  // The token request carries no `Authorization` header, which `Headers.get` reports as null. The
  // bodies are compared as text, so the order of their keys matters too.
  expect(requests).toEqual([
    'POST /masking/federated/content/v2/token null {"clientId":"client"}',
    'POST /masking/federated/content/v2/phones?serviceProviderUuid=service&contentProviderUuid=content Bearer t {"phoneNumber":"+15550100","nickname":"Ada Marsh"}',
  ])
})

// The last column is the number of requests: the token and the DELETE make 2, and without a token
// the DELETE is left out, which makes 1. The field is cleared after the `catch`, so a 500 does not
// prevent it.
test.each([
  ['removes it', 't', { body: {} }, 2],
  ['refuses', 't', { status: 500, body: {} }, 2],
  ['gives no token', undefined, { body: {} }, 1],
])(
  'a number is to be removed, and the service %s: the phone forgets it in each case',
  async (_, token, answer, count) => {
    store.dispatch(setSessionField('is_engage_registered', true))
    const requests = answerWith(token, answer)
    // The number goes into the query as it stands. A bare plus sign there would be read as a
    // blank, so the caller passes `%2B`.
    await deleteBusinessNumberToEngage('%2B15550100')
    expect(isRegistered()).toBe(false)
    expect(requests).toHaveLength(count)
    if (count === 2) expect(requests[1]).toMatch(/^DELETE .*&businessPhoneNumber=%2B15550100 Bearer t/)
  },
)

// A refused connection is only logged and the dialler opens all the same. Without a token the call
// ends earlier, with a message and no dialler.
test.each([
  ['connects the call', 't', { body: {} }, ['tel:+15550199']],
  ['cannot connect it', 't', { status: 500, body: {} }, ['tel:+15550199']],
  ['gives no token', undefined, { body: {} }, []],
])('a driver calls his rider, and the service %s', async (_, token, answer, dialled) => {
  const endWait = vi.fn()
  vi.spyOn(ProgressDialog, 'show').mockReturnValue(endWait)
  const open = vi.spyOn(Linking, 'openURL').mockResolvedValue(undefined)
  const toast = vi.spyOn(Snackbar, 'show')
  const requests = answerWith(token, answer)
  await callEnageOnTrip('+15550199')
  // `dialCall` does not wait for the dialler, so `openURL` may be reached only after
  // `callEnageOnTrip` has resolved. Hence the poll.
  await expect.poll(() => open.mock.calls.flat()).toEqual(dialled)
  expect(endWait).toHaveBeenCalledOnce()
  if (token) expect(requests[1]).toContain('"bNumber":"+15550199"')
  expect(toast.mock.calls.map(([{ text }]) => text)).toEqual(
    dialled.length > 0 ? [] : [expect.stringContaining('cannot be made')],
  )
})

test('if the service is slow, the driver gets back to his trip, and his next press does not wait as long', async () => {
  signIn({ isOnline: true })
  await mountStack({})
  // `setTimeout` is not in this list and stays real. The clock is replaced only after the screen
  // is mounted, so mounting runs in real time.
  vi.useFakeTimers({ toFake: ['Date', 'performance', 'setInterval', 'clearInterval'] })
  const open = vi.spyOn(Linking, 'openURL').mockResolvedValue(undefined)
  let answer = (_token: Response) => {}
  const service = vi.spyOn(window, 'fetch').mockImplementation(async address => {
    if (!String(address).endsWith('/token')) return new Response('{}')
    return new Promise(resolve => {
      answer = resolve
    })
  })
  const spinner = page.getByRole('progressbar')
  callEnageOnTrip('+15550199')
  await expect.element(spinner).toBeVisible()
  // Long enough to end the wait of one press, but far below the 120 seconds of `LONGEST_KEPT`, so
  // the pending token request stays usable.
  vi.advanceTimersByTime(20_000)
  await expect.element(page.getByText(/cannot be made/)).toBeVisible()
  await expect.element(spinner).not.toBeInTheDocument()
  // The first press ended with `undefined` from `tooLong`, which leaves `nextToken` in place. This
  // press waits for the same promise, and the answer below serves it. A second token request would
  // make the count at the end 2.
  callEnageOnTrip('+15550199')
  answer(new Response(JSON.stringify({ accessToken: 't' })))
  await expect.poll(() => open.mock.calls.flat()).toEqual(['tel:+15550199'])
  expect(service.mock.calls.filter(([address]) => String(address).endsWith('/token'))).toHaveLength(1)
})

// The field speaks of one particular number, so it must go even when the company is kept.
test('a driver who signs in with another number than before has to register it again', () => {
  store.dispatch(setSessionField('is_engage_registered', true))
  forgetDriver({ keepsCompany: true })
  expect(isRegistered()).toBe(false)
})
