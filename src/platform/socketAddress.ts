/** The address of a WebSocket, which a setting may give like a page's. */
export function socketAddress(setting: string): string {
  const address = new URL(setting, document.baseURI)
  address.protocol = address.protocol.replace('http', 'ws')
  return address.href
}
