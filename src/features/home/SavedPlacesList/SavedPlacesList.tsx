/*
 * Lists the saved places, each with a menu for editing and deleting, and a button below that adds
 * one. The hook holds the list and carries out the actions, while this code only hands each row's
 * place back to it. A caller may pass `onSelect` in the route to have a tapped place returned, and
 * `bgColor` for the header. Both may be missing.
 */
import { Image, StyleSheet, Text } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import type { SavedPlace } from '#/core/navigation/params/home'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { PlaceRow } from '#/features/home/places/PlaceRow'
import { Strings } from '#/strings/Strings'
import { Clickable } from '#/ui/buttons/Clickable'
import { PopupMenu } from '#/ui/choices/PopupMenu'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { ScrollContainer } from '#/ui/screen/ScrollContainer'
import { WhenLoaded } from '#/ui/screen/WhenLoaded'
import { textStyle } from '#/ui/textStyle'
import { isEmptySlot, useSavedPlaces } from './useSavedPlaces'

/**
 * The three handlers share one signature: each gets the whole place, so the hook's actions fit
 * without a wrapper per row.
 */
type RowProps = { item: SavedPlace } & Record<'onPress' | 'onEdit' | 'onDelete', (item: SavedPlace) => void>

/**
 * The menu of an empty slot offers only editing, since there is no saved place behind it to
 * delete.
 */
function SavedPlaceRow({ item, onPress, onEdit, onDelete }: RowProps) {
  const edit = { title: Strings.edit, icon: Images.ic_EditBlackIcon, onSelect: () => onEdit(item) }
  const remove = { title: Strings.delete, icon: Images.ic_DeleteBlackIcon, onSelect: () => onDelete(item) }
  return (
    <PlaceRow icon={item.icon} name={item.name} address={item.address} onPress={() => onPress(item)}>
      <PopupMenu
        label={Strings.more_options}
        entries={isEmptySlot(item) ? [edit] : [edit, remove]}
        style={styles.more}
      >
        <Image source={Images.ic_MoreBlackIcon} />
      </PopupMenu>
    </PlaceRow>
  )
}

/** The driver's saved places, which the server keeps. */
export function SavedPlacesList({ route }: { route: { params?: RouteParams['SavedPlacesList'] } }) {
  // What remains after `places` and `onAdd` is spread into each row, so anything else that the
  // hook returns would go there too.
  const { places, onAdd, ...actions } = useSavedPlaces(route.params?.onSelect)
  // The button for adding lies outside WhenLoaded, so it does not depend on the list. Rows are
  // keyed by id, so empty slots need differing ids as well, such as -1 and -2.
  return (
    <MainContainer header={{ ...backHeader(Strings.SavedPlaces), backgroundColor: route.params?.bgColor }}>
      <ScrollContainer>
        <WhenLoaded loaded={places}>
          {entries => entries.map(item => <SavedPlaceRow key={item.id} item={item} {...actions} />)}
        </WhenLoaded>
        <Clickable style={styles.add} onPress={onAdd}>
          <Text style={styles.addText}>{Strings.Addaddress}</Text>
        </Clickable>
      </ScrollContainer>
    </MainContainer>
  )
}

const styles = StyleSheet.create({
  more: { width: 50, height: 50, alignItems: 'center', justifyContent: 'center' },
  add: { padding: SizeScale.size16 },
  addText: textStyle('semibold', 16, Colors.PrimaryColor700),
})
