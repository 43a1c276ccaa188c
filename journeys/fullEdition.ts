import { inject } from 'vitest'
import { journey } from './journey'

/** Has the journeys of a file use the edition in which everything is on that a trip can have. */
export function walkFullEdition(): void {
  journey.override('address', { scope: 'file' }, async () => {
    const reply = await fetch(inject('fullEdition'))
    const answer = await reply.text()
    if (!reply.ok) throw new Error(answer)
    return answer
  })
}
