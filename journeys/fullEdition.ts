import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { buildWith } from './buildSteps'
import { journey } from './journey'
import { startServer } from './startServer'

/** The sample edition in which all is on that a trip can have. */
const edition = { APP_NAME: 'LarkCabs', COMPANY_ID: '901' }

/** Lets the journeys of a file walk through that edition. */
export function walkFullEdition(): void {
  // biome-ignore lint/correctness/noEmptyPattern: vitest reads from the pattern which fixtures are wanted
  journey.override('address', { scope: 'file' }, async ({}, { onCleanup }) => {
    const OUT_DIR = await mkdtemp(join(tmpdir(), 'edition-'))
    let stop = () => {}
    onCleanup(async () => {
      stop()
      await rm(OUT_DIR, { recursive: true })
    })
    await buildWith({ ...edition, OUT_DIR })
    const server = await startServer({ ...edition, OUT_DIR })
    stop = server.stop
    return server.address
  })
}
