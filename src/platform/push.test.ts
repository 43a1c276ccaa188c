/*
 * Checks how a tapped notification reaches the application: from the cache at its start, or on a
 * message from the service worker while it runs. `fetch` plays the desk, which is asked only if
 * the cache yields no tap. The cache outlasts a test, so each test that stores a tap also has it
 * taken out again.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { getInitialNotification, onNotificationOpenedApp } from './push'
import { putTapped } from './pushMessage'
import { HAS_MAIL, type OldMail } from './workerWords'

const answerAtDesk = (answer: () => Promise<Response>) => vi.stubGlobal('fetch', answer)
const tapped = { id: '7', data: { type: 'chat' } }

/** Sends these messages to the page, as the service worker does. */
const say = (...words: (string | OldMail)[]) => {
  for (const data of words) navigator.serviceWorker.dispatchEvent(new MessageEvent('message', { data }))
}

afterEach(() => {
  vi.unstubAllGlobals()
})

test('a tap on a notification just after the page has checked for one is found at the next check', async () => {
  answerAtDesk(async () => Response.json(null))
  // The tap is stored while the lookup is under way, which then still reports an empty cache. If
  // `takeFrom` deleted the entry even so, the second check would find nothing.
  vi.spyOn(Cache.prototype, 'match').mockImplementationOnce(async () => {
    await putTapped(tapped)
    return undefined
  })
  expect(await getInitialNotification()).toBeNull()
  expect(await getInitialNotification()).toEqual(tapped)
})

test('a tapped notification opens the application once', async () => {
  answerAtDesk(async () => Response.json(null))
  await putTapped(tapped)
  expect(await getInitialNotification()).toEqual(tapped)
  // The first check has deleted the entry, so this one goes on to the desk, which has none.
  expect(await getInitialNotification()).toBeNull()
})

test('a tap on a notification opens the application even if the phone has no storage left', async () => {
  vi.spyOn(Cache.prototype, 'put').mockRejectedValueOnce(new DOMException('Full', 'QuotaExceededError'))
  await expect(putTapped(tapped)).resolves.toBeUndefined()
})

// What the desk sends must pass `isMessage`. An object in `message` or a list in `tripId` drops
// the whole message, but `more` is not among the checked fields. A page of HTML makes `json()`
// throw, which also ends in null.
test.each([
  ['the desk has one', async () => Response.json({ id: '1' }), { id: '1' }],
  ['the desk has none', async () => Response.json(null), null],
  ['its text is a record', async () => Response.json({ data: { message: { text: 'Hello' } } }), null],
  ['its trip is a list', async () => Response.json({ data: { tripId: [1, 2] } }), null],
  ['only an unknown field is odd', async () => Response.json({ data: { more: [] } }), { data: { more: [] } }],
  ['the desk sends a page', async () => new Response('<!doctype html>'), null],
  ['nobody answers', () => Promise.reject(new TypeError('Failed to fetch')), null],
])('settles when %s', async (_, answer, expected) => {
  answerAtDesk(answer)
  expect(await getInitialNotification()).toEqual(expected)
})

test('the tap that starts the application waits until the application asks for it', async () => {
  answerAtDesk(async () => Response.json(null))
  await putTapped(tapped)
  // With no listener registered, this word must leave the tap in the cache.
  say(HAS_MAIL)
  expect(await getInitialNotification()).toEqual(tapped)
})

// The boolean tells whether the tap is also stored. In the first two rows both words start a look
// into the cache, but only one look can delete the entry, and the other gets nothing. In the last
// row the message has no `hasMail`, so its own notification goes straight to the listeners.
test.each<[string, boolean, (string | OldMail)[]]>([
  ['this build', true, [HAS_MAIL, { hasMail: true, notification: tapped }]],
  ['the build before', true, [HAS_MAIL, HAS_MAIL]],
  ['a build that only sends the tap and stores it nowhere', false, [{ notification: tapped }]],
])(
  'a running application handles a tap exactly once when told by a worker of %s',
  async (_, isKept, words) => {
    answerAtDesk(async () => Response.json(null))
    const listeners = [vi.fn(), vi.fn()]
    const releases = listeners.map(onNotificationOpenedApp)
    if (isKept) await putTapped(tapped)
    say(...words)
    for (const listener of listeners) await expect.poll(() => listener.mock.calls).toEqual([[tapped]])
    expect(await getInitialNotification()).toBeNull()
    for (const release of releases) release()
  },
)

test('a tap that a page of an earlier build has handled but not removed is ignored at the next start', async () => {
  answerAtDesk(async () => Response.json(null))
  await putTapped(tapped)
  const now = Date.now()
  // Two minutes is more than the 60,000 ms for which a kept tap counts, so it is removed but not
  // returned.
  vi.spyOn(Date, 'now').mockReturnValue(now + 120_000)
  expect(await getInitialNotification()).toBeNull()
})
