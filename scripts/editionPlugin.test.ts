import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, relative } from 'node:path'
import { build } from 'vite'
import { expect, type TestContext, test } from 'vitest'
import { readBuildSettings } from './buildSettings'
import { edition } from './editionPlugin'
import { releaseFiles } from './releaseFiles'
import { serviceWorker } from './serviceWorkerPlugin'

const SCRIPT = 'main.js'
const LOGO = 'pictures/ic_splash_logo.png'
const files = {
  'index.html': `<body><div id="launch"></div><script type="module" src="/${SCRIPT}"></script></body>`,
  [SCRIPT]: 'document.title = "works"',
  'src/platform/worker/serviceWorker.ts': 'console.log(self.__WB_MANIFEST)',
  'edition.ts':
    'export default { config: { appDisplayName: "Wren", androidPackageName: "wren.driver" }, colours: {} }',
  [LOGO]: 'a picture',
}

/** A small page with an edition that has only what each must have. It is there until this very test ends. */
function writePage({ onTestFinished }: TestContext) {
  const root = mkdtempSync(join(tmpdir(), 'page-'))
  onTestFinished(() => rmSync(root, { recursive: true }))
  for (const folder of ['pictures', 'src/platform/worker']) mkdirSync(join(root, folder), { recursive: true })
  for (const [name, text] of Object.entries(files)) writeFileSync(join(root, name), text)
  const settings = { ...readBuildSettings('production'), edition: relative('editions', root) }
  return {
    root,
    build: () =>
      build({
        root,
        configFile: false,
        logLevel: 'silent',
        plugins: [edition(settings), serviceWorker(), releaseFiles()],
      }),
    read: (name: string) => readFileSync(join(root, 'dist', name), 'utf8'),
    /** All files that the build has written, with their names. */
    written: () =>
      ['dist', 'dist-maps'].flatMap(folder =>
        readdirSync(join(root, folder), { recursive: true, withFileTypes: true })
          .filter(file => file.isFile())
          .map(({ parentPath, name }) => [name, readFileSync(join(parentPath, name), 'utf8')]),
      ),
  }
}

test('an edition without colours of its own has those of the base palette', async context => {
  const page = writePage(context)
  await page.build()
  const html = page.read('index.html')
  expect(html).toContain('<meta name="theme-color" content="#286EEF">')
  expect(html).toContain('--primary: #286EEF')
  expect(JSON.parse(page.read('manifest.webmanifest'))).toMatchObject({ theme_color: '#286EEF' })
})

test.for([
  ['a slip in a script', SCRIPT, 'const = 3'],
  ['an import of nothing', SCRIPT, 'import "./nothing"'],
  ['a missing picture', LOGO, null],
] as const)('%s is named, and the last build stays as it was', async ([, name, text], context) => {
  const page = writePage(context)
  await page.build()
  const before = page.written()
  if (text) writeFileSync(join(page.root, name), text)
  else rmSync(join(page.root, name))
  await expect(page.build()).rejects.toThrow(name)
  expect(page.written()).toEqual(before)
})
