import { expect, test } from 'vitest'
import { openTestPage } from '../../phone/testing/openTestPage'
import { readSealed, writeSealed } from './sealedStorage'
import { getEntry, openVault, putEntry } from './vault'

type Storage = typeof import('./sealedStorage')

const openPage = () => openTestPage<Storage>(new URL('./sealedStorage.ts', import.meta.url).href)

test('a record survives a restart, as plain data', async () => {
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

test('the last of many writes stays, whatever their sizes', async () => {
  const long = 'x'.repeat(500_000)
  await Promise.all([writeSealed('order', { long }), writeSealed('order', 2), writeSealed('order', 'last')])
  const next = await openPage()
  expect(await next.module.readSealed('order')).toBe('last')
})

test.each([false, true])(
  'what is written while the page goes away is there at the next start',
  async atEnd => {
    const first = await openPage()
    await first.module.writeSealed('job', { status: 1 })
    first.module.writeSealed('job', { status: 2 })
    if (atEnd) first.page.addEventListener('pagehide', () => first.module.writeSealed('job', { status: 3 }))
    first.close()

    const second = await openPage()
    expect(await second.module.readSealed('job')).toEqual({ status: atEnd ? 3 : 2 })
    await second.module.writeSealed('job', { status: 4 })
    expect(await readSealed('job')).toEqual({ status: 4 })
  },
)

test('neither the key nor the text can be had from the browser', async () => {
  const { key } = await openVault()
  await writeSealed('secret', { token: 'Token 12345' })
  await expect(crypto.subtle.exportKey('raw', key)).rejects.toThrow()
  const entry = (await getEntry('secret')) as { sealed: ArrayBuffer }
  expect(new TextDecoder().decode(entry.sealed)).not.toContain('Token')
})

test.each([
  [
    'a damaged one',
    async () => {
      await writeSealed('bad', 'good')
      const entry = (await getEntry('bad')) as { sealed: ArrayBuffer }
      new Uint8Array(entry.sealed).fill(0, 0, 1)
      await putEntry('bad', entry)
    },
  ],
  [
    'one moved from another name',
    async () => {
      await writeSealed('other', 'good')
      await putEntry('bad', await getEntry('other'))
    },
  ],
  ['a foreign one', () => putEntry('bad', { hello: 'world' })],
])('an entry that cannot be read counts as none: %s', async (_, spoil) => {
  await spoil()
  expect(await readSealed('bad')).toBeUndefined()
  await writeSealed('bad', 'new')
  expect(await readSealed('bad')).toBe('new')
})
