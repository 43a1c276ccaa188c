import { resolve } from 'node:path'
import react from '@vitejs/plugin-react'
import { playwright } from '@vitest/browser-playwright'
import { defineConfig } from 'vitest/config'
import { localBackend } from './backend/localBackend.ts'
import { arabicFont } from './scripts/arabicFont.ts'
import { readBuildSettings } from './scripts/buildSettings.ts'
import { testChromium } from './scripts/chromium.mjs'
import { edition } from './scripts/editionPlugin.ts'
import { lateScripts } from './scripts/lateScripts.ts'
import { modulesAlone } from './scripts/modulesAlone.ts'
import { phone } from './scripts/phonePlugin.ts'
import { releaseFiles } from './scripts/releaseFiles.ts'
import { importedScreens } from './scripts/screensPlugin.ts'
import { serviceWorker } from './scripts/serviceWorkerPlugin.ts'
import { updateNotice } from './scripts/updateNotice.ts'

// Packages for phones keep their page's form of a module in files that end so.
const extensions = ['.web.tsx', '.web.ts', '.web.js', '.tsx', '.ts', '.mjs', '.js', '.json']

/** Left alone, the bundler makes a file of each piece that two screens share, and a home would ask for a hundred. */
const chunks = [
  { name: 'first', tags: ['$initial' as const], priority: 2 },
  {
    name: 'kit',
    test: /\/src\/(ui|config|base|net|core|rules|actions)\/|\/phone\/|react-native-web/,
    minShareCount: 2,
    priority: 1,
  },
  { name: 'jobs', test: /\/src\/jobs\//, minShareCount: 4 },
]

const testing = !!process.env.VITEST
if (testing) await import('./scripts/sampleEdition.mjs')

export default defineConfig(({ mode }) => {
  const build = readBuildSettings(mode)
  return {
    publicDir: 'res',
    plugins: [
      react(),
      phone(),
      arabicFont(),
      importedScreens(),
      lateScripts(),
      edition(build),
      updateNotice(),
      testing ? modulesAlone() : [localBackend(), serviceWorker(), releaseFiles()],
    ],
    server: {
      // One file's fault would lie over the pages of all other tests, and take their touches.
      hmr: { overlay: !testing },
      headers: {
        // The service worker's source lies in a folder, and works for the whole page.
        'Service-Worker-Allowed': '/',
        // What the browser takes from its memory is never replaced by a mock.
        ...(testing && { 'Cache-Control': 'no-cache' }),
      },
    },
    define: {
      __BUILD_TEXTS__: JSON.stringify(build.texts),
      __DEV__: JSON.stringify(mode === 'development'),
      global: 'globalThis',
    },
    resolve: {
      extensions,
      alias: [
        { find: /^react-native$/, replacement: 'phone-views' },
        { find: /^color$/, replacement: 'phone-views/color.ts' },
        { find: /^edition$/, replacement: resolve('editions', build.edition, 'edition.ts') },
        { find: /^#\//, replacement: `${resolve('src')}/` },
      ],
    },
    optimizeDeps: {
      // What a screen imports later must be known from the start, else the server reloads the page for it.
      include: [
        'phone-views',
        'phone-views/animatedLists.ts',
        '@react-navigation/material-top-tabs',
        'barcode-detector/ponyfill',
        'maplibre-gl',
        'mqtt',
        'node-forge',
        '@stripe/stripe-js/pure',
      ],
      // A package that an earlier run did not know of would reload the tests under way, and some never end then.
      force: testing,
      // Bundled ahead, it would not find its own files.
      exclude: ['@sqlite.org/sqlite-wasm'],
      rolldownOptions: { resolve: { extensions } },
    },
    build: {
      outDir: process.env.OUT_DIR || 'dist',
      // The oldest browsers served. For what these lack beside syntax see `platform/standIns.ts`.
      target: ['chrome116', 'ios16.4'],
      assetsInlineLimit: 0,
      chunkSizeWarningLimit: 1500,
      rolldownOptions: { output: { codeSplitting: { groups: chunks } } },
    },
    test: {
      include: ['{src,phone,backend}/**/*.test.{ts,tsx}'],
      silent: 'passed-only',
      // A busy machine is no fault.
      expect: { poll: { timeout: 30_000 } },
      testTimeout: 120_000,
      hookTimeout: 120_000,
      browser: {
        enabled: true,
        // The first page waits until the packages are bundled.
        connectTimeout: 300_000,
        headless: true,
        screenshotFailures: false,
        viewport: { width: 390, height: 844 },
        provider: playwright({
          launchOptions: testChromium,
          // With a login, if only for a site that does not exist, the browser asks before each request. Without one it begins
          // to ask when a file mocks its first module, and on a busy machine that module may then come unmocked.
          contextOptions: {
            httpCredentials: { username: '', password: '', origin: 'http://nowhere.invalid' },
          },
        }),
        instances: [{ browser: 'chromium' }],
      },
    },
  }
})
