import type { Plugin } from 'vite'

/** The module with which the bundler loads what an `import()` needs. */
const LOADER = '\0vite/preload-helper.js'
/** A text that only the bundler's own loader has. */
const SIGN = 'vite:preloadError'

/**
 * Has the page load each `import()` by `platform/loadScripts.ts`, which gets the names of all files that it needs. The
 * bundler's own loader has the browser remember what did not load.
 */
export const lateScripts = (): Plugin => ({
  name: 'late-scripts',
  apply: 'build',
  enforce: 'pre',
  config: () => ({
    build: {
      modulePreload: {
        resolveDependencies: (file, others, { hostType }) => (hostType === 'js' ? [file, ...others] : others),
      },
    },
  }),
  load(id) {
    if (id === LOADER) return "export { loadScripts as __vitePreload } from '/src/platform/loadScripts.ts'"
  },
  generateBundle(_, bundle) {
    const isLeft = Object.values(bundle).some(file => file.type === 'chunk' && file.code.includes(SIGN))
    if (isLeft) this.error('The bundler has another way to load scripts than this plugin expects')
  },
})
