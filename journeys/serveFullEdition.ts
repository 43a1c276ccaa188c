import { mkdtemp, rm } from 'node:fs/promises'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { buildWith, startServer } from './startServer'

/** The sample edition in which everything is on that a trip can have. */
const edition = { APP_NAME: 'LarkCabs', COMPANY_ID: '901' }

async function buildAndServe() {
  const folder = await mkdtemp(join(tmpdir(), 'edition-'))
  const OUT_DIR = join(folder, 'dist')
  await buildWith({ ...edition, OUT_DIR })
  const { address, stop } = await startServer({ ...edition, OUT_DIR })
  return {
    address,
    async end(): Promise<void> {
      stop()
      await rm(folder, { recursive: true })
    },
  }
}

/**
 * Several files use the full edition, each in a process of its own. The first file that asks here has the edition
 * built, and all get the same address.
 */
export async function offerFullEdition() {
  let served: ReturnType<typeof buildAndServe> | undefined
  const office = createServer((_request, response) => {
    served ??= buildAndServe()
    served.then(
      ({ address }) => response.end(address),
      error => response.writeHead(500).end(String(error)),
    )
  })
  await new Promise<void>(resolve => office.listen(0, 'localhost', resolve))
  return {
    office: `http://localhost:${(office.address() as AddressInfo).port}`,
    async end(): Promise<void> {
      office.close()
      await served?.then(({ end }) => end())
    },
  }
}
