import type { FlatListProps, ScrollViewProps } from 'react-native'
import { RefreshControl } from './RefreshControl'
import { ScrollView } from './ScrollView'

type ListProps = ScrollViewProps &
  Pick<FlatListProps<unknown>, 'onRefresh' | 'refreshing' | 'progressViewOffset'>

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
