import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react'
import { Alert } from 'react-native'
import { checkForPaymentGatewayInitialization } from '#/actions/checkForPaymentGatewayInitialization'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { handleAndroidBackButton } from '#/core/navigation/AndroidBackButton'
import { NavigationService } from '#/core/navigation/NavigationService'
import { setSessionField, store } from '#/core/store/store'
import { askAnew, untilAnswered } from '#/net/needs'
import { AwsUtils } from '#/platform/AwsUtils'
import { device } from '#/platform/device'
import { isLaunching } from '#/platform/launchScreen'
import { holdBuild } from '#/platform/serviceWorker'
import { untilLoaded } from '#/platform/untilLoaded'
import { speakDriversLanguage } from '#/shell/firstRoute'
import { Strings } from '#/strings/Strings'
import { isTestEdition } from './isTestEdition'
import { openFirstScreen } from './openFirstScreen'

const LEAST_TIME = 1500

/** Explains why the position is used in the background. Shows again at each start until the driver has pressed OKAY. */
function showPermissonConsent(): void {
  if (store.getState().session.isPermissionAsked === true) return
  Alert.alert(
    Strings.bg_location_title,
    Strings.location_permission_msg,
    [{ text: Strings.btnOkay, onPress: () => store.dispatch(setSessionField('isPermissionAsked', true)) }],
    { cancelable: false },
  )
}

/** Updates the application. Editions with an update key get signed updates, all others update silently. */
async function checkForOTAUpdate(): Promise<void> {
  const { deploymentKey } = EditionConfig
  holdBuild({ awaitsSignedUpdate: !!deploymentKey })
  if (!deploymentKey) return
  const { syncSignedUpdate } = await untilLoaded(() => import('./syncSignedUpdate'))
  await syncSignedUpdate(deploymentKey)
}

/**
 * Returns a function that runs a step only while the splash is open. If the driver has accepted a request meanwhile,
 * the splash has closed, and the request leads him on.
 */
function useNextStep(): (step: () => void) => void {
  const isOpen = useRef(false)
  useEffect(() => {
    isOpen.current = true
    return () => {
      isOpen.current = false
    }
  }, [])
  return useCallback(step => {
    if (isOpen.current) step()
  }, [])
}

/** All that happens while the splash shows. `sessionEnded` changes if the session ends meanwhile. */
export function useSplash(sessionEnded: number | undefined) {
  const [hasConfig] = useState(() => !!store.getState().session.company_config)
  const [loading, setLoading] = useState(false)
  const [testAppToken, askForTestUser] = useState(false)
  const goOn = useNextStep()

  /**
   * Whether a tester has to enter a user's id first. Also asks for it. This may happen again if the session ends while
   * the splash shows.
   */
  const isTesterAwaited = () => {
    const isAwaited = isTestEdition && !store.getState().session.company?.company_id
    if (isAwaited) askForTestUser(true)
    return isAwaited
  }

  const runSplash = (now: boolean) => {
    if (!now) return
    setTimeout(() => {
      goOn(() => {
        setLoading(false)
        if (!isTesterAwaited()) openFirstScreen(goOn)
      })
    }, LEAST_TIME)
  }

  const loadConfiguration = async () => {
    setLoading(!hasConfig)
    runSplash(hasConfig)
    checkForOTAUpdate()
    await untilAnswered('settings')
    runSplash(!hasConfig)
  }

  const start = useEffectEvent(async () => {
    // A page that has just been loaded has already asked the server for what the session needs.
    if (!isLaunching()) askAnew()
    if (device.isAndroid && !(await AwsUtils.isGooglePlayServiceAvailable())) return
    const { session } = store.getState()
    checkForPaymentGatewayInitialization(session)
    await speakDriversLanguage()
    if (!isTesterAwaited()) loadConfiguration()
    if (device.isAndroid) showPermissonConsent()
  })
  useEffect(() => {
    start()
  }, [])

  // After a change of language the splash opens above the other screens. The back button must not lead back to the
  // choice of the language: it has been made, and at the first start there is no screen behind it.
  useEffect(() => handleAndroidBackButton(() => NavigationService.getRoute()?.name === 'Splash'), [])

  // A request that has ended the session calls no callback, so the start must be led on from here.
  const decideAnew = useEffectEvent(() => {
    askAnew()
    runSplash(true)
  })
  useEffect(() => {
    if (sessionEnded) decideAnew()
  }, [sessionEnded])

  return { loading, testAppToken, askForTestUser, loadConfiguration }
}
