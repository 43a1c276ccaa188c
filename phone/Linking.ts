import { Linking as WebLinking } from 'react-native-web'

/**
 * Opens an address. One of another application, such as a phone call or a map, opens in this window, because a new one
 * would stay behind empty. `window.open` is used for both, so that tests can watch it.
 */
async function openURL(address: string): Promise<void> {
  const { protocol } = new URL(address, location.href)
  if (protocol === 'http:' || protocol === 'https:') return WebLinking.openURL(address)
  if (protocol === 'javascript:' || protocol === 'data:') throw new Error(`No application opens ${protocol}`)
  window.open(address, '_self')
}

export const Linking: typeof WebLinking = Object.assign(Object.create(WebLinking), { openURL })
