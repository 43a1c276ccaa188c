import { afterEach, expect, test, vi } from 'vitest'
import { type Look, showNotification } from './showNotification'

const IPHONE =
  'Mozilla/5.0 (iPhone; CPU iPhone OS 18_7 like Mac OS X) AppleWebKit/605.1.15 Version/26.1 Safari/604.1'

type Shown = { title: string; tag?: string; silent?: boolean | null }

/** An iPhone, as far as its notifications go: a tag replaces none. */
function createIPhone() {
  vi.stubGlobal('navigator', { userAgent: IPHONE })
  const shown: Shown[] = []
  const withTag = (wanted?: string) => shown.filter(({ tag }) => tag === wanted)
  function close(notification: Shown): void {
    expect(withTag(notification.tag), 'the next one shows first').toHaveLength(2)
    shown.splice(shown.indexOf(notification), 1)
  }
  const worker = {
    getNotifications: async ({ tag }: { tag: string }) =>
      withTag(tag).map(each => ({ close: () => close(each) })),
    async showNotification(title: string, { tag, silent }: NotificationOptions) {
      shown.push({ title, tag, silent })
    },
  }
  const show = (title: string, look: Look) =>
    showNotification(worker as unknown as ServiceWorkerRegistration, title, look)
  return { shown, show }
}

afterEach(() => vi.unstubAllGlobals())

test('on an iPhone a notification takes the place of the earlier one, and sounds again only if it should', async () => {
  const { shown, show } = createIPhone()
  await show('Rider', { tag: 'chat', renotify: false })
  await show('Trip', { tag: 'due', renotify: true })
  expect(shown.map(({ silent }) => !!silent)).toEqual([false, false])
  await show('Rider again', { tag: 'chat', renotify: false })
  await show('Trip again', { tag: 'due', renotify: true })
  expect(shown).toEqual([
    { title: 'Rider again', tag: 'chat', silent: true },
    { title: 'Trip again', tag: 'due', silent: false },
  ])
})
