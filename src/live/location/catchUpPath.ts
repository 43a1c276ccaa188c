import type { Id } from '#/base/ids'
import { repeatPosition } from '#/platform/locationStream'
import { fillGaps } from './recordTripPath'

/** Milliseconds that a driver waits for his position, and then for the roads that his path lacks. */
const PATIENCE = 5000

function atMost(patience: number, work: Promise<void>): Promise<void> {
  return new Promise(resolve => {
    const timer = setTimeout(resolve, patience)
    work.then(resolve).then(() => clearTimeout(timer))
  })
}

/** Before a job ends: the driver may have just come back from another application, kilometres from the last position. */
export async function catchUpPath(id: Id | undefined): Promise<void> {
  await atMost(PATIENCE, repeatPosition())
  await atMost(PATIENCE, fillGaps(id, { again: true }))
}
