import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, type TestContext, test, vi } from 'vitest'
import type { TestProject } from 'vitest/node'
import serveBuild from '../journeys/serveBuild'
import { type RunSettings, readBuildSettings } from './buildSettings'

const PLATFORM = 'https://platform.example'
const { settings: local } = readBuildSettings('production')
const { MAP_STYLE_URL, LOCATION_URL } = local

/** Makes the folder of a build, with no more in it than the page and its settings. It is there until this very test ends. */
function makeBuild(settings: Partial<RunSettings>, { onTestFinished }: TestContext): string {
  const folder = mkdtempSync(join(tmpdir(), 'build-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  writeFileSync(
    join(folder, 'index.html'),
    `<script type="application/json" id="settings">${JSON.stringify(settings)}</script>`,
  )
  return folder
}

/** All that "npm start -- --built" prints for a build. */
async function startWith(folder: string): Promise<string> {
  const server = spawn(process.execPath, ['scripts/start.mjs', '--built'], {
    env: { ...process.env, VITEST: undefined, PORT: '0', OUT_DIR: folder },
  })
  let output = ''
  for (const stream of [server.stdout, server.stderr])
    stream.on('data', text => {
      output += text
      if (/^(Driver|This page)/m.test(output)) server.kill()
    })
  await once(server, 'close')
  return output
}

test.for<[string, Partial<RunSettings>, string]>([
  ['live', { CURRENT_ENV: 'live', BASE_URL_LIVE: `${PLATFORM}/api/`, MAP_STYLE_URL, LOCATION_URL }, PLATFORM],
  ['dev', { CURRENT_ENV: 'dev', API_BASE_URL: `${PLATFORM}/api/` }, PLATFORM],
  ['local', local, 'password'],
  ['live, but with the platform at the page itself,', { CURRENT_ENV: 'live' }, 'password'],
])(
  'a build that is %s shows a sample driver only if he can sign in there',
  async ([, settings, shown], context) => {
    const output = await startWith(makeBuild(settings, context))
    expect([PLATFORM, 'password'].filter(text => output.includes(text))).toEqual([shown])
  },
)

test("no journey runs on a build with a company's settings", async context => {
  vi.stubEnv('OUT_DIR', makeBuild({ ...local, REMOTE_LOG_URL: PLATFORM }, context))
  const served = serveBuild({} as TestProject)
  vi.unstubAllEnvs()
  await expect(served).rejects.toThrow('build:sample')
})
