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

/** How near to the screen's edge a swipe must begin to open the menu, in layout units. */
const EDGE = 32

/** How far the finger must move to open the menu, or back to close it. */
const FAR = 48

const isOpening = ({ from, by }: Sideways) => from < EDGE && by > FAR
const isClosing = ({ by }: Sideways) => by < -FAR

type LayerProps = { navigation: { openDrawer(): void }; children: ReactElement }

/** One of the two homes. While the menu covers it, no key may press its buttons, which the driver does not see. */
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

/** Gives the focus to the menu while it is open, and then back to the button that opened it. */
function useFocusWhile(open: boolean) {
  const ref = useRef<View>(null)
  useEffect(() => {
    if (open) return lendFocus(ref.current)
  }, [open])
  return ref
}

/**
 * The side menu's panel. While it is closed it stands beside the page, where no key and no screen reader may reach it.
 */
function Panel({ navigation }: DrawerContentComponentProps) {
  const open = useDrawerStatus() === 'open'
  const ref = useFocusWhile(open)
  useSideways(ref, isClosing, () => navigation.closeDrawer())
  useEffect(() => {
    if (open) InteractionManager.runAfterInteractions(loadMenuScreens)
  }, [open])
  return (
    <View ref={ref} role="navigation" tabIndex={-1} style={[styles.fill, !open && styles.closed]}>
      {/* The menu stays when one home replaces the other. The language may change then, so draw the menu anew. */}
      <SideMenu key={spokenLanguage()} navigation={navigation} />
    </View>
  )
}

/** The driver's two homes, offline and online, and the side menu. */
export function HomeDrawer() {
  return (
    <Drawer.Navigator
      initialRouteName="Home"
      // The back button must not lead a driver who is online to the offline home.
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
  // The transition keeps the menu visible while it slides out.
  closed: {
    visibility: 'hidden',
    transitionProperty: 'visibility',
    transitionDuration: '300ms',
  } as ViewStyle,
})
