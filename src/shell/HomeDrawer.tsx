import {
  createDrawerNavigator,
  type DrawerContentComponentProps,
  useDrawerStatus,
} from '@react-navigation/drawer'
import { type ReactElement, useEffect, useRef } from 'react'
import { InteractionManager, StyleSheet, View, type ViewStyle } from 'react-native'
import { spokenLanguage } from '#/core/language'
import type { HomeDrawerParams } from '#/core/navigation/params/shell'
import { OfflineHome } from '#/features/home/OfflineHome/OfflineHome'
import { lendFocus } from '#/platform/elements'
import type { Sideways } from '#/platform/swipes'
import { Covered } from '#/ui/screen/Covered'
import { useSideways } from '#/ui/useSideways'
import { loadMenuScreens, onDemand } from './onDemand'
import { SideMenu } from './SideMenu/SideMenu'
import { screenLayer } from './screenLayer'

const Drawer = createDrawerNavigator<HomeDrawerParams>()

const OnlineHome = onDemand(async () => (await import('#/features/home/OnlineHome/OnlineHome')).OnlineHome, {
  isUrgent: true,
})

/** How near to the edge a swipe begins that brings in the menu, in layout units. */
const EDGE = 32

/** How far the finger has then come, or back to put the menu away. */
const FAR = 48

const isOpening = ({ from, by }: Sideways) => from < EDGE && by > FAR
const isClosing = ({ by }: Sideways) => by < -FAR

type LayerProps = { navigation: { openDrawer(): void }; children: ReactElement }

/** The open menu lies over the home, where a key would press buttons that the driver does not see. */
function HomeLayer({ navigation, children }: LayerProps) {
  const isCovered = useDrawerStatus() === 'open'
  const ref = useRef<View>(null)
  useSideways(ref, isOpening, () => navigation.openDrawer())
  return (
    <View ref={ref} style={styles.fill}>
      <Covered isCovered={isCovered} style={styles.fill}>
        {screenLayer({ children })}
      </Covered>
    </View>
  )
}

/** Takes the focus while it is open, and gives it back to the button that opened it. */
function useFocusWhile(open: boolean) {
  const ref = useRef<View>(null)
  useEffect(() => {
    if (open) return lendFocus(ref.current)
  }, [open])
  return ref
}

/** The closed panel stands beside the page: no key and no screen reader may reach it there. */
function Panel({ navigation }: DrawerContentComponentProps) {
  const open = useDrawerStatus() === 'open'
  const ref = useFocusWhile(open)
  useSideways(ref, isClosing, () => navigation.closeDrawer())
  useEffect(() => {
    if (open) InteractionManager.runAfterInteractions(loadMenuScreens)
  }, [open])
  return (
    <View ref={ref} role="navigation" tabIndex={-1} style={[styles.fill, !open && styles.closed]}>
      {/* It stays as one home takes the place of the other, and with that the language may change. */}
      <SideMenu key={spokenLanguage()} navigation={navigation} />
    </View>
  )
}

/** The driver's two homes, offline and online, and the side menu. */
export function HomeDrawer() {
  return (
    <Drawer.Navigator
      initialRouteName="Home"
      // Back must not bring a driver who is online to the offline home.
      backBehavior="none"
      screenOptions={{ headerShown: false, drawerType: 'slide', drawerStyle: styles.drawer }}
      screenLayout={({ navigation, children }) => <HomeLayer navigation={navigation}>{children}</HomeLayer>}
      drawerContent={props => <Panel {...props} />}
    >
      <Drawer.Screen name="Home" component={OfflineHome} />
      <Drawer.Screen name="MainHome" component={OnlineHome} />
    </Drawer.Navigator>
  )
}

const styles = StyleSheet.create({
  drawer: { width: '100%' },
  fill: { flex: 1, outlineStyle: 'solid', outlineWidth: 0 },
  // The transition keeps it visible while it slides away.
  closed: {
    visibility: 'hidden',
    transitionProperty: 'visibility',
    transitionDuration: '300ms',
  } as ViewStyle,
})
