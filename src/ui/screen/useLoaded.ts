import { useCallback, useEffect, useState } from 'react'
import { useTurns } from '#/ui/turns'

/**
 * Asks the server, and answers through one of the two callbacks, as the API clients do; one that is async may reject in
 * place of the second. What fails after a success has more to ask: what was given shows until then.
 */
export type Load<Data> = (onSuccess: (data: Data) => void, onError: () => void) => unknown

type State<Data> = { status: 'loading' | 'ready' | 'failed'; data?: Data; isRefreshing?: boolean }

export type Loaded<Data> = ReturnType<typeof useLoaded<Data>>

/**
 * What a screen reads from the server. `load` must keep its identity (`useCallback`): another one is another question,
 * whose answer is awaited with nothing shown. Only the latest call's reply counts. What got no answer is asked again by
 * itself once the server can be reached. Without a `load` there is nothing to ask, and no data.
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
    // What is shown answers the same question, and is better than nothing.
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
