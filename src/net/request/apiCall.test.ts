/*
 * Makes calls through `apiCall` against a stubbed server and notes what they cause: callbacks, log
 * records, reports to the operators, toasts and session handlers. All of it lands in `events`, one
 * list in order of time, so the tests check the sequence as well as the content. `beforeEach`
 * signs a driver in and puts the spies in place; a test that needs another session sets it before
 * the call. The first group looks at the request as the server got it, the second at how the call
 * ends.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { NavigationService } from '#/core/navigation/NavigationService'
import { RESTORE_SLICES } from '#/core/store/actions'
import { type SessionRecord, store } from '#/core/store/store'
import { RemoteLogModule } from '#/net/reports/RemoteLogModule'
import { Slack } from '#/net/reports/Slack'
import { keepSilent, stubServer } from '#/testing/stubServer'
import { waitFor } from '#/testing/waitFor'
import { Snackbar } from '#/ui/dialogs/Snackbar'
import { type ApiRequestOptions, PathIds } from './ApiRequestOptions'
import { apiCall } from './apiCall'
import { appConfig } from './Environment'
import { sessionHandlers } from './judge'
import { hasOpenCall } from './openCalls'

/**
 * The manufacturer has Cyrillic letters and quotes, to show that the device header can carry them.
 */
const session: SessionRecord = {
  ...store.getState().session,
  token: 'Bearer T0KEN',
  is_logged_in: true,
  user: { id: 7 },
  company: { company_id: 3, company_uuid: 'C0MPANY' },
  language: { id: 2, name: 'Español', keyword: 'es' },
  current_location: { region: { latitude: 30.5, longitude: -40.25 } },
  deviceInfo: {
    DeviceVersion: '1',
    DeviceVersionName: '1.0',
    DeviceManufacturer: 'Фон "X"',
    DeviceIpAddress: '',
    DeviceId: 'phone',
    publicIp: '',
  },
}

/**
 * The change is laid over the full session above, not over the current state, so earlier changes
 * do not add up.
 */
const setSession = (change?: Partial<SessionRecord>) =>
  store.dispatch({ type: RESTORE_SLICES, payload: { session: { ...session, ...change } } })

/** All that happened during the call, in order. */
let events: unknown[][] = []
/**
 * Makes a function that writes its name and arguments to the list: `note('error')('Too late', -1,
 * false)` adds `['error', 'Too late', -1, false]`. It serves both as a callback and as the body of
 * a spy.
 */
const note =
  (name: string) =>
  (...details: unknown[]) => {
    events.push([name, ...details])
  }

beforeEach(() => {
  events = []
  setSession()
  // Keeps only priority, tag and error message. A success has no message, so its entry ends with
  // undefined.
  vi.spyOn(RemoteLogModule, 'remoteLog').mockImplementation((tag, { errorMsg }, priority) =>
    note('log')(priority, tag, errorMsg),
  )
  vi.spyOn(Slack, 'post').mockImplementation(async fields => note('report')(fields))
  vi.spyOn(Snackbar, 'show').mockImplementation(({ text }) => note('toast')(text))
  vi.spyOn(NavigationService, 'navigate').mockImplementation(note('navigate'))
  // `unknown` is not replaced here; the test that needs it does so itself.
  vi.spyOn(sessionHandlers, 'expired').mockImplementation(note('expired'))
  vi.spyOn(sessionHandlers, 'unavailable').mockImplementation(note('unavailable'))
  vi.spyOn(sessionHandlers, 'outage').mockImplementation(note('outage'))
})

afterEach(() => {
  // Only some tests use the fake clock. Turning it off here works even if such a test fails
  // halfway.
  vi.useRealTimers()
  vi.restoreAllMocks()
})

/**
 * Failures are always noted, while a test may pass its own success callback.
 */
const call = (
  options: Partial<ApiRequestOptions> = {},
  onSuccess: (data: unknown) => void = note('success'),
) => apiCall({ endPoint: 'v3.2/trip', baseUrl: '/api/', ...options }, onSuccess, note('error'))

/**
 * Compares the whole list, so an event too many fails the test just as a lacking one does. It
 * waits, because a log record may follow the callback.
 */
const expectEvents = (...expected: unknown[][]) => waitFor(() => expect(events).toEqual(expected))

/** Makes a call that succeeds, and returns the request as the server got it. */
async function requestOf(options: Partial<ApiRequestOptions>) {
  // Must come before the call, which would otherwise find no stubbed server.
  const server = stubServer()
  await call(options)
  await expectEvents(['success', undefined], ['log', 4, 'Success', undefined])
  const [request] = server.requests
  if (!request) throw new Error('Nothing was sent')
  return request
}

describe('what is sent', () => {
  test('a post carries its parameters in the address and as JSON, under the standard headers', async () => {
    vi.spyOn(NavigationService, 'getRoute').mockReturnValue({ key: 'k', name: 'MainHome' })
    const request = await requestOf({
      params: { status: 3, tags: ['a b', 'ü'], place: { lat: 1 }, none: null, absent: undefined },
    })
    expect(request.url.pathname).toBe('/api/v3.2/trip')
    // In the address a list becomes one "tags[]" pair for each member and a record becomes JSON,
    // while null and undefined are left out.
    expect([...request.url.searchParams]).toEqual([
      ['status', '3'],
      ['tags[]', 'a b'],
      ['tags[]', 'ü'],
      ['place', '{"lat":1}'],
    ])
    // The body keeps null. Undefined is lost, because JSON has no form for it.
    expect(request.body).toEqual({ status: 3, tags: ['a b', 'ü'], place: { lat: 1 }, none: null })

    // These two are taken out to be checked on their own. The rest is compared as a whole, so an
    // extra header would be noticed.
    const { device_info = '', app_info = '', ...headers } = request.headers
    expect(headers).toEqual({
      'Content-Type': 'application/json',
      Authorization: 'Bearer T0KEN',
      Accept: 'application/json',
      apikey: 'C0MPANY',
      'Accept-Language': 'es',
      validation: expect.stringMatching(/^\d{40}$/),
      user_id: '7',
    })
    // Header values must stay within printable ASCII, so the Cyrillic letters have to be written
    // as JSON escapes. Parsing the header gives the same record back.
    expect(device_info).toMatch(/^[ -~]+$/)
    expect(JSON.parse(device_info)).toEqual(session.deviceInfo)
    // Compared as text, so the order of the members counts: the position follows the user type.
    expect(app_info).toBe(
      '{"user_type":"2","latitude":30.5,"longitude":-40.25,"device_type":"A","platform":"driver_web",' +
        '"screen":"MainHome","network_type":"unknown"}',
    )
  })

  test('before anybody has signed in, a call carries the edition’s own key', async () => {
    // Clears all that the headers are built from, to show what takes its place: an empty
    // authorization, the edition's key, English, and the position 0, 0.
    setSession({
      token: '',
      user: {},
      company: {},
      language: undefined,
      deviceInfo: undefined,
      current_location: undefined,
    })
    // Zero is a value and must appear in the address; only absent parameters are left out.
    const request = await requestOf({ method: 'get', params: { timestamp: 0 } })
    expect(request).toMatchObject({ method: 'GET', body: undefined })
    expect(request.url.search).toBe('?timestamp=0')
    expect(request.headers).toMatchObject({
      Authorization: '',
      apikey: EditionConfig.uuid,
      'Accept-Language': 'en',
      device_info: '{}',
      app_info: expect.stringContaining('"latitude":0,"longitude":0'),
    })
    // Without a driver the header is left out, not sent empty.
    expect(request.headers).not.toHaveProperty('user_id')
  })

  // Slashes, question marks and hashes are escaped, so that an id cannot add segments or a query.
  // ".." is escaped twice, because a URL parser reads "%2E%2E" as the parent folder as well.
  // `PathIds` gives one segment for each id, and null adds none.
  test.each([
    [42, 'v3.2/trip/42'],
    ['a/b?c#d', 'v3.2/trip/a%2Fb%3Fc%23d'],
    ['..', 'v3.2/trip/%252E%252E'],
    [new PathIds(7, 9), 'v3.2/trip/7/9'],
    [null, 'v3.2/trip'],
  ])('the id %j stays one segment of the path', async (_path, path) => {
    // `_path` and `company_uuid` steer the call: they show up in the path and in the key header,
    // but neither in the query nor in the body.
    const params = { _path, company_uuid: 'OTHER', status: 3 }
    const request = await requestOf({ method: 'put', params })
    expect(request.url.pathname).toBe(`/api/${path}`)
    expect(request.url.search).toBe('?status=3')
    expect(request.body).toEqual({ status: 3 })
    expect(request.headers.apikey).toBe('OTHER')
    // The caller's object must be unchanged, so the two members may only be taken out of a copy.
    expect(params).toEqual({ _path, company_uuid: 'OTHER', status: 3 })
  })

  // None of these is an id. A plain list is refused where `PathIds` is taken, and so is a
  // `PathIds` with a gap. A bare word such as "end" could turn the path into that of another call.
  test.each([
    [['schedule_cancel', 7]],
    [[]],
    [{ id: 7 }],
    [''],
    ['end'],
    ['Tolls'],
    [new PathIds(undefined, 9)],
  ])('with %j in place of an id nothing is sent, and the call fails', async _path => {
    // The server would say yes, so the failure below cannot come from a reply.
    const server = stubServer({ body: { status: 1 } })
    const onError = vi.fn()
    // Calls `apiCall` directly with a mock of its own, so that the number of error callbacks can
    // be checked too.
    await apiCall(
      { baseUrl: '/api/', endPoint: 'v3.2/trip', method: 'put', params: { _path } },
      vi.fn(),
      onError,
    )
    expect(onError).toHaveBeenCalledExactlyOnceWith('Something went wrong')
    expect(server.requests).toEqual([])
  })

  test('secrets and long texts are sent only in the body, not in the address', async () => {
    // A secret keeps its parameter out of the address even when it is nested, as in `card`, or
    // inside JSON text, as in `documents`. Length counts after escaping: 334 letters make 2004
    // characters and are left out, while 330 make 1980 and stay.
    const params = {
      phone_number: '5550100',
      password: 'pa55word',
      otp: '1234',
      device_id: 'push',
      card: { cvv: '123' },
      account_number: '4711',
      documents: '[{"document_path":"https://photos.example/1.jpg"}]',
      trip_path: 'x'.repeat(2001),
      // Each of these letters takes six characters in an address.
      description: 'ж'.repeat(334),
      title: 'ж'.repeat(330),
    }
    const request = await requestOf({ params })
    expect(Object.fromEntries(request.url.searchParams)).toEqual({
      phone_number: '5550100',
      title: params.title,
    })
    // The body carries everything, unmasked: masking is for logs and reports, not for the request.
    expect(request.body).toEqual(params)
  })

  test('a form is sent as it is', async () => {
    const form = new FormData()
    form.set('photo', new Blob(['x']), 'photo.jpg')
    const request = await requestOf({ params: form })
    // The very same object, not a copy or a JSON form of it.
    expect(request.body).toBe(form)
    // The browser adds this header itself, with the line that separates the fields.
    expect(request.headers).not.toHaveProperty('Content-Type')
  })

  test('a call is sent even if the description of driver and phone fails', async () => {
    // `appInfo` asks for the open screen, so this makes the description of the application fail
    // while the headers are built.
    vi.spyOn(NavigationService, 'getRoute').mockImplementation(() => {
      throw new Error('No navigator')
    })
    const { headers } = await requestOf({})
    expect(headers).toMatchObject({ Authorization: 'Bearer T0KEN' })
    // The header is dropped as a whole, and the call goes out without it.
    expect(Object.keys(headers)).not.toContain('app_info')
  })

  // The service's own address counts only in "local" or when forced. Otherwise the call goes to
  // the base address of the environment, here on the page's own origin.
  test.each([
    ['local', false, 'https://trips.test/api/v3.2/trip'],
    ['live', false, `${location.origin}/api/v3.2/trip`],
    ['dev', false, `${location.origin}/api/v3.2/trip`],
    ['live', true, 'https://trips.test/api/v3.2/trip'],
  ] as const)('in the environment %s, forced %s, it goes to %s', async (environment, forceLive, address) => {
    // Replaced as a getter, so the environment has to be read when the call is made.
    vi.spyOn(appConfig, 'CURRENT_ENV', 'get').mockReturnValue(environment)
    const request = await requestOf({ baseUrl: 'https://trips.test/api/', forceLive })
    expect(request.url.href).toBe(address)
  })
})

describe('how it ends', () => {
  const wrong = 'Something went wrong'

  // Each row gives the reply and then all events in order. A refusal that the server words itself
  // is logged with priority 4, and `onError` gets its code, or -1 if it names none; the third
  // argument is true only for maintenance. A reply that is no proper answer is logged with 6 and
  // gives `onError` a message without a code. `answerOf` relies on this difference. Status 401
  // calls neither callback and goes to the session handler.
  test.each<[name: string, status: number, body: unknown, expected: unknown[][]]>([
    [
      'success as text',
      200,
      { status: '1', data: { id: 5 } },
      [
        ['success', { id: 5 }],
        ['log', 4, 'Success', undefined],
      ],
    ],
    [
      'success under its other name',
      200,
      { success: true },
      [
        ['success', undefined],
        ['log', 4, 'Success', undefined],
      ],
    ],
    [
      'a refusal with a message',
      200,
      { status: 0, message: 'Too late', error: ['Other'] },
      [
        ['log', 4, 'Error', 'Too late'],
        ['error', 'Too late', -1, false],
      ],
    ],
    [
      'a refusal with a list of errors and a code',
      200,
      { status: 0, error: ['Known number', 'Other'], error_code: 402 },
      [
        ['log', 4, 'Error', 'Known number'],
        ['error', 'Known number', 402, false],
      ],
    ],
    ['a refusal without a text', 200, { status: 0 }, [['error', wrong, -1, false]]],
    [
      'a refusal without a status',
      200,
      { message: 'Too late' },
      [
        ['log', 4, 'Error', 'Too late'],
        ['error', 'Too late', -1, false],
      ],
    ],
    ...[
      ['a page instead of a record', '<html></html>'],
      ['a warning before the record', '<b>Notice</b>: Undefined index {"status":1,"data":{}}'],
      [
        'a record that says neither yes nor no',
        { status: null, success: '', data: {}, under_maintainance: 'N' },
      ],
    ].map(([name, body]): [string, number, unknown, unknown[][]] => [
      `${name}, which is no answer`,
      200,
      body,
      [
        ['log', 6, 'Error', 'The reply cannot be read'],
        ['error', wrong],
      ],
    ]),
    [
      'maintenance',
      200,
      { status: 0, message: 'Back soon', under_maintainance: 'Y' },
      [
        ['log', 4, 'Error', 'Back soon'],
        ['navigate', 'UnderMaintainance', { message: 'Back soon' }],
        ['error', 'Back soon', -1, true],
      ],
    ],
    [
      'maintenance, and no other word',
      200,
      { under_maintainance: 'Y' },
      [
        ['navigate', 'UnderMaintainance', { message: undefined }],
        ['error', wrong, -1, true],
      ],
    ],
    [
      'another good status with an error',
      202,
      { error: ['Queue is full'] },
      [
        ['log', 6, 'Error', 'Queue is full'],
        ['error', 'Queue is full'],
      ],
    ],
    [
      'a gateway that cannot find the server',
      202,
      { error: [`Unable to resolve host ${location.hostname}`] },
      [
        ['log', 6, 'Error', `Unable to resolve host ${location.hostname}`],
        ['error', 'Please check your internet connection.'],
      ],
    ],
    [
      'another good status without errors',
      201,
      { status: 1, data: {} },
      [
        ['log', 6, 'Error', wrong],
        ['error', wrong],
      ],
    ],
    [
      'an unknown token',
      401,
      { message: 'No' },
      [['expired'], ['log', 5, 'SessionExpired', '{"message":"No"}']],
    ],
    [
      'an outage',
      503,
      '',
      [
        ['log', 6, 'Error', 'The server answered with status 503'],
        ['error', wrong],
        ['outage', false],
      ],
    ],
    [
      'a broken server',
      500,
      { status: 1 },
      [
        ['log', 6, 'Error', 'The server answered with status 500'],
        ['error', wrong],
      ],
    ],
  ])('%s', async (_name, status, body, expected) => {
    stubServer({ status, body })
    await call()
    await expectEvents(...expected)
  })

  test('a newcomer is told of an outage in place of the caller', async () => {
    // Only the flag changes; the token is still there. Compare the outage above, where a signed-in
    // driver gets the error callback and `outage`: here the handler takes the place of callback
    // and log record.
    setSession({ is_logged_in: false })
    stubServer({ status: 503 })
    await call()
    await expectEvents(['unavailable'])
  })

  test('a newcomer whose token is refused: the call is sent without it first, and only then he must prove who he is', async () => {
    setSession({ is_logged_in: false })
    const server = stubServer({ status: 401, body: '' })
    // The first 401 makes the call go out again without its token. After the second the handler is
    // asked and repeats the call, and after the third it is asked again and gives up.
    vi.spyOn(sessionHandlers, 'unknown').mockImplementation(({ repeat, fail }) => {
      // The number of requests so far picks the step: two lead to a repeat, three to the failure.
      if (server.requests.length < 3) repeat(note('answered'))
      else fail('Who are you?')
    })
    await call()
    await expectEvents(
      ...[1, 2].map(() => ['log', 5, 'SessionExpired', '']),
      ['answered'],
      ['error', 'Who are you?', -1],
      ['log', 5, 'SessionExpired', ''],
    )
    // Once refused, the token is not sent again, not even by the handler's repeat.
    expect(server.requests.map(({ headers }) => headers.Authorization)).toEqual(['Bearer T0KEN', '', ''])
  })

  test('a success callback that throws makes the call fail, and is reported to the operators', async () => {
    stubServer({ body: { status: 1, data: { id: 5, token: 'T0KEN' } } })
    // The id is there to show that the report names the whole path, "v3.2/trip/9".
    await call({ params: { _path: 9 } }, () => {
      throw new Error('No such member')
    })
    // The operators get the reply with its token masked, and the log gets the thrown message. The
    // caller only hears the general text, although the server had said yes.
    await expectEvents(
      [
        'report',
        {
          event: 'Error in onsuccess',
          endpoint: 'v3.2/trip/9',
          message: 'No such member',
          data: { status: 1, data: { id: 5, token: '********' } },
        },
      ],
      ['log', 6, 'Error', 'No such member'],
      ['error', wrong],
    )
  })

  test('without a reply', async () => {
    // Rejects as the browser does when the network fails, so there is no status to judge.
    vi.spyOn(window, 'fetch').mockRejectedValue(new TypeError('Failed to fetch'))
    await call()
    await expectEvents(['log', 6, 'Error', 'TypeError: Failed to fetch'], ['error', wrong])
  })

  // Each status takes another way through the code: a success whose callback throws, an odd good
  // status, a refused token and a broken server.
  test.each([200, 202, 401, 500])(
    'no record and no report of a reply with status %s holds a secret',
    async status => {
      // The same word stands in the session, the parameters, the reply and a JSON text inside the
      // reply, so one search finds a leak from any of them.
      const secrets = { password: 'S3CRET', otp: 'S3CRET', company_uuid: 'S3CRET', token: 'S3CRET' }
      setSession({ token: 'S3CRET', company: { company_uuid: 'S3CRET' } })
      stubServer({ status, body: { status: 1, data: { user: secrets, settings: JSON.stringify(secrets) } } })
      const write = vi.mocked(RemoteLogModule.remoteLog)
      await call(
        { params: { phone_number: '5550100', card_no: 'S3CRET', cvv: 'S3CRET', ...secrets } },
        () => {
          throw new Error('Reported')
        },
      )
      await waitFor(() => expect(write).toHaveBeenCalledOnce())
      const written = JSON.stringify([write.mock.calls, vi.mocked(Slack.post).mock.calls])
      // The phone number is no secret and must be there. It proves that the parameters were
      // written at all, so that the next check means something.
      expect(written).toContain('5550100')
      expect(written).not.toContain('S3CRET')
    },
  )

  test.each([
    [undefined, 60_000],
    [180_000, 180_000],
  ])('with the time-out %s it is given up after %s ms, with one report', async (timeout, limit) => {
    // The fake clock must run before the call is made, or the call's timer would be a real one.
    vi.useFakeTimers()
    keepSilent()
    await call({ timeout })
    // One millisecond short of the limit nothing may have happened yet; the next one ends the
    // call.
    await vi.advanceTimersByTimeAsync(limit - 1)
    expect(events).toEqual([])
    await vi.advanceTimersByTimeAsync(1)
    const message = `No reply within ${limit} ms`
    // The operators hear of it once, with the limit that applied, while the caller gets only the
    // general text.
    expect(events).toEqual([
      ['report', { event: 'Timeout in Api', endpoint: 'v3.2/trip', message, timeout: limit }],
      ['log', 6, 'Error', message],
      ['error', wrong],
    ])
  })

  // Only a change on which the driver's work depends counts as open. The first row names no
  // method, so it is a post.
  test.each([
    ['a change', {}, true],
    ['a question', { method: 'get' }, false],
    ['a change on which his work does not depend', { isAside: true }, false],
  ] as const)('the driver may wait for the answer to %s', async (_, options, isOpen) => {
    vi.useFakeTimers()
    keepSilent()
    await call(options)
    expect(hasOpenCall()).toBe(isOpen)
    await vi.advanceTimersByTimeAsync(60_000)
    // The time-out closes the call as well, so a silent server cannot leave it open for good.
    expect(hasOpenCall()).toBe(false)
  })

  test('after it was cancelled: no callback and no log record', async () => {
    vi.useFakeTimers()
    const fetch = keepSilent()
    const handle = await call()
    // The handle is optional, because a call that was never sent returns none.
    handle?.cancel()
    // Well past the time-out of 60 seconds, so that a timer left running would show up as a report
    // and an error.
    await vi.advanceTimersByTimeAsync(100_000)
    expect(fetch.mock.lastCall?.[1]?.signal?.aborted).toBe(true)
    expect(events).toEqual([])
  })

  test('without a connection nothing is sent', async () => {
    vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
    const server = stubServer()
    await call()
    // The toast has already told the driver, so the error text is empty. `answerOf` does not make
    // a `NoAnswer` of it, because nothing was sent. No wait is needed: both events are there when
    // the call returns.
    expect(events).toEqual([
      ['toast', 'Please check your internet connection.'],
      ['error', ''],
    ])
    expect(server.requests).toEqual([])
  })

  test('without the token that it needs nothing is sent and the session ends', async () => {
    setSession({ token: '' })
    const server = stubServer()
    // No handle comes back and neither callback runs, so a caller cannot count on hearing from
    // such a call.
    expect(await call({ tokenRequired: true })).toBeUndefined()
    expect(events).toEqual([['expired']])
    expect(server.requests).toEqual([])
  })
})
