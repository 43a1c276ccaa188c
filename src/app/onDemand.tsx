import { type FunctionComponent, lazy, Suspense } from 'react'
import { ActivityIndicator, StyleSheet } from 'react-native'
import { untilLoaded } from '#/platform/untilLoaded'

/**
 * A screen whose script loads when it first opens, so that the first screens stay light. Where there is no connection
 * it waits for one: a load that fails would take the whole application down.
 */
export function onDemand<Props extends object>(
  load: () => Promise<FunctionComponent<Props>>,
): FunctionComponent<Props> {
  const Screen = lazy(async () => ({ default: await untilLoaded(load) }))
  return props => (
    <Suspense fallback={<ActivityIndicator style={styles.loading} />}>
      <Screen {...props} />
    </Suspense>
  )
}

const styles = StyleSheet.create({ loading: { flex: 1 } })
