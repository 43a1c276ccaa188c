import { useFocusEffect } from '@react-navigation/native'
import { useCallback } from 'react'
import { BackHandler, Image, type ImageSourcePropType, StyleSheet, Text, View } from 'react-native'
import { Fonts } from '#/config/look/Fonts'
import { Images } from '#/config/look/Images'
import { NavigationService } from '#/core/navigation/NavigationService'
import { store } from '#/core/store/store'
import { MainContainer } from './MainContainer'
import { ScrollContainer } from './ScrollContainer'

type Notice = {
  /** The server's message. */
  message?: string
  image?: ImageSourcePropType
}

type Props = Notice & { route?: { params?: Notice } }

/**
 * Leads a signed-in driver to the online home, which finds out by itself whether he is still online. Anybody else starts
 * again at the splash.
 */
function leave(): true {
  if (store.getState().session.is_logged_in) NavigationService.reset('Home', { screen: 'MainHome' })
  else NavigationService.reset('Splash')
  return true
}

/** Tells the driver that the service is under maintenance. It stays until he goes back. */
export function UnderMaintainance({ route, ...notice }: Props) {
  const { message, image = Images.ic_PaymentFailedImg } = route?.params ?? notice
  useFocusEffect(
    useCallback(() => {
      const subscription = BackHandler.addEventListener('hardwareBackPress', leave)
      return () => subscription.remove()
    }, []),
  )
  return (
    <MainContainer
      header={{ title: 'Under Maintenance', left: { image: Images.ic_BackWhiteIcon, onPress: leave } }}
    >
      <ScrollContainer>
        <View style={styles.column}>
          <Image source={image} resizeMode="contain" style={styles.image} />
          <Text role="alert" style={styles.message}>
            {message}
          </Text>
        </View>
      </ScrollContainer>
    </MainContainer>
  )
}

const styles = StyleSheet.create({
  column: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: 16 },
  image: { width: 80, height: 80 },
  message: { marginTop: 10, fontFamily: Fonts.name.bold, fontSize: Fonts.size._19px, textAlign: 'center' },
})
