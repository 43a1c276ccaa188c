import { afterEach, beforeAll, beforeEach, expect, test } from 'vitest'
import { openTestPage } from '../../phone/testing/openTestPage'
import type { SyncStatus } from './scriptUpdater'

type Updater = typeof import('./scriptUpdater')
type Settings = typeof import('#/base/BuildSettings')

const OLD = 'data:text/javascript,old'
const NEW = 'data:text/javascript,new'
const retry = { maxAttempts: 3, delayInHours: 1 }
const notice = {
  script: NEW,
  mandatory: true,
  files: [
    { path: '/a.js', size: 30 },
    { path: '/b.js', size: 10 },
  ],
}

const curve = { name: 'ECDSA', namedCurve: 'P-256', hash: 'SHA-256' }
const toBase64 = (bytes: ArrayBuffer) => btoa(String.fromCharCode(...new Uint8Array(bytes)))
let keys: CryptoKeyPair
let publicKey: string
let reply: { notice: string; signature: string }
let close = () => {}

async function publish(content: object) {
  const text = JSON.stringify(content)
  const signature = await crypto.subtle.sign(curve, keys.privateKey, new TextEncoder().encode(text))
  reply = { notice: text, signature: toBase64(signature) }
}

beforeAll(async () => {
  keys = await crypto.subtle.generateKey(curve, true, ['sign', 'verify'])
  publicKey = toBase64(await crypto.subtle.exportKey('spki', keys.publicKey))
})
beforeEach(() => publish(notice))
afterEach(() => {
  close()
  localStorage.clear()
})

/** Starts the application with this build. */
async function start(script: string) {
  close()
  const opened = await openTestPage<Updater>(
    new URL('./scriptUpdater.ts', import.meta.url).href,
    `<script type="module" src="${script}"></script>`,
  )
  close = opened.close
  const { page, module } = opened
  const settings: Settings = await page.eval(
    `import('${new URL('../base/BuildSettings.ts', import.meta.url)}')`,
  )
  Object.assign(settings.RunSettings, { UPDATE_URL: '/update', UPDATE_PUBLIC_KEY: publicKey })
  const asked: string[] = []
  page.fetch = async address => {
    const { pathname, search } = new URL(String(address))
    asked.push(pathname + search)
    return pathname === '/update' ? Response.json(reply) : new Response('')
  }
  const events: (SyncStatus | number)[] = []
  const sync = async () => {
    await module.scriptUpdater.sync({
      deploymentKey: 'key',
      rollbackRetry: retry,
      onStatus: status => events.push(status),
      onProgress: ({ received, total }) => events.push(received / total),
    })
    return events.splice(0)
  }
  return { ...opened, updater: module.scriptUpdater, sync, asked }
}

test('loads a new build, and a restart starts it', async () => {
  const before = await start(OLD)
  expect(await before.updater.getLatestUpdate()).toBeUndefined()
  expect(await before.sync()).toEqual(['checking', 'downloading', 0.75, 1, 'installed'])
  expect(before.asked).toEqual(['/update?deployment_key=key', '/a.js', '/b.js'])
  expect(await before.updater.getLatestUpdate()).toEqual({ pending: true, failed: false, mandatory: true })
  const restarted = before.opened()
  await before.updater.restart(true)
  await restarted

  const after = await start(NEW)
  expect(await after.updater.getLatestUpdate()).toEqual({ pending: false, failed: false, mandatory: true })
  await after.updater.confirmStart()
  expect(await after.sync()).toEqual(['checking', 'up to date'])
  const next = await start(NEW)
  expect(await next.updater.getLatestUpdate()).toMatchObject({ pending: false, failed: false })
})

test('ignores an update notice that is not signed with the right key', async () => {
  reply = { ...reply, notice: reply.notice.replace('/a.js', '/evil.js') }
  const { sync, asked } = await start(OLD)
  expect(await sync()).toEqual(['checking', 'failed'])
  expect(asked).toHaveLength(1)
})

test('loads a new build although the line falls silent at each address, and tells of no later try', async () => {
  const { page, updater, sync } = await start(OLD)
  // Time passes a thousand times as fast.
  const { setTimeout, fetch } = page
  const { timeout } = page.AbortSignal
  page.AbortSignal.timeout = limit => timeout.call(page.AbortSignal, limit / 1000)
  Object.assign(page, { setTimeout: (act: () => void, pause = 0) => setTimeout(act, pause / 1000) })
  const silent = new Set<string>()
  page.fetch = (address, request) => {
    if (silent.has(String(address))) return fetch(address, request)
    silent.add(String(address))
    return new Promise((_, reject) => request?.signal?.addEventListener('abort', reject))
  }
  expect(await sync()).toEqual(['checking', 'failed'])
  await expect.poll(() => updater.getLatestUpdate()).toMatchObject({ pending: true })
  expect(silent.size).toBe(3)
  expect(await sync()).toEqual(['checking', 'installed'])
})

test('tells once of an update that two searches have found', async () => {
  const { sync } = await start(OLD)
  const told = (await Promise.all([sync(), sync()])).flat()
  expect(told.filter(event => event === 'installed')).toHaveLength(1)
})

test('an update counts as failed if the old build starts again, and is not tried again at once', async () => {
  const before = await start(OLD)
  await before.sync()
  const restarted = before.opened()
  await before.updater.installNow(retry)
  await restarted

  const after = await start(OLD)
  expect(await after.updater.getLatestUpdate()).toMatchObject({ pending: false, failed: true })
  const tried = localStorage.getItem('script-update')
  await after.updater.installNow(retry)
  expect(localStorage.getItem('script-update')).toBe(tried)
  expect(await after.sync()).toEqual(['checking', 'up to date'])
})

test('an update counts as failed if it has started twice without confirming a good start', async () => {
  await (await start(OLD)).sync()
  await start(NEW)
  const second = await start(NEW)
  expect(await second.updater.getLatestUpdate()).toMatchObject({ failed: true })
})
