/** The address at which the application itself lies. Addresses without a host are relative to it. */
export const siteAddress = (): URL => new URL(document.baseURI)

/** The full address of a WebSocket. The setting may also be an "http" address, or one without a host. */
export function socketAddress(setting: string): string {
  const address = new URL(setting, siteAddress())
  address.protocol = address.protocol.replace('http', 'ws')
  return address.href
}
