/*
 * Overwrites fields of the shared `EditionConfig` in place, so code that already imported it sees
 * the change, and registers their restoration with the running test.
 */
import { onTestFinished } from 'vitest'
import { EditionConfig } from '#/config/edition/EditionConfig'
import type { EditionRecord } from '#/config/edition/EditionRecord'

/** Changes the edition until the test ends. */
export function changeEdition(fields: Partial<EditionRecord>): void {
  // Must be read before the assignment below, or the new values would be restored as the old ones.
  const before = Object.keys(fields).map(name => [name, EditionConfig[name as keyof EditionRecord]])
  Object.assign(EditionConfig, fields)
  onTestFinished(() => void Object.assign(EditionConfig, Object.fromEntries(before)))
}
