import {
  createDrawerNavigator,
  type DrawerContentComponentProps,
  useDrawerStatus,
} from '@react-navigation/drawer'
import { Pressable, StyleSheet, Text, View, type ViewStyle } from 'react-native'
import { PlainScreen } from './PlainScreen'
import type { HomeDrawerParams } from './RouteParams'

const Drawer = createDrawerNavigator<HomeDrawerParams>()

/** The closed panel stands beside the page: no key and no screen reader may reach it there. */
function Panel({ navigation }: DrawerContentComponentProps) {
  const open = useDrawerStatus() === 'open'
  return (
    <View role="navigation" style={[styles.panel, !open && styles.closed]}>
      <Pressable role="button" onPress={() => navigation.closeDrawer()}>
        <Text>Close</Text>
      </Pressable>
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
      drawerContent={props => <Panel {...props} />}
    >
      <Drawer.Screen name="Home" component={PlainScreen} />
      <Drawer.Screen name="MainHome" component={PlainScreen} />
    </Drawer.Navigator>
  )
}

const styles = StyleSheet.create({
  drawer: { width: '100%' },
  panel: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  // The transition keeps it visible while it slides away.
  closed: {
    visibility: 'hidden',
    transitionProperty: 'visibility',
    transitionDuration: '300ms',
  } as ViewStyle,
})
