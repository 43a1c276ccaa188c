import { EditionConfig } from './EditionConfig'

/** Whether the edition has the keys of a support chat. */
export function hasSupportChat(): boolean {
  const { APP_ID, APP_KEY } = EditionConfig.freshchatConfigs ?? {}
  return !!APP_ID && !!APP_KEY
}
