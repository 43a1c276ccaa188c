import { useEffect, useState } from 'react'
import { type ImageURISource, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native'
import { type Coordinates, isKnownPlace } from '#/base/geo'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { setSessionField, store } from '#/core/store/store'
import { ImageButton } from '#/ui/buttons/ImageButton'
import { motion } from '#/ui/motion'
import { CentrePin } from './CentrePin'
import { type Camera, createMapRef, type MapRef } from './createMapRef'
import type { MapProps } from './MapProps'
import { MapSurface } from './MapSurface'

type Props = MapProps &
  Partial<Coordinates> & {
    /**
     * The map follows the driver and stores his position as `current_location`. Once it has moved away from him, a button
     * leads back. If `keepInView` is used, the map follows him only after he has pressed that button.
     */
    showsMyLocationButton?: boolean
    myLocationPosition?: 'left' | 'right'
    showsUserLocation?: boolean
    /** Shows a pin in the middle of the map. */
    pin?: boolean
    pinIcon?: ImageURISource
    textPin?: boolean
    textForPin?: string
    /** False or 0 shows, in place of the pin, that there is no service at this place. */
    inRegion?: boolean | 0
    showNavigation?: boolean
    onNavigation?: () => void
    /** Called after each rendering with the functions that move the map. */
    onRef?: (map: MapRef) => void
    style?: StyleProp<ViewStyle>
  }

const FOLLOWING: Camera = { zoom: 17, pitch: 10, heading: 10 }

/**
 * The map that all screens use. It opens at the given place, and does not show without one. Markers, lines and areas are
 * its children.
 */
export function MyMap({
  latitude,
  longitude,
  showsMyLocationButton,
  myLocationPosition = 'left',
  showsUserLocation = true,
  pin,
  pinIcon,
  textPin,
  textForPin,
  inRegion,
  showNavigation,
  onNavigation,
  onRef,
  style,
  ...map
}: Props) {
  const [mapRef] = useState(createMapRef)
  const [isAway, setIsAway] = useState(false)
  const [lostMaps, setLostMaps] = useState(0)
  const place = { latitude, longitude }
  const isShown = isKnownPlace(place)
  const isButtonShown = showsMyLocationButton && isAway

  useEffect(() => {
    if (isShown) onRef?.(mapRef)
  })

  function follow(driver: Coordinates): void {
    mapRef.follow({ ...FOLLOWING, zoom: map.zoom ?? FOLLOWING.zoom, center: driver })
    store.dispatch(setSessionField('current_location', { region: driver }))
  }

  function returnToDriver(): void {
    const driver = store.getState().session.current_location?.region
    if (!isKnownPlace(driver)) return
    mapRef.turnToDriver({ center: driver, zoom: 17, pitch: 10 })
    setIsAway(false)
  }

  return (
    <View style={[styles.container, style]}>
      {isShown && (
        <MapSurface
          key={lostMaps}
          {...map}
          place={place}
          mapRef={mapRef}
          showsUserLocation={showsUserLocation}
          onUserMove={showsMyLocationButton ? follow : undefined}
          onAway={() => setIsAway(true)}
          onLost={() => setLostMaps(lostMaps + 1)}
        />
      )}
      {isButtonShown && (
        <ImageButton
          // With the key, React makes a new button when it changes sides, and a press that began on the old one is not
          // carried over.
          key={myLocationPosition}
          aria-label="My location"
          source={Images.ic_ZoomLocationIcon}
          containerStyle={[styles.myLocation, myLocationPosition === 'left' ? styles.start : styles.end]}
          onPress={returnToDriver}
        />
      )}
      {showNavigation && (
        <ImageButton
          aria-label="Navigation"
          source={Images.ic_pick_up_marker}
          style={styles.navigationIcon}
          containerStyle={[styles.navigation, { bottom: isButtonShown ? 70 : 7 }, motion.appear]}
          onPress={onNavigation}
        />
      )}
      {pin && <CentrePin {...{ pinIcon, textPin, textForPin, inRegion }} padding={map.padding} />}
    </View>
  )
}

const styles = StyleSheet.create({
  container: { flex: 1, justifyContent: 'center' },
  myLocation: {
    position: 'absolute',
    bottom: 16,
    alignItems: 'center',
    justifyContent: 'center',
    width: 56,
    height: 56,
    borderRadius: 28,
    backgroundColor: Colors.Defaultwhite,
  },
  start: { start: 16 },
  end: { end: 16 },
  navigation: { position: 'absolute', end: 8 },
  navigationIcon: { width: 56, height: 56 },
})
