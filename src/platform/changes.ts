type Key = string | number
type Branch = Record<Key, unknown>

/** The keys that lead to a place in a record, and the new value there. Without a value, the place is deleted. */
export type Change = [way: Key[], value?: unknown]

const isPlain = (value: unknown) => !!value && Object.getPrototypeOf(value) === Object.prototype

/**
 * The changes that turn `before` into `after`. Objects that both records share are skipped, so the cost depends only on
 * the difference. That is why neither record may ever be changed in place.
 */
export function changesBetween(before: unknown, after: unknown, way: Key[] = []): Change[] {
  if (before === after) return []
  const changes: Change[] = []
  if (Array.isArray(before) && Array.isArray(after)) {
    if (after.length < before.length) changes.push([[...way, 'length'], after.length])
    for (let at = 0; at < after.length; at++)
      // As in JSON, a list has no holes.
      if (at >= before.length || before[at] !== after[at])
        changes.push(...changesBetween(before[at], after[at] ?? null, [...way, at]))
    return changes
  }
  if (!isPlain(before) || !isPlain(after)) return [after === undefined ? [way] : [way, after]]
  const [old, fresh] = [before as Branch, after as Branch]
  for (const key of new Set([...Object.keys(old), ...Object.keys(fresh)]))
    if (old[key] !== fresh[key] && key !== '__proto__')
      changes.push(...changesBetween(old[key], fresh[key], [...way, key]))
  return changes
}

/** Changes the record in place, and returns it, or the value that replaces it as a whole. */
export function applyChanges(record: unknown, changes: readonly Change[]): unknown {
  const top: Branch = { record }
  for (const [way, value] of changes) {
    let [branch, key]: [Branch, Key] = [top, 'record']
    for (const next of way) [branch, key] = [branch[key] as Branch, next]
    if (value === undefined) delete branch[key]
    else branch[key] = value
  }
  return top.record
}
