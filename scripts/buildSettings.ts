// Everything that a build reads from its environment, with the values of the sample edition where none is set.
import { loadEnv } from 'vite'

/** The four texts that name the build; they are compiled into the script. */
const TEXTS = {
  APP_NAME: 'SampleTaxi',
  COMPANY_ID: '900',
  APPLICATION_ID: 'app.sampletaxi.driver',
  VERSION_CODE: '1',
}

/** Addresses, keys and credentials; they travel in the page, beside the script, never in it. */
const SETTINGS = {
  CURRENT_ENV: 'local',
  API_BASE_URL: '',
  EDITION_API_KEY: '',
  UPDATE_KEY: '',
  CRASH_REPORT_URL: '',
}

export type BuildTexts = typeof TEXTS
export type RunSettings = typeof SETTINGS

export function readBuildSettings(mode: string) {
  const env = loadEnv(mode, process.cwd(), '')
  const read = <T extends Record<string, string>>(defaults: T): T =>
    Object.fromEntries(Object.entries(defaults).map(([name, value]) => [name, env[name] || value])) as T
  const texts = read(TEXTS)
  return { texts, settings: read(SETTINGS), edition: `${texts.APP_NAME}_${texts.COMPANY_ID}` }
}
