import type { ReactNode } from 'react'
import { View } from 'react-native'
import { CommonStyle } from '#/ui/CommonStyle'
import { LoadFailed } from './LoadFailed'
import { ProgressView } from './ProgressView'
import type { Loaded } from './useLoaded'

type Props<Data> = { loaded: Loaded<Data>; children: (data: Data) => ReactNode }

/** Draws what was loaded; until then a spinner, and after a failure the offer to try again. */
export function WhenLoaded<Data>({ loaded: { status, data, reload }, children }: Props<Data>) {
  if (status === 'ready') return children(data as Data)
  if (status === 'failed') return <LoadFailed onRetry={reload} />
  return (
    <View style={CommonStyle.containerStyle}>
      <ProgressView />
    </View>
  )
}
