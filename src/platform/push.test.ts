import { afterEach, expect, test, vi } from 'vitest'
import { getInitialNotification, onNotificationOpenedApp } from './push'
import { putTapped } from './pushMessage'

const start = location.href
const answerAtDesk = (answer: () => Promise<Response>) => vi.stubGlobal('fetch', answer)

/** Starts the module anew in a page that was opened for a tapped notification. */
async function openByTap(): Promise<typeof import('./push')> {
  const address = new URL(start)
  address.searchParams.set('notification', '')
  history.replaceState(history.state, '', address)
  return import(/* @vite-ignore */ `${new URL('./push.ts', import.meta.url)}?start=${crypto.randomUUID()}`)
}

afterEach(() => {
  history.replaceState(history.state, '', start)
  vi.unstubAllGlobals()
})

test('a notification opens the application, once, and leaves nothing of it in the address', async () => {
  answerAtDesk(async () => Response.json(null))
  const tapped = { id: '7', data: { type: 'chat' } }
  await putTapped(tapped)
  const { getInitialNotification } = await openByTap()
  expect(await getInitialNotification()).toEqual(tapped)
  expect(location.href).toBe(start)
  const later = await openByTap()
  expect(await later.getInitialNotification()).toBeNull()
})

test('a notification opens the application of a phone without room, too', async () => {
  vi.spyOn(Cache.prototype, 'put').mockRejectedValueOnce(new DOMException('Full', 'QuotaExceededError'))
  await expect(putTapped({ id: '7', data: { type: 'chat' } })).resolves.toBeUndefined()
})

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

test('tells of a tap while the application runs, until it is released', () => {
  const listener = vi.fn()
  const release = onNotificationOpenedApp(listener)
  const send = (data: unknown) => navigator.serviceWorker.dispatchEvent(new MessageEvent('message', { data }))
  send({ notification: { id: '2' } })
  send({ other: 'news' })
  release()
  send({ notification: { id: '3' } })
  expect(listener.mock.calls).toEqual([[{ id: '2' }]])
})
