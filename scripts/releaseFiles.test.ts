import { readdirSync, readFileSync } from 'node:fs'
import { SourceMap } from 'node:module'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { LICENCES } from './releaseFiles'

const served = process.env.OUT_DIR || 'dist'
const shelf = `${served}-maps`

const namesIn = (folder: string) => readdirSync(folder, { recursive: true, encoding: 'utf8' })
const readMap = (name: string) => JSON.parse(readFileSync(join(shelf, name), 'utf8'))

test('the maps beside the build lead from the minified script to its source, and none is served', () => {
  const [, script = ''] = /<script type="module"[^>]* src="\/([^"]+)"/.exec(
    readFileSync(join(served, 'index.html'), 'utf8'),
  ) as RegExpExecArray
  const before = readFileSync(join(served, script), 'utf8').split('sentry_version')[0]?.split('\n') ?? []
  const place = new SourceMap(readMap(`${script}.map`)).findOrigin(
    before.length,
    (before.at(-1)?.length ?? 0) + 1,
  )
  expect(place).toMatchObject({ fileName: expect.stringMatching(/src\/platform\/crashReports\.ts$/) })
  expect(namesIn(served).filter(name => name.endsWith('.map'))).toEqual([])
})

test('a build contains the licences of all its packages, and phones do not load that file ahead', () => {
  const maps = namesIn(shelf).filter(name => name.endsWith('.map'))
  const sources: string[] = maps.flatMap(name => readMap(name).sources)
  const packages = sources.flatMap(source => /.*node_modules\/((?:@[^/]+\/)?[^/]+)/.exec(source)?.[1] ?? [])
  const licences = readFileSync(join(served, LICENCES), 'utf8')
  expect(packages).toContain('workbox-routing')
  expect([...new Set(packages)].filter(name => !licences.includes(`\n## ${name} - `))).toEqual([])
  expect(readFileSync(join(served, 'serviceWorker.js'), 'utf8')).not.toContain(LICENCES)
})
