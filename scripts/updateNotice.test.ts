import { generateKeyPairSync, webcrypto } from 'node:crypto'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { build, createLogger } from 'vite'
import { expect, onTestFinished, test, vi } from 'vitest'
import { updateNotice } from './updateNotice'

const makeKeys = () =>
  generateKeyPairSync('ec', {
    namedCurve: 'P-256',
    privateKeyEncoding: { format: 'der', type: 'pkcs8' },
    publicKeyEncoding: { format: 'der', type: 'spki' },
  })

/** Builds a small page. Resolves with the files, by name. */
async function buildPage(warn = (_text: string) => {}): Promise<Map<string, string>> {
  const root = mkdtempSync(join(tmpdir(), 'page-'))
  onTestFinished(() => rmSync(root, { recursive: true }))
  writeFileSync(join(root, 'index.html'), '<script type="module" src="/main.js"></script>')
  writeFileSync(join(root, 'main.js'), 'import("./later.js"); document.title = "€"')
  writeFileSync(join(root, 'later.js'), 'document.title = "later"')
  const customLogger = { ...createLogger(), warn }
  const result = await build({
    root,
    configFile: false,
    logLevel: 'silent',
    customLogger,
    plugins: [updateNotice()],
  })
  if (!('output' in result)) throw new Error('Nothing was built')
  return new Map(
    result.output.map(file => [file.fileName, String(file.type === 'chunk' ? file.code : file.source)]),
  )
}

test('a build with the key lists the files of the update, with a signature that browsers can check', async () => {
  const { privateKey, publicKey } = makeKeys()
  vi.stubEnv('UPDATE_PRIVATE_KEY', '')
  expect([...(await buildPage()).keys()]).not.toContain('update.json')

  vi.stubEnv('UPDATE_PRIVATE_KEY', privateKey.toString('base64'))
  const files = await buildPage()

  const { notice, signature } = JSON.parse(files.get('update.json') ?? '')
  const curve = { name: 'ECDSA', namedCurve: 'P-256', hash: 'SHA-256' }
  const key = await webcrypto.subtle.importKey('spki', publicKey, curve, false, ['verify'])
  expect(
    await webcrypto.subtle.verify(curve, key, Buffer.from(signature, 'base64'), Buffer.from(notice)),
  ).toBe(true)

  const { script, mandatory, files: listed } = JSON.parse(notice)
  expect(files.get('index.html')).toContain(`src="/${script}"`)
  expect(mandatory).toBe(false)
  expect(listed).toHaveLength(2)
  for (const { path, size } of listed) expect(Buffer.byteLength(files.get(path) ?? '')).toBe(size)
})

const own = makeKeys()
const signing = {
  UPDATE_KEY_ANDROID: 'k'.repeat(37),
  UPDATE_PRIVATE_KEY: own.privateKey.toString('base64'),
  UPDATE_PUBLIC_KEY: own.publicKey.toString('base64'),
}

// One after the other, because they share the environment.
test.sequential.for<[string, Partial<typeof signing>, string[]]>([
  ['keys that belong together', {}, []],
  ['no private key', { UPDATE_PRIVATE_KEY: '' }, ['Without UPDATE_PRIVATE_KEY']],
  ['no update key either', { UPDATE_PRIVATE_KEY: '', UPDATE_KEY_ANDROID: '' }, []],
  [
    'the public key of another pair',
    { UPDATE_PUBLIC_KEY: makeKeys().publicKey.toString('base64') },
    ['UPDATE_PUBLIC_KEY does not belong'],
  ],
  ['rubbish for a public key', { UPDATE_PUBLIC_KEY: '-- € --' }, ['UPDATE_PUBLIC_KEY does not belong']],
])('a build with %s is made, and warns if no phone would take it', async ([, change, expected]) => {
  for (const [name, value] of Object.entries({ ...signing, ...change })) vi.stubEnv(name, value)
  onTestFinished(() => void vi.unstubAllEnvs())
  const warnings: string[] = []
  await buildPage(text => warnings.push(text))
  expect(warnings).toEqual(expected.map(text => expect.stringContaining(text)))
})
