import type { ReactNode } from 'react'
import { View } from 'react-native'
import { CommonStyle } from '#/ui/CommonStyle'
import { LoadFailed } from './LoadFailed'
import { ProgressView } from './ProgressView'
import type { Loaded } from './useLoaded'

type Props<Data> = { loaded: Loaded<Data>; children: (data: Data) => ReactNode }

/** Shows the loaded data, a spinner while it is loading, or a button to try again if it has failed. */
export function WhenLoaded<Data>({ loaded: { status, data, reload }, children }: Props<Data>) {
  if (status === 'ready') return children(data as Data)
  if (status === 'failed') return <LoadFailed onRetry={reload} />
  return (
    <View style={CommonStyle.containerStyle}>
      <ProgressView />
    </View>
  )
}
