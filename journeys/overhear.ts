import type { Page } from 'playwright'

/**
 * Collects all that the page says. Of calls to the platform and the gateways, which need their secrets, only the
 * address.
 */
export function overhear(page: Page): string[] {
  const heard: string[] = []
  page.on('console', message => heard.push(message.text()))
  page.on('request', request => {
    const isForPlatform = /\/api\/v3|\/gateways\//.test(request.url())
    heard.push(request.url(), (!isForPlatform && request.postData()) || '')
  })
  return heard
}

/** The live event in a message of the broker, if there is one. */
export function liveEventIn(frame: string | Buffer): { eventName: string; body: string } | undefined {
  const [message] = String(frame).match(/\{"to_id".*"eventName":"\w+"\}/) ?? []
  return message && JSON.parse(message)
}

/** Renames the event, so that the phone ignores it. The broker takes it for delivered and does not send it again. */
const withoutEvent = (frame: string | Buffer, event: string) =>
  Buffer.from(Buffer.from(frame).toString('latin1').replaceAll(event, '-'.repeat(event.length)), 'latin1')

/** Listens between the broker and the phone. It counts the links, notes the events of one name, and can lose them. */
export async function tapLink(page: Page, event: string) {
  const tap = { links: 0, bodies: [] as string[], loses: false }
  await page.routeWebSocket(/\/mqtt/, phone => {
    tap.links++
    phone.connectToServer().onMessage(frame => {
      const heard = liveEventIn(frame)
      const isWanted = heard?.eventName === event
      if (isWanted) tap.bodies.push(heard.body)
      phone.send(isWanted && tap.loses ? withoutEvent(frame, event) : frame)
    })
  })
  return tap
}

/** All that the browser stores for the page, as one text. */
export const readStorage = (page: Page) =>
  page.evaluate(async () => {
    const settled = <T>(request: IDBRequest<T>) =>
      new Promise<T>((resolve, reject) => {
        request.onsuccess = () => resolve(request.result)
        request.onerror = () => reject(request.error)
      })
    const asText = (_name: string, value: unknown) =>
      value instanceof ArrayBuffer || ArrayBuffer.isView(value)
        ? new TextDecoder('latin1').decode(value as ArrayBuffer)
        : value
    const stored: unknown[] = [{ ...localStorage }, { ...sessionStorage }, document.cookie]
    for (const { name = '' } of await indexedDB.databases()) {
      const database = await settled(indexedDB.open(name))
      for (const store of database.objectStoreNames)
        stored.push(name, store, await settled(database.transaction(store).objectStore(store).getAll()))
    }
    return JSON.stringify(stored, asText)
  })

/** Undoes how addresses and JSON write some characters, such as "%20" for a space. */
export const decoded = (text: string) =>
  text
    .replace(/%([0-9A-F]{2})/gi, (_, byte) => String.fromCharCode(Number.parseInt(byte, 16)))
    .replaceAll('\\n', '\n')
