import { ScrollView, StyleSheet, View } from 'react-native'
import { Images } from '#/config/look/Images'
import { PlaceRow, PlaceSuggestionRow } from '#/features/home/places/PlaceRow'
import { PlaceSearchScreen } from '#/features/home/places/PlaceSearchScreen'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { CommonStyle } from '#/ui/CommonStyle'
import { MyMap } from '#/ui/MyMap/MyMap'
import { motion, movesOnce } from '#/ui/motion'
import { ProgressLine } from '#/ui/ProgressLine'
import { useIsTurned } from '#/ui/screen/useIsTurned'
import { type SelectLocationRoute, useSelectLocation } from './useSelectLocation'

type Picker = ReturnType<typeof useSelectLocation>

/** Not used on a phone held sideways: there the pin would end up beneath the button. */
const MAP_PADDING = { top: 200 }

const Shortcuts = ({ savedPlaces, pickSavedPlace, openSavedPlaces, enterPinMode }: Picker) => (
  <>
    {savedPlaces.map(place => (
      <PlaceRow
        key={place.id}
        icon={place.icon}
        name={place.name}
        address={place.address}
        onPress={() => pickSavedPlace(place)}
      />
    ))}
    {openSavedPlaces && (
      <PlaceRow
        icon={Images.ic_SavePlacesHeadetUnSelectedIcon}
        name={Strings.SavedPlaces}
        onPress={openSavedPlaces}
      />
    )}
    <PlaceRow icon={Images.ic_SetPinonMapIcon} name={Strings.pin_on_map} onPress={enterPinMode} />
  </>
)

const Lists = (picker: Picker) => (
  <ScrollView keyboardShouldPersistTaps="handled">
    {!picker.search.text && <Shortcuts {...picker} />}
    <View style={styles.progress}>{picker.search.isLoading && <ProgressLine />}</View>
    {picker.search.suggestions.map(item => (
      <PlaceSuggestionRow key={item.placeId} item={item} onPress={picker.pickSuggestion} />
    ))}
  </ScrollView>
)

const PinMap = ({ pinMap, onPinMoved, onPinRested, confirmPin }: Picker) => (
  <View style={styles.map}>
    <MyMap
      {...pinMap}
      pin
      padding={useIsTurned() ? undefined : MAP_PADDING}
      onRegionChange={onPinMoved}
      onRegionChangeComplete={onPinRested}
    />
    {confirmPin && (
      <View ref={movesOnce} style={[CommonStyle.footStyle, styles.done, motion.fromBottom]}>
        <Button title={Strings.btndone} onPress={confirmPin} />
      </View>
    )}
  </View>
)

/** Lets the driver choose a place: by a search, from his saved ones, or with a pin on the map. */
export function SelectLocation({ route }: { route: SelectLocationRoute }) {
  const picker = useSelectLocation(route)
  return (
    <PlaceSearchScreen
      autoFocus
      text={picker.search.text}
      backgroundColor={route.params?.bgColor}
      fieldRef={picker.fieldRef}
      onChangeText={picker.search.onChangeText}
      onFocus={picker.leavePinMode}
      onBack={picker.goBack}
    >
      {picker.pinMap ? <PinMap {...picker} /> : <Lists {...picker} />}
    </PlaceSearchScreen>
  )
}

const styles = StyleSheet.create({
  // The line always keeps its space, so that the rows do not jump under the finger.
  progress: { height: 3 },
  map: { flex: 1, overflow: 'hidden' },
  // The button lies over the map. If it took space from the map, the map would change its size and report a move.
  done: { position: 'absolute', start: 0, end: 0, bottom: 0 },
})
