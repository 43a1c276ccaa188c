import type { StackScreenProps } from '@react-navigation/stack'
import { Suspense, useEffect, useState } from 'react'
import { Image, StatusBar, StyleSheet, Text, View } from 'react-native'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { EditionPictures } from '#/config/look/Images'
import { splashArt, splashGround } from '#/config/look/splash'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { isLaunching, leaveLaunchScreen, untilLaunched } from '#/platform/launchScreen'
import { Strings } from '#/strings/Strings'
import { lateView } from '#/ui/lateView'
import { movesOnce, play } from '#/ui/motion'
import { Spinner } from '#/ui/Spinner'
import { useSplash } from './useSplash'

const TestUserPrompt = lateView(async () => (await import('./TestUserPrompt')).TestUserPrompt)

/** Shows the edition's art while the application gets ready, and then opens the first screen. */
export function SplashScreen({ route }: StackScreenProps<RouteParams, 'Splash'>) {
  const { loading, testAppToken, askForTestUser, loadConfiguration } = useSplash(route.params?.sessionEnded)
  const [isAtLaunch] = useState(isLaunching)

  // When the application starts, the page itself already shows this art, which may still be moving in.
  useEffect(() => {
    untilLaunched().then(leaveLaunchScreen)
    return leaveLaunchScreen
  }, [])

  return (
    <View style={styles.screen}>
      <StatusBar translucent backgroundColor="transparent" />
      <View ref={movesOnce} style={[styles.full, styles.centred, !isAtLaunch && styles.movesIn]}>
        {splashArt(EditionConfig).map(({ name, fit }) => (
          <Image
            key={name}
            source={EditionPictures[name]}
            resizeMode={fit}
            style={name === 'ic_splash_logo' ? EditionConfig.splashImageSize : styles.full}
          />
        ))}
      </View>
      {loading && (
        <>
          <Spinner style={styles.spinner} color={indicator} />
          <Text style={styles.loading}>{Strings.loading}</Text>
        </>
      )}
      {testAppToken && (
        <Suspense>
          <TestUserPrompt onClose={() => askForTestUser(false)} onSignedIn={loadConfiguration} />
        </Suspense>
      )}
    </View>
  )
}

const indicator = Colors.splashIndicator ?? Colors.PrimaryColor700

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: splashGround },
  full: { position: 'absolute', top: 0, bottom: 0, start: 0, end: 0 },
  centred: { alignItems: 'center', justifyContent: 'center' },
  movesIn: play(500, { opacity: 0, transform: 'translateY(40px)' }, { opacity: 1, transform: 'none' }),
  spinner: { position: 'absolute', bottom: 40, start: 0, end: 0 },
  loading: {
    position: 'absolute',
    bottom: 18,
    start: 0,
    end: 0,
    color: indicator,
    fontFamily: Fonts.name.regular,
    fontSize: Fonts.size._12px,
    textAlign: 'center',
  },
})
