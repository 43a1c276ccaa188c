import { createHash } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import type { Plugin, Rolldown } from 'vite'
import { VitePWA } from 'vite-plugin-pwa'
import type { BuildFile } from '../src/platform/workerWords.ts'
import { LICENCES } from './releaseFiles.ts'

const LANGUAGE = /\/src\/strings\/tables\/|\/dayjs\/(esm\/)?locale\//
const FLAG_OR_FONT = /^CountryFlags\/|\.woff2?$/
/**
 * What the phone needs first beside the first script: the page, its icons, and the font for digits and Latin letters.
 */
const FIRST = /^(index\.html|manifest\.webmanifest|edition\/.*|assets\/inter-latin-wght.*)$/

/** Returns a function that tells when a phone is to load a file of the build. */
export function sortFiles(
  bundle: Rolldown.OutputBundle,
): (url: string) => Pick<BuildFile, 'held' | 'isEntry'> {
  const chunks = Object.values(bundle).filter(file => file.type === 'chunk')
  const entry = chunks.find(chunk => chunk.isEntry)?.fileName
  const first = new Set([entry])
  for (const name of first)
    for (const next of chunks.find(chunk => chunk.fileName === name)?.imports ?? []) first.add(next)
  const languages = chunks
    .filter(chunk => chunk.isDynamicEntry && LANGUAGE.test(chunk.facadeModuleId ?? ''))
    .map(chunk => chunk.fileName)

  return url => {
    if (url === entry) return { held: 'first', isEntry: true }
    if (first.has(url) || FIRST.test(url)) return { held: 'first' }
    return { held: languages.includes(url) || FLAG_OR_FONT.test(url) ? 'used' : 'idle' }
  }
}

/** Builds the service worker, with the list of the build's files in it. */
export function serviceWorker(): Plugin[] {
  let folder = ''
  let sort = sortFiles({})

  const describe = ({ url }: { url: string }) => {
    const hash = createHash('sha256').update(readFileSync(resolve(folder, url)))
    return { url, integrity: `sha256-${hash.digest('base64')}`, revision: null, size: 0, ...sort(url) }
  }

  const sorter: Plugin = {
    name: 'sort-files',
    apply: 'build',
    writeBundle({ dir = '' }, bundle) {
      folder = dir
      sort = sortFiles(bundle)
    },
  }
  const builder = VitePWA({
    strategies: 'injectManifest',
    srcDir: 'src/platform/worker',
    filename: 'serviceWorker.ts',
    // The edition's plugin writes the manifest, and the application registers the worker itself.
    manifest: false,
    injectRegister: false,
    injectManifest: {
      rollupFormat: 'iife',
      globPatterns: ['**/*'],
      globIgnores: ['update.json', LICENCES, '**/*.map'],
      maximumFileSizeToCacheInBytes: Number.MAX_SAFE_INTEGER,
      // Always in the same order, so that the same build has the same worker.
      manifestTransforms: [
        files => ({ manifest: files.map(describe).sort((one, other) => (one.url < other.url ? -1 : 1)) }),
      ],
    },
  })
  for (const { closeBundle } of builder) {
    if (typeof closeBundle !== 'object') continue
    const { handler } = closeBundle
    // The bundler also calls this after a failed build, which has written no files to list.
    closeBundle.handler = function (error) {
      if (folder) return handler.call(this, error)
    }
  }
  return [sorter, ...builder]
}
