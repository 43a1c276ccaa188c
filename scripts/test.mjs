// Runs all checks, shows the output of each, and counts the tests.
import { execSync, spawn } from 'node:child_process'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { findChromium, findOnPath } from './chromium.mjs'
import './sampleEdition.mjs'
import { findWebKit, WEBKIT_PACKAGES } from './webkit.mjs'

/**
 * Installs Debian's packages.
 * @param {string} packages
 */
function install(packages) {
  const asRoot = process.getuid?.() === 0 ? '' : 'sudo '
  const add = `apt-get install --yes --no-install-recommends ${packages}`
  try {
    execSync(`${asRoot}apt-get update && ${asRoot}env DEBIAN_FRONTEND=noninteractive ${add}`, {
      stdio: 'inherit',
    })
  } catch {
    // The caller finds out what is still missing.
  }
}

if (!findChromium()) install('chromium chromium-headless-shell')
if (!findChromium()) {
  console.error(
    'The tests need Chromium. Install it and put it on the PATH, or name it: CHROMIUM=/path/to/it npm test',
  )
  process.exit(1)
}
// Only Debian and its kin have these packages, so elsewhere nobody is asked for his password in vain.
if (!findWebKit() && findOnPath('apt-get')) install(WEBKIT_PACKAGES)

/**
 * Milliseconds without any output after which a run is ended. On a busy machine a long file of journeys takes its time.
 */
const LONGEST_SILENCE = 60 * 60_000

const colours = process.stdout.isTTY ? { FORCE_COLOR: '1' } : { NO_COLOR: '1' }

for (const signal of ['SIGINT', 'SIGTERM']) process.once(signal, () => process.exit(130))

const reports = mkdtempSync(join(tmpdir(), 'tests-'))

/** @param {string} name */
const reportOf = name => join(reports, `${name}.json`)

/**
 * @param {string} name an npm script
 * @param {string[]} options
 * @returns {Promise<{ name: string, ok: boolean }>}
 */
function run(name, ...options) {
  const start = Date.now()
  const child = spawn('npm', ['run', '--silent', name, '--', ...options], {
    env: { ...process.env, ...colours },
    stdio: ['ignore', 'pipe', 'pipe'],
    // In a process group of its own, so that all that it starts can be ended with it.
    detached: true,
  })
  const end = () => {
    const hasEnded = child.exitCode !== null || child.signalCode !== null
    if (child.pid && !hasEnded) process.kill(-child.pid)
  }
  const limit = setTimeout(end, LONGEST_SILENCE)
  process.once('exit', end)
  let output = ''
  for (const stream of [child.stdout, child.stderr])
    stream.on('data', text => {
      output += text
      limit.refresh()
    })
  return new Promise(done =>
    child.on('close', code => {
      clearTimeout(limit)
      const seconds = ((Date.now() - start) / 1000).toFixed(1)
      console.log(`\n=== ${name}: ${code === 0 ? 'passed' : 'FAILED'} in ${seconds} s\n${output.trim()}`)
      done({ name, ok: code === 0 })
    }),
  )
}

/** @param {string} name */
const runTests = name =>
  run(name, '--reporter=default', '--reporter=json', `--outputFile.json=${reportOf(name)}`)

/** @param {string} name */
function count(name) {
  try {
    /** @type {import('vitest/reporters').JsonTestResults} */
    const { numPassedTests, numFailedTests, testResults } = JSON.parse(readFileSync(reportOf(name), 'utf8'))
    // A file that fails to load has no tests, but counts as a failure.
    const broken = testResults.filter(file => file.status === 'failed' && file.assertionResults.length === 0)
    return { passed: numPassedTests, failed: numFailedTests + broken.length }
  } catch {
    return { passed: 0, failed: 1 }
  }
}

const build = run('build')
// On a machine that also runs the tests the figures mean nothing. This only shows that the measurements still work.
const measures = build.then(async ({ ok }) => (ok ? [await run('bench', 'short')] : []))
const results = await Promise.all([build, run('types'), run('lint'), runTests('unit')])
// The journeys use the whole machine, so they wait until the unit tests have ended.
if ((await build).ok) results.push(await runTests('journeys'))
results.push(...(await measures))
const counts = ['unit', 'journeys'].map(count)
rmSync(reports, { recursive: true })

const failures = results.filter(({ ok }) => !ok).map(({ name }) => name)
/** @param {'passed' | 'failed'} outcome */
const total = outcome => counts.reduce((sum, one) => sum + one[outcome], 0)

console.log(failures.length > 0 ? `\nFailed: ${failures.join(', ')}` : '\nAll passed')
console.log(`${total('passed')} passed, ${total('failed')} failed`)
process.exit(failures.length > 0 || total('failed') > 0 ? 1 : 0)
