import { type ComponentProps, type ReactNode, useState } from 'react'
import { StyleSheet, useWindowDimensions, View } from 'react-native'
import { SizeScale } from '#/config/look/SizeScale'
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
    /** Whom the driver works for. In a very low window he stands among the details. */
    customer: ReactNode
  }

/** The frame of a screen that leads the driver to a stop. */
export function WayFrame({
  title,
  address,
  onNavigation,
  color,
  map,
  buttons,
  counter,
  customer,
  details,
  children,
  ...panel
}: Props) {
  const [isUnfolded, setIsUnfolded] = useState(false)
  const isTurned = useIsTurned()
  const isHalf = useIsHalf()
  const isCounterOnMap = isHalf || isTurned
  const isCustomerFolded = useWindowDimensions().height < LEAST_FOR_CUSTOMER && isHalf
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
        details={
          <>
            {isCustomerFolded && <View style={styles.folded}>{customer}</View>}
            {details}
          </>
        }
      >
        {!isCustomerFolded && customer}
        {children}
      </FoldingPanel>
    </MapFrame>
  )
}

/** In layout units. In a lower window the customer would take the room of the buttons over the map. */
const LEAST_FOR_CUSTOMER = 370

const styles = StyleSheet.create({
  counter: { position: 'absolute', bottom: 16, alignSelf: 'center' },
  // His row has margins of its own.
  folded: { marginHorizontal: -SizeScale.size16, marginVertical: -SizeScale.size8 },
})
