import { execFile, spawn } from 'node:child_process'
import { promisify } from 'node:util'

/** Builds the application with other settings than the usual build's. */
export async function buildWith(settings: Record<string, string>): Promise<void> {
  const env = { ...process.env, VITEST: undefined, NODE_ENV: undefined, ...settings }
  // Journeys build side by side, each into a folder of its own.
  await promisify(execFile)('npm', ['run', 'build', '--', '--bypass-lock'], { env })
}

const ANY_FREE_PORT = '0'

/** Serves a build with its local back end, which needs the same settings as the build. */
export async function startServer(settings: Record<string, string> = {}) {
  const server = spawn(process.execPath, ['scripts/start.mjs', '--built'], {
    // With this variable set, the configuration takes this for a unit test and leaves out the back end.
    env: { ...process.env, VITEST: undefined, PORT: ANY_FREE_PORT, ...settings },
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  let output = ''
  for await (const text of server.stdout) {
    output += text
    if (/^Driver: .+$/m.test(output)) break
  }
  const address = /^Application: (.+)$/m.exec(output)?.[1]
  if (!address) throw new Error(`The build is not served:\n${output}`)
  return {
    address,
    stop(): void {
      server.kill()
    },
  }
}
