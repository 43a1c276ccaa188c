import type { Page } from 'playwright'
import { expect, journey } from './journey'
import { button, choosePassword, enterCode, enterNumber, home, openFirstTime } from './steps'

const PASSWORD = 'quokka4711!'

/** All that the page says anywhere but to the platform itself, whose calls carry their secrets beside the address. */
function overhear(page: Page): string[] {
  const heard: string[] = []
  page.on('console', message => heard.push(message.text()))
  page.on('request', request => {
    const isForPlatform = request.url().includes('/api/v3')
    heard.push(request.url(), (!isForPlatform && request.postData()) || '')
  })
  return heard
}

/** Whatever the browser keeps for the page, the bytes as letters. */
const readStorage = (page: Page) =>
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
const decoded = (text: string) =>
  text
    .replace(/%([0-9A-F]{2})/gi, (_, byte) => String.fromCharCode(Number.parseInt(byte, 16)))
    .replaceAll('\\n', '\n')

journey('no password, code, token or key is logged, posted or stored', async ({ page, desk }) => {
  const heard = overhear(page)
  const driver = await desk.driver('no password yet')
  await page.clock.install()
  await openFirstTime(page)
  await enterNumber(page, driver)
  await expect(button(page, 'VERIFY')).toBeVisible()
  const code = await desk.codeOf(driver)
  await enterCode(page, code)
  await choosePassword(page, PASSWORD)
  // A call that takes too long makes the application send an error report.
  await desk.do('disturb', { answer: 'no answer', path: 'driver/detail' })
  await button(page, 'CONTINUE').click()
  const called = async () => JSON.stringify(await desk.log())
  await expect.poll(called).toContain('/api/v3/driver/detail/')
  await page.clock.fastForward('01:00')
  await expect(home(page)).toBeVisible()
  await page.clock.fastForward('00:05')
  const written = async () =>
    JSON.stringify((await desk.log()).filter(({ kind }) => kind === 'log' || kind === 'report'))
  await expect.poll(written).toContain('Timeout in Api')
  await expect.poll(written).toContain('/api/v3/driver/detail/')

  const platform = await called()
  const [, token = ''] = /"type":"Bearer","token":"([^"]+)"/.exec(platform) ?? []
  const [, apiKey = ''] = /"company_uuid":"([^"]+)"/.exec(platform) ?? []
  const everything = decoded(heard.join('\n') + (await written())) + (await readStorage(page))
  for (const known of [driver.phone_number, 'sealed-storage']) expect(everything).toContain(known)
  for (const secret of [PASSWORD, token, apiKey, code]) {
    expect(secret).not.toBe('')
    expect(platform).toContain(secret)
    expect(everything).not.toMatch(new RegExp(`(?<!\\w)${secret}(?!\\w)`))
  }
})
