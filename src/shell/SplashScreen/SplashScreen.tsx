import type { StackScreenProps } from '@react-navigation/stack'
import { lazy, Suspense, useEffect, useRef } from 'react'
import { Animated, Image, ImageBackground, StatusBar, StyleSheet, Text, View } from 'react-native'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { EditionPictures } from '#/config/look/Images'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { Strings } from '#/strings/Strings'
import { Spinner } from '#/ui/Spinner'
import { useSplash } from './useSplash'

const TestUserPrompt = lazy(() =>
  import('./TestUserPrompt').then(module => ({ default: module.TestUserPrompt })),
)

const Logo = () => (
  <Image source={EditionPictures.ic_splash_logo} style={EditionConfig.splashImageSize} resizeMode="contain" />
)

function Art() {
  const { showSplashImage, gifSplash, showSplashLogo } = EditionConfig
  if (!showSplashImage) return <Logo />
  if (gifSplash) return <Image source={EditionPictures.ic_splash} style={styles.full} resizeMode="contain" />
  return (
    <ImageBackground source={EditionPictures.ic_splash} style={[styles.full, styles.centred]}>
      {showSplashLogo && <Logo />}
    </ImageBackground>
  )
}

/** Prepares the running application behind the edition's art, then leads to the first screen. */
export function SplashScreen({ route }: StackScreenProps<RouteParams, 'Splash'>) {
  const { loading, testAppToken, askForTestUser, loadConfiguration } = useSplash(route.params?.sessionEnded)
  const appear = useRef(new Animated.Value(0)).current

  useEffect(() => {
    Animated.timing(appear, { toValue: 1, duration: 500, useNativeDriver: false }).start()
  }, [appear])

  return (
    <View style={styles.screen}>
      <StatusBar translucent backgroundColor="transparent" />
      <Animated.View
        style={[
          styles.full,
          styles.centred,
          {
            opacity: appear,
            transform: [{ translateY: appear.interpolate({ inputRange: [0, 1], outputRange: [40, 0] }) }],
          },
        ]}
      >
        <Art />
      </Animated.View>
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
  screen: { flex: 1, backgroundColor: Colors.splashBg ?? Colors.Defaultwhite },
  full: { position: 'absolute', top: 0, bottom: 0, start: 0, end: 0 },
  centred: { alignItems: 'center', justifyContent: 'center' },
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
