// Serves the application with its local back end: from its source or, with --built, as "npm run build" left it.
import { createServer, preview } from 'vite'

/** @import { DriverRow } from '../backend/desk/driverRows' */

// The back end that this starts belongs to the "local" environment.
process.env.CURRENT_ENV ||= 'local'

const port = Number(process.env.PORT || 5173)

async function serveSource() {
  const server = await createServer({ logLevel: 'warn', server: { port } })
  return server.listen()
}

const built = process.argv.includes('--built')
const server = built ? await preview({ preview: { port } }) : await serveSource()

// The server must not close idle connections. If it did so just as the next call comes, that call would get no answer.
if (server.httpServer && 'keepAliveTimeout' in server.httpServer) server.httpServer.keepAliveTimeout = 0

const [address] = server.resolvedUrls?.local ?? []
console.log(`Application: ${address}`)
console.log(`Desk: ${address}desk`)

const page = await (await fetch(`${address}`)).text()
const { CURRENT_ENV, BASE_URL_LIVE, API_BASE_URL, MAP_STYLE_URL, LOCATION_URL } = JSON.parse(
  /id="settings">(.*?)<\/script>/.exec(page)?.[1] ?? '{}',
)
const platform = new URL((CURRENT_ENV === 'live' && BASE_URL_LIVE) || API_BASE_URL || '', address)
const isElsewhere = platform.host !== new URL(`${address}`).host

// Another platform does not know the sample drivers, and nobody should send it their passwords.
if (!isElsewhere) {
  /** @type {DriverRow[]} */
  const drivers = await (await fetch(`${address}desk/drivers`)).json()
  const ready = drivers.find(({ state }) => state === 'ready')
  console.log(`Driver: ${ready?.dial_code} ${ready?.phone_number}, password ${ready?.password}`)
}

// Another environment has neither the map's address nor the car's, unless somebody has set them.
if (isElsewhere || !MAP_STYLE_URL || !LOCATION_URL) {
  const fault = isElsewhere
    ? `it talks to ${platform.origin}`
    : "its map stays grey, and it does not get the car's position"
  console.warn(
    `This page is not made for the local back end: ${fault}. ` +
      `Set CURRENT_ENV=local${built ? ' for "npm run build"' : ''}, and export no API_BASE_URL.`,
  )
}

for (const signal of ['SIGINT', 'SIGTERM'])
  process.once(signal, async () => {
    await server.close()
    process.exit()
  })
