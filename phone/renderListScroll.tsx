import type { FlatListProps, ScrollViewProps } from 'react-native'
import { RefreshControl } from './RefreshControl'
import { ScrollView } from './ScrollView'

type ListProps = ScrollViewProps &
  Pick<FlatListProps<unknown>, 'onRefresh' | 'refreshing' | 'progressViewOffset'>

/** Milliseconds after which a list draws its next rows, even if the phone is busy. */
const LONGEST_WAIT = 300

// The lists of react-native-web draw more rows, and tell which ones are visible, only when the page is idle. With a
// moving map a phone may be busy for many seconds, so this sets a limit for all code that waits until the page is idle.
// Code that needs no limit must pass 0 as its `timeout`.
const whenIdle = window.requestIdleCallback?.bind(window)
if (whenIdle)
  window.requestIdleCallback = (act, options) => whenIdle(act, { timeout: LONGEST_WAIT, ...options })

/**
 * Gives the lists our own `ScrollView`. That of react-native-web has no momentum events, and cannot be pulled down to
 * refresh.
 */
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
