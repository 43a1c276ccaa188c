import {
  createDrawerNavigator,
  type DrawerContentComponentProps,
  useDrawerStatus,
} from '@react-navigation/drawer'
import { useEffect } from 'react'
import { InteractionManager, StyleSheet, View, type ViewStyle } from 'react-native'
import type { HomeDrawerParams } from '#/core/navigation/params/shell'
import { OfflineHome } from '#/features/home/OfflineHome/OfflineHome'
import { loadMenuScreens, onDemand } from './onDemand'
import { SideMenu } from './SideMenu/SideMenu'
import { screenLayer } from './screenLayer'

const Drawer = createDrawerNavigator<HomeDrawerParams>()

const OnlineHome = onDemand(async () => (await import('#/features/home/OnlineHome/OnlineHome')).OnlineHome, {
  isUrgent: true,
})

/** The closed panel stands beside the page: no key and no screen reader may reach it there. */
function Panel({ navigation }: DrawerContentComponentProps) {
  const open = useDrawerStatus() === 'open'
  useEffect(() => {
    if (open) InteractionManager.runAfterInteractions(loadMenuScreens)
  }, [open])
  return (
    <View role="navigation" style={[styles.panel, !open && styles.closed]}>
      <SideMenu navigation={navigation} />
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
      screenLayout={screenLayer}
      drawerContent={props => <Panel {...props} />}
    >
      <Drawer.Screen name="Home" component={OfflineHome} />
      <Drawer.Screen name="MainHome" component={OnlineHome} />
    </Drawer.Navigator>
  )
}

const styles = StyleSheet.create({
  drawer: { width: '100%' },
  panel: { flex: 1 },
  // The transition keeps it visible while it slides away.
  closed: {
    visibility: 'hidden',
    transitionProperty: 'visibility',
    transitionDuration: '300ms',
  } as ViewStyle,
})
