import { readFileSync } from 'node:fs'
import { parseEnv } from 'node:util'

// Whoever imports this runs the sample edition with the local back end. So the tests pass whatever a company has written in
// `.env` or exported for its release, and reach no platform of its own.

// `.env.example` lists all that it may have exported but the addresses of single services.
const listed = parseEnv(readFileSync(new URL('../.env.example', import.meta.url), 'utf8'))
for (const name of Object.keys(process.env))
  if (name.startsWith('BASE_URL_') || Object.hasOwn(listed, name)) delete process.env[name]
process.env.CURRENT_ENV = 'local'
// An empty text stands for the sample's, and keeps `.env` from giving another.
for (const name of ['APP_NAME', 'COMPANY_ID', 'APPLICATION_ID', 'VERSION_CODE']) process.env[name] = ''
