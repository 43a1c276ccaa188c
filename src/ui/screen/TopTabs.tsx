import 'phone-views/animatedLists.ts'
import { createMaterialTopTabNavigator } from '@react-navigation/material-top-tabs'
import type { ComponentType } from 'react'
import { Colors } from '#/config/look/Colors'
import { Fonts } from '#/config/look/Fonts'
import { area } from '#/config/look/sizes'

export type TopTabsProps = {
  tabs: { name: string; component: ComponentType }[]
  /** The index of the tab shown first. */
  page?: number
  /** Whether the bar scrolls sideways. */
  scrollEnabled?: boolean
  /** Called with the index of the tab that now shows. */
  onChangeTab?: (tab: { i: number }) => void
}

/**
 * With "hidden", the browser would still scroll to a control that gets the focus while its tab slides in, and all tabs
 * would stay shifted. "clip" prevents that, but react-native's types do not know it.
 */
const unscrollable = { overflow: 'clip' as 'hidden' }

/** Until the bar has been measured, which takes a frame. Without a width all titles would lie on top of each other. */
const likelySize = { width: area.width }

const Tab = createMaterialTopTabNavigator()

export function TopTabs({ tabs, page = 0, scrollEnabled = false, onChangeTab }: TopTabsProps) {
  return (
    <Tab.Navigator
      backBehavior="none"
      style={unscrollable}
      initialLayout={likelySize}
      initialRouteName={tabs[page]?.name}
      screenListeners={{ state: ({ data }) => onChangeTab?.({ i: data.state.index }) }}
      screenOptions={{
        lazy: true,
        sceneStyle: { backgroundColor: Colors.Defaultwhite },
        tabBarScrollEnabled: scrollEnabled,
        tabBarStyle: { backgroundColor: Colors.PrimaryColor700 },
        tabBarIndicatorStyle: { backgroundColor: 'white' },
        tabBarActiveTintColor: Colors.Defaultwhite,
        tabBarInactiveTintColor: Colors.BlackColor200,
        tabBarLabelStyle: {
          fontFamily: Fonts.name.regular,
          fontSize: Fonts.size._15px,
          textAlign: 'center',
          textTransform: 'none',
        },
      }}
    >
      {tabs.map(({ name, component }) => (
        <Tab.Screen key={name} name={name} component={component} />
      ))}
    </Tab.Navigator>
  )
}
