import { spawn } from 'node:child_process'
import type { TestProject } from 'vitest/node'

declare module 'vitest' {
  interface ProvidedContext {
    /** Where the built application answers. */
    address: string
  }
}

/** Serves the build with its local back end for as long as the journeys run. */
export default async function serveBuild(project: TestProject) {
  const server = spawn(process.execPath, ['scripts/start.mjs', '--built'], {
    // The configuration leaves the back end out of the unit tests, which it knows by this variable.
    env: { ...process.env, VITEST: undefined },
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  let output = ''
  for await (const text of server.stdout) {
    output += text
    if (output.includes('Desk: ')) break
  }
  const address = /^Application: (.+)$/m.exec(output)?.[1]
  if (!address) throw new Error(`The build is not served:\n${output}`)
  project.provide('address', address)
  return () => void server.kill()
}
