import type { TestProject } from 'vitest/node'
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
  const { address, stop } = await startServer()
  project.provide('address', address)
  const fullEdition = await offerFullEdition()
  project.provide('fullEdition', fullEdition.office)
  return async () => {
    await fullEdition.end()
    stop()
  }
}
