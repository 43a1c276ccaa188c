import { Linking as WebLinking } from 'react-native-web'

/**
 * Addresses of other applications, such as a call or a map, must not leave an empty window behind. Whatever opens goes
 * through `window.open`, where tests see it.
 */
async function openURL(address: string): Promise<void> {
  const { protocol } = new URL(address, location.href)
  if (protocol === 'http:' || protocol === 'https:') return WebLinking.openURL(address)
  if (protocol === 'javascript:' || protocol === 'data:') throw new Error(`No application opens ${protocol}`)
  window.open(address, '_self')
}

export const Linking: typeof WebLinking = Object.assign(Object.create(WebLinking), { openURL })
