type Key = string | number
type Branch = Record<Key, unknown>

/** The way to a place in a record, and what stands there now. Without a value, nothing does. */
export type Change = [way: Key[], value?: unknown]

const isPlain = (value: unknown) => !!value && Object.getPrototypeOf(value) === Object.prototype

/**
 * What makes one record of another. Whatever both share is not looked into, so the cost is that of the difference, and
 * neither may have been changed in place.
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

/** Changes the record in place, and gives it or what has replaced it. */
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
