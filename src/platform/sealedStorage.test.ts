import { expect, test, vi } from 'vitest'
import { type Loss, loseDatabases } from '#/testing/loseDatabases'
import { openTestPage } from '../../phone/testing/openTestPage'
import { readSealed, writeSealed } from './sealedStorage'
import { vault } from './vault'

type Storage = typeof import('./sealedStorage')

const entryOf = (name: string) => vault.use(async ({ read }) => (await read(name))[0])
const appendixOf = (name: string) => vault.use(async ({ read }) => (await read(name))[1])
const putEntry = (name: string, entry: unknown) => vault.use(({ put }) => put(name, entry))

const openPage = () => openTestPage<Storage>(new URL('./sealedStorage.ts', import.meta.url).href)

test('a record is there after a restart, as plain data', async () => {
  const first = await openPage()
  await first.module.writeSealed('plain', {
    token: 'abc',
    none: undefined,
    nothing: null,
    path: [{ lat: 1.5 }],
    at: new Date(0),
  })
  first.close()

  const second = await openPage()
  expect(await second.module.readSealed('plain')).toEqual({
    token: 'abc',
    nothing: null,
    path: [{ lat: 1.5 }],
    at: '1970-01-01T00:00:00.000Z',
  })
  expect(await second.module.readSealed('never written')).toBeUndefined()
})

test('of several writes at once the last one counts, whatever their sizes', async () => {
  const long = 'x'.repeat(500_000)
  await Promise.all([writeSealed('order', { long }), writeSealed('order', 2), writeSealed('order', 'last')])
  const next = await openPage()
  expect(await next.module.readSealed('order')).toBe('last')
})

test.each([false, true])('a record written while the page ends is there at the next start', async atEnd => {
  const first = await openPage()
  await first.module.writeSealed('job', { status: 1 })
  first.module.writeSealed('job', { status: 2 })
  if (atEnd) first.page.addEventListener('pagehide', () => first.module.writeSealed('job', { status: 3 }))
  first.close()

  const second = await openPage()
  expect(await second.module.readSealed('job')).toEqual({ status: atEnd ? 3 : 2 })
  await second.module.writeSealed('job', { status: 4 })
  expect(await readSealed('job')).toEqual({ status: 4 })
})

test('of several records written while the page ends, the last one that has room is there at the next start', async () => {
  const first = await openPage()
  await first.module.writeSealed('full', 'x'.repeat(98))
  // Room is held ready for six times the 100 bytes of this record.
  first.page.addEventListener('pagehide', () => {
    for (const length of [298, 306]) first.module.writeSealed('full', 'y'.repeat(length))
  })
  first.close()
  expect(await readSealed('full')).toHaveLength(298)
})

test.each([1, 2])('a record is read though the database is opened anew meanwhile, %i times', async times => {
  await writeSealed('job', { status: 1 })
  const { get } = IDBObjectStore.prototype
  let left = times
  const reading = vi.spyOn(IDBObjectStore.prototype, 'get').mockImplementation(function (
    this: IDBObjectStore,
    key,
  ) {
    if (left-- > 0) queueMicrotask(vault.close)
    return get.call(this, key)
  })
  const record = await readSealed('job')
  reading.mockRestore()
  expect(record).toEqual({ status: 1 })
})

test('neither the key nor the plain text can be read from the browser', async () => {
  const key = await vault.use(async ({ key }) => key)
  await writeSealed('secret', { token: 'Token 12345' })
  await expect(crypto.subtle.exportKey('raw', key)).rejects.toThrow()
  const entry = (await entryOf('secret')) as { sealed: ArrayBuffer }
  expect(new TextDecoder().decode(entry.sealed)).not.toContain('Token')
})

test.each([
  [
    'a damaged entry',
    async () => {
      await writeSealed('bad', 'good')
      const entry = (await entryOf('bad')) as { sealed: ArrayBuffer }
      new Uint8Array(entry.sealed).fill(0, 0, 1)
      await putEntry('bad', entry)
    },
  ],
  [
    'an entry moved from another name',
    async () => {
      await writeSealed('other', 'good')
      await putEntry('bad', await entryOf('other'))
    },
  ],
  ['an entry of another kind', () => putEntry('bad', { hello: 'world' })],
])('%s cannot be read and counts as missing', async (_, spoil) => {
  await spoil()
  expect(await readSealed('bad')).toBeUndefined()
  await writeSealed('bad', 'new')
  expect(await readSealed('bad')).toBe('new')
})

const asChange = { asChange: true }

test('a record stored as changes reads back whole, whatever has changed', async () => {
  const point = { at: 1 }
  const states = [
    { path: [point], job: { id: 1, note: 'a' }, place: null },
    { path: [point, { at: 2 }, { at: 3 }], job: { id: 1 }, place: { x: 1 } },
    { path: [point, undefined, { at: 2, gap: true }, { at: 3 }], job: [], place: undefined },
    { path: [{ at: 3 }], job: 'none', since: new Date(0) },
  ]
  for (const state of states) {
    await writeSealed('kinds', state, asChange)
    expect(await readSealed('kinds')).toEqual(JSON.parse(JSON.stringify(state)))
  }
  expect(await appendixOf('kinds')).toHaveLength(3)
})

test('for a growing path only the new point is written, and no point is lost when the page ends', async () => {
  const first = await openPage()
  // The records must be created in that page: an object of this window does not count as a plain object there.
  let record: { path: object[] } = first.page.eval('({ path: [] })')
  const add = (time: number) => {
    const point = { latitude: 30.123456, longitude: -40.123456, time }
    record = Object.assign(first.page.eval('({})'), { path: [...record.path, point] })
    return first.module.writeSealed('path', record, asChange)
  }
  for (let time = 0; time < 200; time++) await add(time)
  const pieces = (await appendixOf('path')) as { sealed: ArrayBuffer }[]
  expect(pieces).toHaveLength(199)
  expect(pieces.at(-1)?.sealed.byteLength).toBeLessThan(120)
  add(200)
  first.close()
  expect(await (await openPage()).module.readSealed('path')).toEqual({ path: record.path })
})

test('a small record with many changes is written whole again, which removes the changes', async () => {
  for (let count = 0; count < 100; count++) await writeSealed('small', { count }, asChange)
  expect((await appendixOf('small')).length).toBeLessThan(20)
  expect(await readSealed('small')).toEqual({ count: 99 })
  await writeSealed('small', {})
  expect(await appendixOf('small')).toEqual([])
})

/** Takes the database from a page. If frames do not help either, it has none any more. */
function lose(page: typeof globalThis, loss: Loss, framesHelp = true): void {
  page.eval(`(${loseDatabases})(${JSON.stringify(loss)})`)
  if (!framesHelp) Object.defineProperty(page.HTMLIFrameElement.prototype, 'contentWindow', { value: page })
}

test.each<[Loss, number]>([
  ['fails', 0],
  ['fails late', 0],
  ['hangs', 5000],
])('if the database of a page %s, it reads and writes through a frame', async (loss, time) => {
  const { page, module, close } = await openPage()
  await module.writeSealed('lost', { road: [1] }, asChange)
  for (const road of [
    [1, 2],
    [1, 2, 3],
  ]) {
    lose(page, loss)
    const start = performance.now()
    await module.writeSealed('lost', { road }, asChange)
    expect(performance.now() - start).toBeGreaterThanOrEqual(time)
    expect(await module.readSealed('lost')).toEqual({ road })
  }
  close()
  expect(await readSealed('lost')).toEqual({ road: [1, 2, 3] })
})

test('what cannot be read does not count as missing', async () => {
  await writeSealed('there', 1)
  const { page, module, close } = await openPage()
  lose(page, 'fails', false)
  await expect(module.readSealed('there')).rejects.toThrow('lost')
  close()
})

test('without a database, a record outlives the page if it has grown, but not if it is large', async () => {
  const { page, module, close } = await openPage()
  await module.writeSealed('grown', 'x')
  lose(page, 'fails', false)
  const road = 'x'.repeat(5000)
  await expect(module.writeSealed('grown', road)).rejects.toThrow('lost')
  expect(module.wouldLoseRecord()).toBe(false)
  await expect(module.writeSealed('photo', 'x', { isLarge: true })).rejects.toThrow('lost')
  expect(module.wouldLoseRecord()).toBe(true)
  await expect(module.writeSealed('photo', null, { isLarge: true })).rejects.toThrow('lost')
  expect(module.wouldLoseRecord()).toBe(false)
  close()
  expect(await readSealed('grown')).toBe(road)
})
