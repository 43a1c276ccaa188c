import { useEffect, useEffectEvent, useState } from 'react'
import { Image, StyleSheet, Text } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { EventBus } from '#/core/EventBus'
import { getDriverServiceTypes, serviceNameOf } from '#/rules/driverServices'
import { Strings } from '#/strings/Strings'
import { PopupMenu } from '#/ui/choices/PopupMenu'
import { textStyle } from '#/ui/textStyle'

/**
 * Posted on the event bus with the service that was selected. Nothing here listens to it. Others may know it by this
 * name, so keep it, but do not build on it.
 */
export const ON_SERVICE_TYPE_CHANGED_EVENT = 'OnServiceTypeChanged'

type Props = {
  /** The service to select first, if the driver has it. */
  selectedServiceType?: number
  /** Called for every selection, also of the service that is selected already. */
  onServiceTypeClicked?: (serviceType: number) => void
  /** Called for the first selection, too: from that a screen learns which service to show. */
  onServiceTypeChanged?: (serviceType: number) => void
}

/** Lets the driver choose the service whose figures a screen shows. A driver of one service does not see it. */
export function ServiceTypeMenu({ selectedServiceType, onServiceTypeClicked, onServiceTypeChanged }: Props) {
  const [services] = useState(getDriverServiceTypes)
  const [selected, setSelected] = useState<number>()

  function select(serviceType: number): void {
    onServiceTypeClicked?.(serviceType)
    if (serviceNameOf(serviceType) === serviceNameOf(selected)) return
    EventBus.post(ON_SERVICE_TYPE_CHANGED_EVENT, serviceType)
    setSelected(serviceType)
    onServiceTypeChanged?.(serviceType)
  }

  const selectFirst = useEffectEvent(() => {
    const first = services.find(service => service === selectedServiceType) ?? services[0]
    if (first !== undefined) select(first)
  })

  useEffect(() => {
    // Waits a moment, because the screen and the tabs under this header only begin to listen after this effect.
    let isMounted = true
    queueMicrotask(() => isMounted && selectFirst())
    return () => {
      isMounted = false
    }
  }, [])

  if (services.length < 2) return null
  return (
    <PopupMenu
      label={`${Strings.ServiceTypeTitle}, ${serviceNameOf(selected)}`}
      entries={services.map(service => ({ title: serviceNameOf(service), onSelect: () => select(service) }))}
      style={styles.pill}
    >
      <Text numberOfLines={1} style={styles.name}>
        {serviceNameOf(selected)}
      </Text>
      <Image source={Images.ic_DownBlackArrow} />
    </PopupMenu>
  )
}

const styles = StyleSheet.create({
  pill: {
    minHeight: 36,
    maxWidth: 136,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 2,
    marginEnd: 4,
    paddingStart: 12,
    paddingEnd: 6,
    borderRadius: 18,
    backgroundColor: Colors.Defaultwhite,
  },
  name: { ...textStyle('medium', 14), flexShrink: 1 },
})
