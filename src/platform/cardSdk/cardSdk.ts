import { RunSettings } from '#/base/BuildSettings'
import type { CardClient } from './CardClient'

let key: string | undefined
let client: Promise<CardClient> | undefined

/** Only remembers the key. The gateway's script is loaded when a card is first needed. */
export function initCardSdk(publishableKey: string): void {
  if (publishableKey !== key) client = undefined
  key = publishableKey
}

async function load(publishableKey: string): Promise<CardClient> {
  const { CARD_SDK_URL } = RunSettings
  if (CARD_SDK_URL) return (await import('./localClient')).localClient(CARD_SDK_URL, publishableKey)
  return (await import('./stripeClient')).stripeClient(publishableKey)
}

/**
 * The gateway's client; `undefined` before `initCardSdk` has been called with a key. If it fails to load, the next call
 * tries again.
 */
export function cardSdk(): Promise<CardClient> | undefined {
  if (!key) return undefined
  client ??= load(key).catch(error => {
    client = undefined
    throw error
  })
  return client
}
