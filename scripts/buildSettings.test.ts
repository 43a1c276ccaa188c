import { execFileSync } from 'node:child_process'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test, vi } from 'vitest'
import { readBuildSettings, readEnvironment } from './buildSettings'

const PLATFORM = 'https://platform.example/'
const company = `
APP_NAME=Wren
COMPANY_ID=7
VERSION_CODE=12
API_BASE_URL=${PLATFORM}
REMOTE_LOG_URL=${PLATFORM}log
UPDATE_PRIVATE_KEY=secret
`

/** What a build reads that finds a company's file, and these variables in its environment. */
function readWith(environment: Record<string, string | undefined>, file = company) {
  const folder = mkdtempSync(join(tmpdir(), 'company-'))
  writeFileSync(join(folder, '.env'), file)
  for (const [name, value] of Object.entries(environment)) vi.stubEnv(name, value)
  try {
    const { UPDATE_PRIVATE_KEY } = readEnvironment('production', folder)
    return { ...readBuildSettings('production', folder), UPDATE_PRIVATE_KEY }
  } finally {
    vi.unstubAllEnvs()
    rmSync(folder, { recursive: true })
  }
}

/** The variables that the tests themselves run with. */
const unset = { CURRENT_ENV: undefined, APP_NAME: undefined, COMPANY_ID: undefined, VERSION_CODE: undefined }

test('a live build takes edition, addresses and keys from the file', () => {
  expect(readWith(unset)).toMatchObject({
    edition: 'Wren_7',
    settings: { CURRENT_ENV: 'live', API_BASE_URL: PLATFORM, REMOTE_LOG_URL: `${PLATFORM}log` },
    UPDATE_PRIVATE_KEY: 'secret',
  })
})

test.for([
  ['the environment', { ...unset, CURRENT_ENV: 'local' }, company],
  ['the file', unset, `${company}CURRENT_ENV=local`],
] as const)('a build that %s makes local takes only the edition from the file', ([, environment, file]) => {
  const auth = 'http://localhost:9000/'
  expect(readWith({ ...environment, BASE_URL_AUTH: auth }, file)).toMatchObject({
    edition: 'Wren_7',
    settings: {
      CURRENT_ENV: 'local',
      API_BASE_URL: '',
      REMOTE_LOG_URL: '/api/remote_log',
      BASE_URL_AUTH: auth,
    },
    UPDATE_PRIVATE_KEY: undefined,
  })
})

test('the tests run the sample edition, whatever the file names', () => {
  expect(readWith({})).toMatchObject({
    edition: 'SampleTaxi_900',
    texts: { VERSION_CODE: '1' },
    settings: { CURRENT_ENV: 'local', API_BASE_URL: '' },
  })
})

test('nothing that a company has exported reaches the tests', () => {
  const { texts, settings } = readBuildSettings('production')
  const names = [...Object.keys({ ...texts, ...settings }), 'UPDATE_PRIVATE_KEY', 'UPDATE_MANDATORY']
  const left = execFileSync(
    process.execPath,
    ['--import', './scripts/sampleEdition.mjs', '-p', 'JSON.stringify(process.env)'],
    { env: Object.fromEntries(names.map(name => [name, PLATFORM])), encoding: 'utf8' },
  )
  expect(JSON.parse(left)).toMatchObject({ CURRENT_ENV: 'local' })
  expect(left).not.toContain(PLATFORM)
})

test.for([
  [String.raw`pa\$s`, 'pa$s'],
  [String.raw`'pa\$s #1"'`, 'pa$s #1"'],
])('the password %s in the file reaches the page as %s', ([written, password]) => {
  expect(readWith(unset, `MQTT_PASSWORD=${written}`).settings.MQTT_PASSWORD).toBe(password)
})
