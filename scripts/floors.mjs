// Writes rules for the linter: what each folder may import, and which ones may use the browser. With `--check` it only
// tells whether the rules are up to date.
import { readdirSync, readFileSync, writeFileSync } from 'node:fs'

const FILE = 'floors.biome.json'

/** The folders of `src/`. Each imports only from itself and from those before it. */
const FLOORS = 'base platform strings config core rules ui net live actions jobs features shell'.split(' ')
/**
 * The folders that may not write what the phone knows of jobs. `ui` is left out, because its frame for screens passes
 * each screen a function that writes to the store.
 */
const FREE_OF_JOBS = FLOORS.slice(FLOORS.indexOf('rules')).filter(floor => floor !== 'ui')
/** The areas of `features/` that may import from other areas. All others, such as those of the services, may not. */
const MIXED = 'account auth earnings home payments registration wallet'.split(' ')

/** Only `live/inHand` may write what the phone knows of the driver's work. */
const JOB_FIELDS = {
  paths: {
    '#/core/store/store': {
      importNames: ['setTripField'],
      message:
        'Only live/inHand writes what is known of jobs: it has a function for each thing that can happen.',
    },
  },
}

/**
 * @param {string} folder
 * @param {string[]} allowed
 * @param {string} message
 * @param {object} [more]
 */
const rule = (folder, allowed, message, more) => ({
  includes: [`${folder}/**`, ...(folder.startsWith('src') ? ['!**/*.test.*'] : [])],
  linter: {
    rules: {
      style: {
        noRestrictedImports: {
          level: 'error',
          options: {
            patterns: [{ group: ['#/**', '../**', ...allowed.map(path => `!${path}/**`)], message }],
            ...more,
          },
        },
      },
    },
  },
})

/** Names that a native engine does not have, or for which `platform/` has a replacement. */
const BROWSER = `
  window self document navigator location history screen innerWidth innerHeight devicePixelRatio visualViewport
  localStorage sessionStorage indexedDB caches crypto matchMedia getComputedStyle getSelection
  addEventListener removeEventListener dispatchEvent postMessage open close focus alert confirm prompt print
  fetch XMLHttpRequest WebSocket EventSource Worker SharedWorker BroadcastChannel MessageChannel
  Notification Audio AudioContext Image FontFace File FileReader DOMParser
  MutationObserver ResizeObserver IntersectionObserver PerformanceObserver
  Event CustomEvent MessageEvent KeyboardEvent MouseEvent PointerEvent TouchEvent EventTarget Node Element
  HTMLElement HTMLDivElement HTMLInputElement HTMLImageElement HTMLVideoElement HTMLAudioElement HTMLCanvasElement
`
  .trim()
  .split(/\s+/)

const PHONE_ONLY = 'Only `phone/` and `src/platform/` know the browser.'

const withoutBrowser = {
  includes: [
    'src/**',
    ...['platform/**', 'testing/**', 'ui/MyMap/**', 'shell/main.tsx'].map(path => `!src/${path}`),
    '!**/*.test.*',
  ],
  linter: {
    rules: {
      style: {
        noRestrictedGlobals: {
          level: 'error',
          options: { deniedGlobals: Object.fromEntries(BROWSER.map(name => [name, PHONE_ONLY])) },
        },
      },
    },
  },
}

const DOWNWARD = 'A folder imports only from itself and from those below it.'
const ALONE = 'An area imports from the floors below, and from no other area.'
const upTo = FLOORS.map((_, index) => FLOORS.slice(0, index + 1).map(name => `#/${name}`))
const belowFeatures = upTo[FLOORS.indexOf('jobs')] ?? []

const lone = readdirSync('src/features')
  .filter(name => !MIXED.includes(name))
  .sort()

const overrides = [
  withoutBrowser,
  ...FLOORS.map((floor, index) =>
    rule(`src/${floor}`, upTo[index] ?? [], DOWNWARD, FREE_OF_JOBS.includes(floor) ? JOB_FIELDS : {}),
  ),
  rule('src/live/inHand', upTo[FLOORS.indexOf('live')] ?? [], DOWNWARD),
  ...lone.map(name =>
    rule(`src/features/${name}`, [...belowFeatures, `#/features/${name}`], ALONE, JOB_FIELDS),
  ),
  rule('backend/town', [], DOWNWARD),
  rule('backend/core', ['../town', '../../scripts'], DOWNWARD),
  rule('backend/jobs', ['../town', '../core'], DOWNWARD),
  rule('backend/features', ['../../town', '../../core', '../../jobs'], ALONE),
]

const rules = `{ "overrides": [\n${overrides.map(one => JSON.stringify(one)).join(',\n')}\n] }\n`
if (!process.argv.includes('--check')) writeFileSync(FILE, rules)
else if (readFileSync(FILE, 'utf8') !== rules) {
  console.error(`The rules of the folders have changed: run "node scripts/floors.mjs".`)
  process.exit(1)
}
