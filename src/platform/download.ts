/** Milliseconds for which the browser may still read a file that it was handed. */
const HAND_OVER = 60_000

/** Saves what an address answers among the phone's downloads. Rejects when it cannot be fetched. */
export async function downloadFile(address: string, name: string): Promise<void> {
  const reply = await fetch(address, { cache: 'no-store' })
  if (!reply.ok) throw new Error(`The download was answered with ${reply.status}`)
  // The address belongs to our origin, so no browser may take what lies there for a page.
  const href = URL.createObjectURL(new Blob([await reply.blob()], { type: 'application/octet-stream' }))
  Object.assign(document.createElement('a'), { href, download: name }).click()
  setTimeout(() => URL.revokeObjectURL(href), HAND_OVER)
}
