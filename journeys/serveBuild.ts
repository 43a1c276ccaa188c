import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { TestProject } from 'vitest/node'
import { readBuildSettings } from '../scripts/buildSettings'
import { offerFullEdition } from './serveFullEdition'
import { startServer } from './startServer'

declare module 'vitest' {
  interface ProvidedContext {
    /** Where the built application answers. */
    address: string
    /** The reply from this address says where the full edition answers, once it has been built. */
    fullEdition: string
  }
}

/** Serves the build with its local back end for as long as the journeys run. */
export default async function serveBuild(project: TestProject) {
  const page = await readFile(join(process.env.OUT_DIR || 'dist', 'index.html'), 'utf8').catch(() => '')
  // A build with a company's settings would lead the journeys to its platform.
  if (!page.includes(JSON.stringify(readBuildSettings('production').settings)))
    throw new Error('The journeys need the build that "npm run build:sample" makes')
  const { address, stop } = await startServer()
  project.provide('address', address)
  const fullEdition = await offerFullEdition()
  project.provide('fullEdition', fullEdition.office)
  return async () => {
    await fullEdition.end()
    stop()
  }
}
