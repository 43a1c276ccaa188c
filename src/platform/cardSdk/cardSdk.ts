import { RunSettings } from '#/base/BuildSettings'
import type { CardClient } from './CardClient'

let key: string | undefined
let client: Promise<CardClient> | undefined

/** Only notes the key: the gateway's script is fetched when a card is first needed. */
export function initCardSdk(publishableKey: string): void {
  if (publishableKey !== key) client = undefined
  key = publishableKey
}

async function load(publishableKey: string): Promise<CardClient> {
  const { CARD_SDK_URL } = RunSettings
  if (CARD_SDK_URL) return (await import('./localClient')).localClient(CARD_SDK_URL, publishableKey)
  return (await import('./stripeClient')).stripeClient(publishableKey)
}

/** Nothing until it has been given a key. A load that fails is tried again by the next caller. */
export function cardSdk(): Promise<CardClient> | undefined {
  if (!key) return undefined
  client ??= load(key).catch(error => {
    client = undefined
    throw error
  })
  return client
}
