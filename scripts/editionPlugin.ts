import { existsSync } from 'node:fs'
import type { Plugin } from 'vite'
import type { readBuildSettings } from './buildSettings.ts'

/** Puts the running edition's pictures and settings into the page. */
export function edition(build: ReturnType<typeof readBuildSettings>): Plugin {
  const folder = `editions/${build.edition}`
  return {
    name: 'edition',
    configResolved() {
      if (!existsSync(`${folder}/edition.ts`))
        throw new Error(`No edition "${build.edition}": ${folder}/edition.ts is missing`)
    },
    transformIndexHtml: () => [
      {
        tag: 'script',
        attrs: { type: 'application/json', id: 'settings' },
        children: JSON.stringify(build.settings).replaceAll('<', '\\u003c'),
        injectTo: 'body-prepend',
      },
    ],
  }
}
