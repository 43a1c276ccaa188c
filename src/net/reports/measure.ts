/** Hands one record to a measurement service and returns its answer. */
export async function measure(address: string | undefined, record: object): Promise<string> {
  if (!address) throw new Error('The build names no address for this measurement service')
  const reply = await fetch(address, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(record),
    keepalive: true,
  })
  if (!reply.ok) throw new Error(`The measurement service answered ${reply.status}`)
  return reply.text()
}
