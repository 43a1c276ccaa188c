import { fetchUnlessSidelined } from '#/platform/http'

const TIMEOUT = 3000

/**
 * Asks a public service what it knows of the network address from which the phone calls. Gives up after three seconds.
 */
export async function lookUp<Answer>(service: string | undefined, question: string): Promise<Answer> {
  if (!service) throw new Error('The build names no address for this service')
  const reply = await fetchUnlessSidelined(service + question, {
    cache: 'no-store',
    signal: AbortSignal.timeout(TIMEOUT),
  })
  if (!reply.ok) throw new Error(`The service answered ${reply.status}`)
  return reply.json()
}
