import { readFileSync } from 'node:fs'
import { parseEnv } from 'node:util'

// Whoever imports this runs the sample edition with the local back end. So the tests pass whatever edition `.env` names,
// and reach no company's platform. Another edition can only come from the caller's environment.
const EDITION = ['APP_NAME', 'COMPANY_ID']

// A company may have exported the addresses and keys of its builds, and the number of its release. `.env.example` lists all
// but the addresses of single services.
const listed = parseEnv(readFileSync(new URL('../.env.example', import.meta.url), 'utf8'))
for (const name of Object.keys(process.env))
  if (name.startsWith('BASE_URL_') || (Object.hasOwn(listed, name) && !EDITION.includes(name)))
    delete process.env[name]
process.env.CURRENT_ENV = 'local'
// An empty text stands for the sample's, and keeps `.env` from giving another.
for (const name of [...EDITION, 'APPLICATION_ID', 'VERSION_CODE']) process.env[name] ??= ''
