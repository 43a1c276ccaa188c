/*
 * Checks how `PermissionsAndroid` turns the browser's answers into react-native's. The browser's
 * functions are replaced, so each test decides what the driver answers and what the browser
 * reveals. Answers also persist in `localStorage`, in `phoneSwitches` and in the module itself, so
 * the tests clear the first two and load a fresh module where the third matters.
 */
import { phoneSwitches } from 'phone-views'
import { PermissionsAndroid } from 'react-native'
import { afterEach, expect, test, vi } from 'vitest'

const { ACCESS_FINE_LOCATION, ACCESS_COARSE_LOCATION, POST_NOTIFICATIONS, READ_CONTACTS } =
  PermissionsAndroid.PERMISSIONS

/**
 * Sets separately what the browser reports as its state and how the search for a position ends,
 * because the two can disagree.
 */
function answerAs(state: PermissionState, errorCode?: number) {
  const status = Object.assign(new EventTarget(), { state, name: 'geolocation', onchange: null })
  vi.spyOn(navigator.permissions, 'query').mockResolvedValue(status as PermissionStatus)
  vi.spyOn(navigator.geolocation, 'getCurrentPosition').mockImplementation((onPosition, onError) => {
    if (errorCode) onError?.({ code: errorCode, PERMISSION_DENIED: 1 } as GeolocationPositionError)
    else onPosition({} as GeolocationPosition)
  })
}

afterEach(() => {
  vi.restoreAllMocks()
  phoneSwitches.permissions = {}
  // A remembered position would otherwise turn "prompt" into "granted" in the next test.
  localStorage.clear()
})

// The columns are the reported state, the error code, the result of `request` and that of `check`.
// Code 3 is a timeout, not a refusal, so it counts as allowed. In the third row `check` is true
// only because the allowed question was remembered.
test.each([
  ['allows it', 'granted', undefined, 'granted', true],
  ['allows it and the phone finds no position', 'granted', 3, 'granted', true],
  ['allows it, and the browser does not say so', 'prompt', undefined, 'granted', true],
  ['closes the question', 'prompt', 1, 'denied', false],
  ['refuses', 'denied', 1, 'never_ask_again', false],
] as const)('the driver is asked for his position and %s', async (_, state, errorCode, answer, isGiven) => {
  answerAs(state, errorCode)
  expect(await PermissionsAndroid.request(ACCESS_FINE_LOCATION)).toBe(answer)
  expect(await PermissionsAndroid.check(ACCESS_FINE_LOCATION)).toBe(isGiven)
})

test('what follows on the question for a position may ask for one itself', async () => {
  answerAs('granted')
  let isSearching = false
  vi.mocked(navigator.geolocation.getCurrentPosition).mockImplementation(onPosition => {
    setTimeout(() => {
      // A browser ends its search only after all that its callback sets off at once.
      isSearching = true
      // This timer is set before the callback runs, so a `request` that settles by a timer of its
      // own comes after it and finds the search ended.
      setTimeout(() => {
        isSearching = false
      })
      onPosition({} as GeolocationPosition)
    })
  })
  await PermissionsAndroid.request(ACCESS_FINE_LOCATION)
  expect(isSearching).toBe(false)
})

test('the driver is asked for notifications at his next touch, and not again after that', async () => {
  let state: NotificationPermission = 'default'
  vi.spyOn(Notification, 'permission', 'get').mockImplementation(() => state)
  vi.spyOn(navigator.userActivation, 'isActive', 'get').mockReturnValue(false)
  const ask = vi.spyOn(Notification, 'requestPermission').mockImplementation(async () => state)
  // Both requests wait for the same click and share one question.
  const answers = [1, 2].map(() => PermissionsAndroid.request(POST_NOTIFICATIONS))
  expect(ask).not.toHaveBeenCalled()
  expect(await PermissionsAndroid.check(POST_NOTIFICATIONS)).toBe(false)
  state = 'granted'
  // The second click shows that the listener has gone after the first.
  for (let clicks = 0; clicks < 2; clicks++) document.body.click()
  expect(await Promise.all(answers)).toEqual(['granted', 'granted'])
  expect(ask).toHaveBeenCalledOnce()
  expect(await PermissionsAndroid.check(POST_NOTIFICATIONS)).toBe(true)
})

test.each([
  ['he has answered it', 'default', 0],
  ['the browser has refused it in his name', 'denied', 0],
  ['it has stood open for ten seconds', undefined, 10_000],
] as const)('the driver has seen the question for notifications when %s', async (_, answer, wait) => {
  // The question and the promise that it was seen exist once per module. A new query in the
  // address loads a separate copy, which no earlier test has used.
  const fresh = `/phone/PermissionsAndroid.ts?${crypto.randomUUID()}`
  const { PermissionsAndroid, sawNotificationQuestion } = await import(/* @vite-ignore */ fresh)
  vi.useFakeTimers()
  vi.spyOn(Notification, 'permission', 'get').mockReturnValue('default')
  vi.spyOn(navigator.userActivation, 'isActive', 'get').mockReturnValue(false)
  vi.spyOn(Notification, 'requestPermission').mockReturnValue(
    answer ? Promise.resolve(answer) : new Promise(() => {}),
  )
  const seen = vi.fn()
  sawNotificationQuestion.then(seen)
  PermissionsAndroid.request(POST_NOTIFICATIONS)
  // Until his next click the browser does not even ask.
  await vi.advanceTimersByTimeAsync(60_000)
  expect(seen).not.toHaveBeenCalled()
  document.body.click()
  // For the open question this stops at 9999 milliseconds, when it must not count yet, and the
  // next step completes the 10,000. An answered one counts without any wait.
  await vi.advanceTimersByTimeAsync(Math.max(wait - 1, 0))
  expect(seen).toHaveBeenCalledTimes(wait ? 0 : 1)
  await vi.advanceTimersByTimeAsync(1)
  expect(seen).toHaveBeenCalledOnce()
  vi.useRealTimers()
})

test('`phoneSwitches` can answer in place of the driver', async () => {
  answerAs('granted')
  phoneSwitches.permissions[ACCESS_FINE_LOCATION] = 'denied'
  expect(
    await PermissionsAndroid.requestMultiple([ACCESS_FINE_LOCATION, ACCESS_COARSE_LOCATION, READ_CONTACTS]),
  ).toEqual({
    [ACCESS_FINE_LOCATION]: 'denied',
    [ACCESS_COARSE_LOCATION]: 'granted',
    [READ_CONTACTS]: 'granted',
  })
  expect(await PermissionsAndroid.check(ACCESS_FINE_LOCATION)).toBe(false)
})
