import { useEffect, useMemo, useSyncExternalStore } from 'react'
import type { Id } from '#/base/ids'
import { createScreenState } from '#/ui/createScreenState'
import { createTurns } from '#/ui/turns'

const PAGE_SIZE = 10

/** The page that is asked for: by its offset, or by its number, counted from 1. */
export type PageRequest = { start: number; limit: number; page: number }

export type Page<Row> = { rows: readonly Row[]; isLast: boolean }

/** Where a list comes from. It must keep its identity (`useMemo`): another source is another list. */
export type PageSource<Row> = {
  ask(request: PageRequest, onSuccess: (page: Page<Row>) => void, onError: () => void): void
  /** Tells rows apart, as one may slip into the next page when a new one is added at the top. */
  idOf?(row: Row): Id | undefined
}

/** A page as most replies give it: the list ends with `is_last` "Y", or with a page that is not full. */
export const pageOf = <Row>(rows: readonly Row[] | undefined, is_last?: string): Page<Row> => ({
  rows: rows ?? [],
  isLast: is_last === 'Y' || (rows?.length ?? 0) < PAGE_SIZE,
})

type ListState<Row> = {
  rows: readonly Row[]
  /** Of the first page. */
  status: 'loading' | 'ready' | 'failed'
  isRefreshing: boolean
  /** Of the page after the last one shown. */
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
    )
  }

  /** Asks for the first page anew. The rows stay until it comes, and when it fails. */
  function reload(): void {
    const { status, more } = read()
    const isShown = status === 'ready'
    write(isShown ? { isRefreshing: true, more: more === 'loading' ? 'there' : more } : { status: 'loading' })
    askPage(0, () => write(isShown ? { isRefreshing: false } : { status: 'failed' }), reload)
  }

  /** Asks for the next page, or again for one that failed. */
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
    /** Asks for the list as it comes to be shown. Returns the function for its end. */
    open() {
      const end = turns.open()
      reload()
      return end
    },
    /** Changes the rows shown, as when the driver has taken or read one. */
    changeRows: (change: (rows: readonly Row[]) => readonly Row[]) => write({ rows: change(read().rows) }),
  }
}

export type PagedRows<Row> = ReturnType<typeof usePagedList<Row>>

/** A list that the server gives page by page: an overtaken reply is dropped, and no row shows twice. */
export function usePagedList<Row>(source: PageSource<Row>) {
  const { read, subscribe, reload, loadMore, changeRows, open } = useMemo(
    () => createPagedList(source),
    [source],
  )
  useEffect(open, [open])
  return { ...useSyncExternalStore(subscribe, read), idOf: source.idOf, reload, loadMore, changeRows }
}
