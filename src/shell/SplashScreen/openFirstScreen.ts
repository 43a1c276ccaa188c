import { EditionConfig } from '#/config/edition/EditionConfig'
import { NavigationService } from '#/core/navigation/NavigationService'
import { store } from '#/core/store/store'
import { RemoteLogger } from '#/net/reports/RemoteLogger'
import { loadWork } from '#/shell/firstRoute'

function openSignedOut(): void {
  const { company_config, language_id } = store.getState().session
  const choosesLanguage = company_config?.signup_config?.multi_language === 'Y' && !language_id
  NavigationService.reset(choosesLanguage ? 'ChangeLanguage' : 'IntroScreen')
}

/**
 * Opens the first screen after the splash: the sign-in, the offline home, or the driver's work. Steps that follow on a
 * reply are passed to `goOn`, which runs them only while the splash is open.
 */
export function openFirstScreen(goOn: (step: () => void) => void): void {
  const { session } = store.getState()
  RemoteLogger.setDefaultAttribute('apikey', session.company?.company_uuid || EditionConfig.uuid)

  const driver = session.user?.id
  if (!session.is_logged_in || !driver) {
    openSignedOut()
    return
  }
  RemoteLogger.setDefaultAttribute('headers.user_id', String(driver))
  RemoteLogger.setDefaultAttribute('driver_id', String(driver))
  if (!session.isOnline) {
    NavigationService.reset('Home')
    return
  }
  // The session may end while the script loads, or while the server is asked for the driver's trip.
  const goOnAtWork = (step: () => void) =>
    goOn(() => (store.getState().session.isOnline ? step() : openFirstScreen(goOn)))
  loadWork().then(({ openWorkAtStart }) => goOnAtWork(() => openWorkAtStart(driver, goOnAtWork)))
}
