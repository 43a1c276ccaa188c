import { createHash } from 'node:crypto'
import { readdirSync, readFileSync } from 'node:fs'
import type { Plugin } from 'vite'

/**
 * The development server and the tests keep packages built, `phone/` among them, and build them anew only when the
 * configuration changes. This name is part of it, so that a change in `phone/` is seen at the next start.
 */
export function phone(): Plugin {
  const sources = readdirSync('phone')
    .filter(name => name !== 'testing')
    .filter(file => !file.includes('.test.'))
  const hash = createHash('sha256')
  for (const file of sources) hash.update(readFileSync(`phone/${file}`))
  return { name: `phone-${hash.digest('hex').slice(0, 12)}` }
}
