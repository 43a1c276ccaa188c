/** Milliseconds that the browser gets to read the file before its memory is freed. */
const HAND_OVER = 60_000

/** Fetches an address and saves the reply among the phone's downloads. Rejects if it cannot be fetched. */
export async function downloadFile(address: string, name: string): Promise<void> {
  const reply = await fetch(address, { cache: 'no-store' })
  if (!reply.ok) throw new Error(`The download was answered with ${reply.status}`)
  // The blob's address counts as part of our site. With this type no browser opens the file as a page of ours.
  const href = URL.createObjectURL(new Blob([await reply.blob()], { type: 'application/octet-stream' }))
  Object.assign(document.createElement('a'), { href, download: name }).click()
  setTimeout(() => URL.revokeObjectURL(href), HAND_OVER)
}
