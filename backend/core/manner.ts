/*
 * Rewrites outgoing data with numbers as texts and one chosen sign for what is missing, once the
 * desk has switched that on.
 */
import type { DeskAction } from './DeskAction.ts'
import type { World } from './World.ts'
import { perWorld } from './World.ts'

const mannerIn = perWorld(() => ({ isOfOthers: false, nothing: null as null | '' }))

/**
 * Works through lists and objects to any depth: { a: 1, b: '', c: [true] } becomes { a: '1', b:
 * null, c: [true] } if nothing is null. Members that are undefined, which JSON would drop, are
 * written too.
 */
function asOthersWrite(value: unknown, nothing: null | ''): unknown {
  if (value === undefined || value === null || value === '') return nothing
  if (typeof value === 'number') return String(value)
  if (Array.isArray(value)) return value.map(entry => asOthersWrite(entry, nothing))
  if (typeof value !== 'object') return value
  return Object.fromEntries(
    Object.entries(value).map(([name, member]) => [name, asOthersWrite(member, nothing)]),
  )
}

/** Writes a reply or a message of the platform in the manner that was chosen at the desk. */
export function inManner<Sent>(world: World, sent: Sent): Sent {
  const { isOfOthers, nothing } = mannerIn(world)
  // The rewritten copy leaves the original untouched. Its numbers are texts now, though the type
  // still says Sent.
  return isOfOthers ? (asOthersWrite(sent, nothing) as Sent) : sent
}

export const mannerActions: DeskAction[] = [
  {
    name: 'manner',
    label: 'Answer as other platforms do',
    fields(world) {
      const { isOfOthers, nothing } = mannerIn(world)
      return { others: isOfOthers ? 'Y' : 'N', empty: nothing === '' ? 'Y' : 'N' }
    },
    labels: {
      others: 'Numbers as texts, null for what there is not',
      empty: 'Empty texts in the place of null',
    },
    run(world, { others, empty }) {
      Object.assign(mannerIn(world), { isOfOthers: others === 'Y', nothing: empty === 'Y' ? '' : null })
    },
  },
]
