import { Suspense } from 'react'
import { StyleSheet, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { lateView } from '#/ui/lateView'
import { Spinner } from '#/ui/Spinner'
import type { TopTabsProps } from './TopTabs'

// Loaded when first needed, because the tab navigator is large and no first screen has tabs.
const TopTabs = lateView(async () => (await import('./TopTabs')).TopTabs)

/** A bar of tabs, with the page of the chosen tab below it. */
export const MyTabs = (props: TopTabsProps) => (
  <Suspense
    fallback={
      <>
        <View style={styles.bar} />
        <Spinner style={styles.loading} />
      </>
    }
  >
    <TopTabs {...props} />
  </Suspense>
)

const styles = StyleSheet.create({
  bar: { height: 48, backgroundColor: Colors.PrimaryColor700 },
  loading: { flex: 1 },
})
