import type { CompanyConfig } from '#/config/company/CompanyConfig'
import { store } from '#/core/store/store'
import { ConfigurationService } from '#/net/clients/ConfigurationService'
import { onExit } from '#/platform/application'
import { followReachability } from '#/platform/reachability'

/** Milliseconds between two tries while the network is there and the server fails. */
const RETRY_DELAY = 30_000

let retry: ReturnType<typeof setTimeout> | undefined
let unfollow: (() => void) | undefined

function stop(): void {
  clearTimeout(retry)
  unfollow?.()
  unfollow = undefined
}
onExit(stop)

const isMissing = () => !store.getState().session.company_config

/** For a start that got no company configuration: fetches it, with regions and currency, when the network is back. */
export function catchUpConfiguration(onLoaded: (config: CompanyConfig) => void): void {
  function take(config: CompanyConfig): void {
    stop()
    if (!isMissing()) return
    onLoaded(config)
    ConfigurationService.getRegion()
    ConfigurationService.getCompanyCurrency()
  }

  function ask(): void {
    if (isMissing()) ConfigurationService.loadSerivceConfiguration(take, askLater)
    else stop()
  }

  function askLater(): void {
    clearTimeout(retry)
    if (unfollow) retry = setTimeout(ask, RETRY_DELAY)
  }

  stop()
  unfollow = followReachability(({ isInternetReachable }) => {
    clearTimeout(retry)
    if (isInternetReachable) ask()
  })
}
