import { Component, type ReactNode, useCallback, useEffect, useState } from 'react'
import {
  FlatList,
  type FlatListProps,
  type ImageSourcePropType,
  RefreshControl,
  StyleSheet,
  type ViewToken,
} from 'react-native'
import { SizeScale } from '#/config/look/SizeScale'
import { reportCaughtError } from '#/platform/scriptErrors'
import { Strings } from '#/strings/Strings'
import { CommonStyle } from '#/ui/CommonStyle'
import { Spinner } from '#/ui/Spinner'
import { LoadFailed } from '#/ui/screen/LoadFailed'
import { EmptyNotice } from '#/ui/screen/NoDataView'
import type { PagedRows } from './usePagedList'

type Props<Row> = Omit<FlatListProps<Row>, 'data'> & {
  list: PagedRows<Row>
  /** What an empty list says. */
  empty: { message: string; image?: ImageSourcePropType }
  /** What a pull does, where it is more than loading the list anew. */
  onRefresh?: () => void
}

const ROWS_AHEAD = 3

/**
 * Asks for the next page while one of the last rows is in view. The list's own `onEndReached` fires only in the moment
 * of a scroll, and misses a page that is too short to be scrolled.
 */
function useNextPage<Row>({ rows, more, isRefreshing, loadMore }: PagedRows<Row>) {
  const [lastSeen, setLastSeen] = useState(-1)
  const isDue = more === 'there' && !isRefreshing && lastSeen >= rows.length - ROWS_AHEAD
  useEffect(() => {
    if (isDue) loadMore()
  })
  return useCallback(
    ({ viewableItems }: { viewableItems: ViewToken[] }) => setLastSeen(viewableItems.at(-1)?.index ?? -1),
    [],
  )
}

type RowProps = { item: unknown; children: ReactNode }

/** A record that cannot be drawn costs the driver its own row, and neither the others nor the whole application. */
class Row extends Component<RowProps, { hasFailed: boolean }> {
  override state = { hasFailed: false }

  static getDerivedStateFromError = () => ({ hasFailed: true })

  override componentDidCatch = reportCaughtError

  override componentDidUpdate({ item }: RowProps): void {
    if (this.state.hasFailed && item !== this.props.item) this.setState({ hasFailed: false })
  }

  override render() {
    return this.state.hasFailed ? <EmptyNotice message={Strings.something_went_wrong} /> : this.props.children
  }
}

/** What a list says of a row is reckoned here, beneath that row, which can fail alone. */
const Drawn = ({ draw }: { draw: () => ReactNode }) => draw()

/**
 * Draws a paged list with its states for loading, empty and failed. What scrolls with the rows goes into
 * `ListHeaderComponent`; it shows in each of these states.
 */
export function PagedList<Item>({
  list,
  empty,
  onRefresh,
  contentContainerStyle,
  renderItem,
  ...props
}: Props<Item>) {
  const noteRowsInView = useNextPage(list)
  const spinner = <Spinner size="large" style={styles.spinner} />
  const inPlaceOfRows = {
    loading: spinner,
    failed: <LoadFailed onRetry={list.reload} />,
    ready: <EmptyNotice {...empty} />,
  }
  const afterRows = {
    loading: spinner,
    failed: <LoadFailed onRetry={list.loadMore} />,
    there: null,
    none: null,
  }
  return (
    <FlatList
      data={list.rows}
      renderItem={info => (
        <Row item={info.item}>
          <Drawn draw={() => renderItem?.(info)} />
        </Row>
      )}
      keyExtractor={(row, index) => String(list.idOf?.(row) ?? `at ${index}`)}
      style={CommonStyle.containerStyle}
      contentContainerStyle={[styles.filled, contentContainerStyle]}
      refreshControl={<RefreshControl refreshing={list.isRefreshing} onRefresh={onRefresh ?? list.reload} />}
      onViewableItemsChanged={noteRowsInView}
      windowSize={7}
      ListEmptyComponent={inPlaceOfRows[list.status]}
      ListFooterComponent={afterRows[list.more]}
      {...props}
    />
  )
}

const styles = StyleSheet.create({
  filled: { flexGrow: 1 },
  spinner: { flexGrow: 1, padding: SizeScale.size24 },
})
