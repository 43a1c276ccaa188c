import { appendFileSync, mkdirSync, readdirSync, readFileSync, renameSync, rmSync } from 'node:fs'
import { dirname, join } from 'node:path'
import type { Plugin } from 'vite'

export const LICENCES = 'licences.txt'

/** Packages that only the workers or the flags use. The page's bundle does not list them. */
const PACKAGES_BESIDE = [
  '@sqlite.org/sqlite-wasm',
  'flag-icons',
  'workbox-core',
  'workbox-range-requests',
  'workbox-routing',
  'workbox-strategies',
]

function licenceOf(name: string): string {
  const folder = join('node_modules', name)
  const { version, license } = JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8'))
  const file = readdirSync(folder).find(each => /^licen[cs]e/i.test(each))
  if (!file) throw new Error(`${name} has no licence`)
  return `\n## ${name} - ${version} (${license})\n\n${readFileSync(join(folder, file), 'utf8').trim()}\n`
}

/**
 * Adds the licences of all packages to a build, and moves the source maps, with which crash reports are read, to a
 * folder beside it. So nobody serves them by copying the build.
 */
export function releaseFiles(): Plugin {
  let folder = ''
  return {
    name: 'release-files',
    apply: 'build',
    config: () => ({ build: { sourcemap: 'hidden', license: { fileName: LICENCES } } }),
    writeBundle({ dir = '' }) {
      folder = dir
    },
    closeBundle: {
      // After the service worker has been built.
      order: 'post',
      sequential: true,
      handler(error) {
        // Without a folder the build has failed, and what lies there is the last one's.
        if (error || !folder) return
        appendFileSync(join(folder, LICENCES), PACKAGES_BESIDE.map(licenceOf).join(''))
        const shelf = `${folder}-maps`
        rmSync(shelf, { recursive: true, force: true })
        const files = readdirSync(folder, { recursive: true, encoding: 'utf8' })
        for (const map of files.filter(file => file.endsWith('.map'))) {
          mkdirSync(dirname(join(shelf, map)), { recursive: true })
          renameSync(join(folder, map), join(shelf, map))
        }
      },
    },
  }
}
