import { createHash } from 'node:crypto'
import { readdirSync, readFileSync } from 'node:fs'
import type { Plugin } from 'vite'

/**
 * The development server and the tests keep the built packages, among them `phone/`, and build them again only if the
 * configuration changes. This plugin's name is part of the configuration and changes with the files in `phone/`, so
 * that the next start uses them.
 */
export function phone(): Plugin {
  const sources = readdirSync('phone')
    .filter(name => name !== 'testing')
    .filter(file => !file.includes('.test.'))
  const hash = createHash('sha256')
  for (const file of sources) hash.update(readFileSync(`phone/${file}`))
  return { name: `phone-${hash.digest('hex').slice(0, 12)}` }
}
