import { spawn } from 'node:child_process'
import { chromium } from 'playwright'
import type { TestProject } from 'vitest/node'
import { findChromium } from '../scripts/chromium.mjs'

declare module 'vitest' {
  interface ProvidedContext {
    /** Where the built application answers. */
    address: string
    /** Where the one browser for all journeys answers. */
    browser: string
  }
}

/** Serves the build with its local back end, and a browser, for as long as the journeys run. */
export default async function serveBuild(project: TestProject) {
  const server = spawn(process.execPath, ['scripts/start.mjs', '--built'], {
    // The configuration leaves the back end out of the unit tests, which it knows by this variable.
    env: { ...process.env, VITEST: undefined },
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  let output = ''
  for await (const text of server.stdout) {
    output += text
    if (/^Driver: .+$/m.test(output)) break
  }
  const address = /^Application: (.+)$/m.exec(output)?.[1]
  if (!address) throw new Error(`The build is not served:\n${output}`)
  project.provide('address', address)
  const browser = await chromium.launchServer({ executablePath: findChromium() })
  project.provide('browser', browser.wsEndpoint())
  return async () => {
    await browser.close()
    server.kill()
  }
}
