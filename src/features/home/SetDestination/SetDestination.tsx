/*
 * Switches between a map of the destination and a list of found places, as `isMapShown` in
 * `useSetDestination` says. Focusing the field or typing brings up the list. Choosing a place
 * looks up its position, stores it as the new destination, and brings the map back with the button
 * beneath it. The button sends the place unless the day's limit is used up, and the screen closes
 * shortly after the server has accepted it.
 */
import { Image, ScrollView, StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import { PlaceSuggestionRow } from '#/features/home/places/PlaceRow'
import { PlaceSearchScreen } from '#/features/home/places/PlaceSearchScreen'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { CommonStyle } from '#/ui/CommonStyle'
import { ForwardArrow } from '#/ui/ForwardArrow'
import { MapCircle } from '#/ui/MyMap/MapCircle'
import { MapMarker } from '#/ui/MyMap/MapMarker'
import { MyMap } from '#/ui/MyMap/MyMap'
import { motion, movesOnce } from '#/ui/motion'
import { textStyle } from '#/ui/textStyle'
import { useSetDestination } from './useSetDestination'

/**
 * Used for a destination and, as long as there is none, for the driver's own place.
 */
const ZOOM = 13

/** The map closes while the driver searches, so it opens anew at each place that he chooses. */
function MapSection({
  search,
  destination,
  centre,
  remaining,
  kilometres,
}: ReturnType<typeof useSetDestination>) {
  // Until the first reply `remaining` is 0 and `centre` is undefined. The radius comes from the
  // company's settings in kilometres and the circle takes metres, so 5 becomes 5000. A missing or
  // unreadable setting gives 0, and then no circle is drawn. The card over the marker repeats the
  // search text, so an empty field leaves the icon alone.
  return (
    <>
      <View style={styles.bar}>
        <Text style={styles.figure}>{Strings.formatString(Strings.remaining, remaining)}</Text>
        <Text style={styles.figure}>{Strings.formatString(Strings.radius, kilometres)}</Text>
      </View>
      <MyMap
        latitude={centre?.latitude}
        longitude={centre?.longitude}
        zoom={ZOOM}
        showsUserLocation={!destination}
      >
        {destination && (
          <MapMarker coordinate={destination} title={destination.location}>
            <View style={styles.marker}>
              {!!search.text && (
                <View style={styles.card}>
                  <Text numberOfLines={2} style={styles.cardText}>
                    {search.text}
                  </Text>
                  <ForwardArrow />
                </View>
              )}
              <Image source={Images.ic_DropoffBlueIcon} />
            </View>
          </MapMarker>
        )}
        {destination && kilometres > 0 && (
          <MapCircle
            center={destination}
            radius={1000 * kilometres}
            strokeWidth={3}
            strokeColor={Colors.PrimaryColor500}
            fillColor={Colors.PrimaryColor500With10}
          />
        )}
      </MyMap>
    </>
  )
}

/** Shows the place towards which the driver wants requests, and lets him search for another. */
export function SetDestination({ route }: { route: { key: string } }) {
  // The whole result is spread into `MapSection`, so a field renamed in the hook must be renamed
  // there too. `isChosen` is true only for a place picked on this screen: a destination that came
  // from the server is shown without the button. After a success `isSending` stays true until the
  // screen closes, and only a failure frees the button again.
  const screen = useSetDestination(route)
  const { search } = screen
  return (
    <PlaceSearchScreen
      text={search.text}
      onChangeText={screen.onChangeText}
      onFocus={screen.hideMap}
      onBack={screen.goBack}
    >
      {screen.isMapShown ? (
        <MapSection {...screen} />
      ) : (
        <ScrollView keyboardShouldPersistTaps="handled">
          {search.suggestions.map(item => (
            <PlaceSuggestionRow key={item.placeId} item={item} onPress={screen.choose} />
          ))}
        </ScrollView>
      )}
      {screen.isChosen && (
        <View ref={movesOnce} style={[CommonStyle.footStyle, motion.fromBottom]}>
          <Button title={Strings.btndone} loading={screen.isSending} onPress={screen.confirmSetDestination} />
        </View>
      )}
    </PlaceSearchScreen>
  )
}

/**
 * `flexShrink` lets a long address wrap within the card's 220 points. Without it the text would
 * keep its full width and push the arrow out.
 */
const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    justifyContent: 'space-between',
    gap: SizeScale.size16,
    padding: SizeScale.size16,
  },
  figure: textStyle('medium', 15),
  marker: { alignItems: 'center', gap: 4 },
  card: {
    maxWidth: 220,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    padding: 8,
    borderRadius: 8,
    backgroundColor: Colors.Defaultwhite,
    boxShadow: '0 2px 6px rgba(0, 0, 0, 0.25)',
  },
  cardText: { ...textStyle('medium', 13), flexShrink: 1 },
})
