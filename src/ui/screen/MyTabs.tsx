import { lazy, Suspense } from 'react'
import { StyleSheet, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import type { TopTabsProps } from './TopTabs'

// The tab navigator is large and no first screen has tabs.
const TopTabs = lazy(() => import('./TopTabs').then(({ TopTabs }) => ({ default: TopTabs })))

/** A bar of tabs over their pages. */
export const MyTabs = (props: TopTabsProps) => (
  <Suspense fallback={<View style={styles.bar} />}>
    <TopTabs {...props} />
  </Suspense>
)

const styles = StyleSheet.create({ bar: { height: 48, backgroundColor: Colors.PrimaryColor700 } })
