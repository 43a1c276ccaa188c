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
    /** The buttons that float over the map. They are hidden while the details cover it. */
    buttons: ReactNode
    /** Floats over the lower edge of the map, so that nothing moves when it appears or disappears. */
    counter?: ReactNode
    /** The customer's row. In a very low window it moves into the details. */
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

/** In a window lower than this, the customer's row would take the room of the buttons over the map. */
const LEAST_FOR_CUSTOMER = 370

const styles = StyleSheet.create({
  counter: { position: 'absolute', bottom: 16, alignSelf: 'center' },
  // The customer's row has margins of its own.
  folded: { marginHorizontal: -SizeScale.size16, marginVertical: -SizeScale.size8 },
})
