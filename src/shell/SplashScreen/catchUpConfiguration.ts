import type { CompanyConfig } from '#/config/company/CompanyConfig'
import { store } from '#/core/store/store'
import { ConfigurationService } from '#/net/clients/ConfigurationService'
import { onExit } from '#/platform/application'
import { whenReachable } from '#/platform/reachability'

let stopWaiting = () => {}
onExit(() => stopWaiting())

const isMissing = () => !store.getState().session.company_config

/** For a start that got no company configuration: fetches it, with regions and currency, when the network is back. */
export function catchUpConfiguration(onLoaded: (config: CompanyConfig) => void): void {
  function take(config: CompanyConfig): void {
    if (!isMissing()) return
    onLoaded(config)
    ConfigurationService.getRegion()
    ConfigurationService.getCompanyCurrency()
  }
  stopWaiting()
  stopWaiting = whenReachable(() => {
    if (isMissing()) ConfigurationService.loadSerivceConfiguration(take, () => catchUpConfiguration(onLoaded))
  })
}
