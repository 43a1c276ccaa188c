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
  /** Shown if the list is empty. */
  empty: { message: string; image?: ImageSourcePropType }
  /** Called when the driver pulls the list down. If absent, the list is loaded again. */
  onRefresh?: () => void
}

const ROWS_AHEAD = 3

/**
 * Loads the next page as soon as one of the last rows is visible. The list's own `onEndReached` is called only while the
 * driver scrolls, so it would not work for a page that is too short to scroll.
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

/** If a record cannot be drawn, only its own row shows an error. The other rows and the application go on. */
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

/** Calls the list's `renderItem` inside `Row`, so that an error in it is caught there. */
const Drawn = ({ draw }: { draw: () => ReactNode }) => draw()

/**
 * Draws a paged list, also while it is loading, if it is empty or if it has failed. Use `ListHeaderComponent` for content
 * that scrolls with the rows; it always shows.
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
