import { useCallback, useEffect, useState } from 'react'
import { useTurns } from '#/ui/turns'

/**
 * Asks the server, and then calls one of the two callbacks, like the functions of the API clients. An async function may
 * also reject instead of calling `onError`. If `onError` is called after `onSuccess`, the data stays on the screen.
 */
export type Load<Data> = (onSuccess: (data: Data) => void, onError: () => void) => unknown

type State<Data> = { status: 'loading' | 'ready' | 'failed'; data?: Data; isRefreshing?: boolean }

export type Loaded<Data> = ReturnType<typeof useLoaded<Data>>

/**
 * Loads data for a screen. Keep the same `load` function over all renderings (`useCallback`): a new one is taken for
 * another question, and the old data disappears. Only the reply to the latest call counts. A call without an answer is
 * repeated by itself once the server can be reached. Without `load` nothing is loaded, and there is no data.
 */
export function useLoaded<Data>(load: Load<Data> | undefined) {
  const [answer, setAnswer] = useState<State<Data> & { to?: Load<Data> }>({ status: 'loading' })
  const turns = useTurns()

  const reload = useCallback(() => {
    const turn = turns.next(reload)
    if (!load) return
    setAnswer(now =>
      now.to === load && now.status === 'ready' ? { ...now, isRefreshing: true } : { status: 'loading' },
    )
    // If there is earlier data for the same question, keep it: it is better than an error.
    const fail = () =>
      turn.hasFailed() &&
      setAnswer(now =>
        now.status === 'ready' ? { ...now, isRefreshing: false } : { status: 'failed', to: load },
      )
    const asked = load(data => turn.isLatest() && setAnswer({ status: 'ready', data, to: load }), fail)
    Promise.resolve(asked).catch(fail)
  }, [load, turns])

  useEffect(reload, [reload])

  const {
    status,
    data,
    isRefreshing = false,
  }: State<Data> = answer.to === load ? answer : { status: 'loading' }
  return { status: load ? status : 'ready', data, isRefreshing, reload }
}
