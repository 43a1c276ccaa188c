import type { Page } from 'playwright'

/** All that the page says anywhere but to the platform and its gateways, whose calls carry their secrets beside the address. */
export function overhear(page: Page): string[] {
  const heard: string[] = []
  page.on('console', message => heard.push(message.text()))
  page.on('request', request => {
    const isForPlatform = /\/api\/v3|\/gateways\//.test(request.url())
    heard.push(request.url(), (!isForPlatform && request.postData()) || '')
  })
  return heard
}

/** The live event that a frame of the broker's brings, if there is one. */
export function liveEventIn(frame: string | Buffer): { eventName: string; body: string } | undefined {
  const [message] = String(frame).match(/\{"to_id".*"eventName":"\w+"\}/) ?? []
  return message && JSON.parse(message)
}

/** With another name an event tells the phone nothing, but the broker takes it for delivered and sends it no more. */
const withoutEvent = (frame: string | Buffer, event: string) =>
  Buffer.from(Buffer.from(frame).toString('latin1').replaceAll(event, '-'.repeat(event.length)), 'latin1')

/** Stands between the broker and the phone: it counts the links, notes the events of one name, and can lose them. */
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

/** Whatever the browser keeps for the page, the bytes as letters. */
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

/** Without the signs that addresses and JSON put in the place of others. */
export const decoded = (text: string) =>
  text
    .replace(/%([0-9A-F]{2})/gi, (_, byte) => String.fromCharCode(Number.parseInt(byte, 16)))
    .replaceAll('\\n', '\n')
