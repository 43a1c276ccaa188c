import { useEffect, useMemo, useSyncExternalStore } from 'react'
import type { Id } from '#/base/ids'
import { createScreenState } from '#/ui/createScreenState'
import { createTurns } from '#/ui/turns'

export const PAGE_SIZE = 10

/** The page to be loaded. `start` is its offset, `page` its number, counted from 1; each server call uses one of them. */
export type PageRequest = { start: number; limit: number; page: number }

export type Page<Row> = { rows: readonly Row[]; isLast: boolean }

/**
 * Loads the pages of a list. Keep the same object over all renderings (`useMemo`), because a new one starts a new list.
 */
export type PageSource<Row> = {
  /** `changeRows` is for what comes after its page: it changes all rows that the list then shows. */
  ask(
    request: PageRequest,
    onSuccess: (page: Page<Row>) => void,
    onError: () => void,
    changeRows: (change: (rows: readonly Row[]) => readonly Row[]) => void,
  ): void
  /**
   * The id of a row. It is used to drop duplicates: if a new row is added at the top, another one moves on to the next
   * page and comes twice.
   */
  idOf?(row: Row): Id | undefined
}

/** Makes a page from a usual reply. It is the last one if `is_last` is "Y" or if it is not full. */
export const pageOf = <Row>(rows: readonly Row[] | undefined, is_last?: string): Page<Row> => ({
  rows: rows ?? [],
  isLast: is_last === 'Y' || (rows?.length ?? 0) < PAGE_SIZE,
})

type ListState<Row> = {
  rows: readonly Row[]
  /** The state of the first page. */
  status: 'loading' | 'ready' | 'failed'
  isRefreshing: boolean
  /** The state of the next page. */
  more: 'there' | 'loading' | 'failed' | 'none'
}

function createPagedList<Row>({ ask, idOf }: PageSource<Row>) {
  const { read, write, subscribe } = createScreenState<ListState<Row>>({
    rows: [],
    status: 'loading',
    isRefreshing: false,
    more: 'none',
  })
  let pagesShown = 0
  const turns = createTurns()

  /** Changes the rows on the phone, for example when the driver has accepted or read one. */
  const changeRows = (change: (rows: readonly Row[]) => readonly Row[]) =>
    write({ rows: change(read().rows) })

  function withoutTwins(rows: readonly Row[]): Row[] {
    const seen = new Set<string>()
    return rows.filter(row => {
      const id = idOf?.(row)
      return id == null || (!seen.has(String(id)) && !!seen.add(String(id)))
    })
  }

  function askPage(index: number, onError: () => void, askAgain: () => void): void {
    const turn = turns.next(askAgain)
    ask(
      { start: index * PAGE_SIZE, limit: PAGE_SIZE, page: index + 1 },
      ({ rows, isLast }) => {
        if (!turn.isLatest()) return
        pagesShown = index + 1
        write({
          rows: withoutTwins(index === 0 ? rows : [...read().rows, ...rows]),
          status: 'ready',
          isRefreshing: false,
          more: isLast ? 'none' : 'there',
        })
      },
      () => turn.hasFailed() && onError(),
      changeRows,
    )
  }

  /** Loads the first page again. The present rows stay until it has come, or if it fails. */
  function reload(): void {
    const { status, more } = read()
    const isShown = status === 'ready'
    write(isShown ? { isRefreshing: true, more: more === 'loading' ? 'there' : more } : { status: 'loading' })
    askPage(0, () => write(isShown ? { isRefreshing: false } : { status: 'failed' }), reload)
  }

  /** Loads the next page, also if that has failed before. */
  function loadMore(): void {
    const { isRefreshing, more } = read()
    if (isRefreshing || more === 'none' || more === 'loading') return
    write({ more: 'loading' })
    askPage(pagesShown, () => write({ more: 'failed' }), loadMore)
  }

  return {
    read,
    subscribe,
    reload,
    loadMore,
    /** Loads the list when it opens. Returns a function to be called when it closes. */
    open() {
      const end = turns.open()
      reload()
      return end
    },
    changeRows,
  }
}

export type PagedRows<Row> = ReturnType<typeof usePagedList<Row>>

/** A list that the server sends page by page. Replies that are out of date are dropped, and no row shows twice. */
export function usePagedList<Row>(source: PageSource<Row>) {
  const { read, subscribe, reload, loadMore, changeRows, open } = useMemo(
    () => createPagedList(source),
    [source],
  )
  useEffect(open, [open])
  return { ...useSyncExternalStore(subscribe, read), idOf: source.idOf, reload, loadMore, changeRows }
}
