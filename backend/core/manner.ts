import type { DeskAction } from './DeskAction.ts'
import type { World } from './World.ts'
import { perWorld } from './World.ts'

const mannerIn = perWorld(() => ({ isOfOthers: false }))

function asOthersWrite(value: unknown): unknown {
  if (value === undefined || value === '') return null
  if (typeof value === 'number') return String(value)
  if (Array.isArray(value)) return value.map(asOthersWrite)
  if (!value || typeof value !== 'object') return value
  return Object.fromEntries(Object.entries(value).map(([name, member]) => [name, asOthersWrite(member)]))
}

/** What the platform sends, as it writes it. */
export const inManner = <Sent>(world: World, sent: Sent): Sent =>
  mannerIn(world).isOfOthers ? (asOthersWrite(sent) as Sent) : sent

export const mannerActions: DeskAction[] = [
  {
    name: 'manner',
    label: 'Answer as other platforms do',
    fields: world => ({ others: mannerIn(world).isOfOthers ? 'Y' : 'N' }),
    labels: { others: 'Numbers as texts, null for what there is not' },
    run(world, { others }) {
      mannerIn(world).isOfOthers = others === 'Y'
    },
  },
]
