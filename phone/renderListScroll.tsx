import type { FlatListProps, ScrollViewProps } from 'react-native'
import { RefreshControl } from './RefreshControl'
import { ScrollView } from './ScrollView'

type ListProps = ScrollViewProps &
  Pick<FlatListProps<unknown>, 'onRefresh' | 'refreshing' | 'progressViewOffset'>

/** Milliseconds. */
const LONGEST_WAIT = 300

// A list of react-native-web draws more rows, and says which ones are in view, once the page is idle. Under a moving map
// a busy phone may not be idle for many seconds. Who wants to wait however long it takes names 0 as his limit.
const whenIdle = window.requestIdleCallback?.bind(window)
if (whenIdle)
  window.requestIdleCallback = (act, options) => whenIdle(act, { timeout: LONGEST_WAIT, ...options })

/** What a list scrolls in: react-native-web's lists would take its own scroll view, which neither flings nor pulls. */
export function renderListScroll({ onRefresh, refreshing, progressViewOffset, ...props }: ListProps) {
  const pull = onRefresh ? (
    <RefreshControl
      refreshing={refreshing === true}
      onRefresh={onRefresh}
      progressViewOffset={progressViewOffset}
    />
  ) : undefined
  return <ScrollView {...props} refreshControl={props.refreshControl ?? pull} />
}
