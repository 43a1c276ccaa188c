import { type ComponentType, type FunctionComponent, lazy, Suspense, useState } from 'react'
import { ActivityIndicator, StyleSheet } from 'react-native'
import { untilLoaded } from '#/platform/untilLoaded'

const urgent: (() => Promise<unknown>)[] = []
let isWorkAhead = false

type ChosenProps<Props> = { choose: () => ComponentType<Props>; props: Props }

/** Keeps the screen with which it opened: another one in its place would start anew. */
function Chosen<Props extends object>({ choose, props }: ChosenProps<Props>) {
  const [Screen] = useState(choose)
  return (
    <Suspense fallback={<ActivityIndicator style={styles.loading} />}>
      <Screen {...props} />
    </Suspense>
  )
}

/**
 * A screen whose script loads when it first opens, so that the first screens stay light. Where there is no connection
 * it waits for one: a load that fails would take the whole application down. One that must open at once is urgent:
 * `loadUrgentScreens` gets its script ahead.
 */
export function onDemand<Props extends object>(
  load: () => Promise<FunctionComponent<Props>>,
  { isUrgent = false } = {},
): FunctionComponent<Props> {
  let loaded: FunctionComponent<Props> | undefined
  const loadOnce = async () => {
    loaded ??= await untilLoaded(load)
    return loaded
  }
  if (isUrgent) urgent.push(loadOnce)
  if (isUrgent && isWorkAhead) loadOnce()
  const Late: ComponentType<Props> = lazy(async () => ({ default: await loadOnce() }))
  // A late screen shows its spinner first, even when its script is there.
  const choose = () => loaded ?? Late
  return props => <Chosen choose={choose} props={props} />
}

/** For a driver who is about to work and may be called at any moment. */
export function loadUrgentScreens(): void {
  // Screens within screens become known only as those load.
  isWorkAhead = true
  for (const load of urgent) load()
}

const styles = StyleSheet.create({ loading: { flex: 1 } })
