/** Where the application itself stands. What it calls without a host lies there. */
export const siteAddress = (): URL => new URL(document.baseURI)

/** The address of a WebSocket, which a setting may give like a page's. */
export function socketAddress(setting: string): string {
  const address = new URL(setting, siteAddress())
  address.protocol = address.protocol.replace('http', 'ws')
  return address.href
}
