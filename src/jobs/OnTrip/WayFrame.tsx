import { type ComponentProps, type ReactNode, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { MapFrame } from '#/ui/screen/MapFrame'
import { useIsHalf, useIsTurned } from '#/ui/screen/useIsTurned'
import { FoldingPanel } from './FoldingPanel'
import { StopHeader } from './StopHeader'

type Props = ComponentProps<typeof StopHeader> &
  Omit<ComponentProps<typeof FoldingPanel>, 'isOpen' | 'onToggle'> & {
    map: ReactNode
    /** They float over the map, unless the details cover it. */
    buttons: ReactNode
    /** Stands over the foot of the map, where it moves nothing as it comes and goes. */
    counter?: ReactNode
  }

/** The frame of a screen that leads the driver to a stop. */
export function WayFrame({ title, address, onNavigation, color, map, buttons, counter, ...panel }: Props) {
  const [isUnfolded, setIsUnfolded] = useState(false)
  const isTurned = useIsTurned()
  const isCounterOnMap = useIsHalf() || isTurned
  return (
    <MapFrame
      head={<StopHeader title={title} address={address} onNavigation={onNavigation} color={color} />}
      map={
        <>
          {map}
          {isCounterOnMap && <View style={styles.counter}>{counter}</View>}
          {(isTurned || !isUnfolded) && buttons}
        </>
      }
    >
      <FoldingPanel
        {...panel}
        isOpen={isUnfolded}
        onToggle={() => setIsUnfolded(!isUnfolded)}
        counter={!isCounterOnMap && counter}
      />
    </MapFrame>
  )
}

const styles = StyleSheet.create({
  counter: { position: 'absolute', bottom: 16, alignSelf: 'center' },
})
