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

/** Tells once why the position is used in the background; comes back at each start until it is acknowledged. */
function showPermissonConsent(): void {
  if (store.getState().session.isPermissionAsked === true) return
  Alert.alert(
    Strings.bg_location_title,
    Strings.location_permission_msg,
    [{ text: Strings.btnOkay, onPress: () => store.dispatch(setSessionField('isPermissionAsked', true)) }],
    { cancelable: false },
  )
}

/** Brings the application's script up to date, by a signed update in editions that get those, else silently. */
async function checkForOTAUpdate(): Promise<void> {
  const { deploymentKey } = EditionConfig
  holdBuild({ awaitsSignedUpdate: !!deploymentKey })
  if (!deploymentKey) return
  const { syncSignedUpdate } = await untilLoaded(() => import('./syncSignedUpdate'))
  await syncSignedUpdate(deploymentKey)
}

/** Runs each step only while the splash is open: an accepted request, which has closed it, leads the driver on by itself. */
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

/** The start-up behind the splash. `sessionEnded` changes when the session ends while the splash already shows. */
export function useSplash(sessionEnded: number | undefined) {
  const [hasConfig] = useState(() => !!store.getState().session.company_config)
  const [loading, setLoading] = useState(false)
  const [testAppToken, askForTestUser] = useState(false)
  const goOn = useNextStep()

  /** The test edition waits for a user's id before all else, also once a session has ended behind the splash. */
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
    // A new page has asked already.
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

  // A change of language pushes the splash. Going back would end at a choice that is made, with nothing behind it.
  useEffect(() => handleAndroidBackButton(() => NavigationService.getRoute()?.name === 'Splash'), [])

  // No callback comes from a request that ended the session, so nothing else would lead on from here.
  const decideAnew = useEffectEvent(() => {
    askAnew()
    runSplash(true)
  })
  useEffect(() => {
    if (sessionEnded) decideAnew()
  }, [sessionEnded])

  return { loading, testAppToken, askForTestUser, loadConfiguration }
}
