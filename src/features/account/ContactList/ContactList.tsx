/*
 * Draws the driver's address book as a list in which one person can be chosen. State and actions
 * come from `useContactList`: typing changes the search text, which narrows `shown`, and a tap on
 * a row stores that person's number as the selection. A selection brings up the done button, which
 * passes the person back to the screen that asked. Where the phone offers no contacts, the same
 * screen shows a form for typing one.
 */
import { FlatList, Image, StyleSheet, Text, TextInput, View } from 'react-native'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { SizeScale } from '#/config/look/SizeScale'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { rowStyles } from '#/features/account/rows'
import type { DeviceContact } from '#/platform/contacts'
import { Strings } from '#/strings/Strings'
import { Button } from '#/ui/buttons/Button'
import { Clickable } from '#/ui/buttons/Clickable'
import { MyNetworkImage } from '#/ui/MyNetworkImage'
import { fadesIn } from '#/ui/motion'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { NoDataView } from '#/ui/screen/NoDataView'
import { WhenLoaded } from '#/ui/screen/WhenLoaded'
import { textStyle } from '#/ui/textStyle'
import { ContactForm } from './ContactForm'
import { nameOf, numberOf } from './deviceContacts'
import { useContactList } from './useContactList'

type RowProps = { item: DeviceContact; selected: boolean; onPress: () => void }

/**
 * Holds no state of its own: the list decides whether the row is selected. The role and
 * `aria-checked` present the rows to assistive technology as a choice of one, and the tests find a
 * row by that role. The check mark is laid over the portrait, so selecting a row does not shift
 * its texts.
 */
const DeviceContactRow = ({ item, selected, onPress }: RowProps) => (
  <Clickable role="radio" aria-checked={selected} style={rowStyles.row} onPress={onPress}>
    <View>
      <MyNetworkImage source={{ uri: item.thumbnailPath }} style={rowStyles.portrait} />
      {selected && (
        <View style={[rowStyles.portrait, styles.mark]}>
          <Image source={Images.ic_CheckMarkBlueIcon} />
        </View>
      )}
    </View>
    <View style={rowStyles.texts}>
      <Text style={rowStyles.title}>{nameOf(item)}</Text>
      <Text style={[rowStyles.subtitle, rowStyles.phone]}>{numberOf(item)}</Text>
    </View>
  </Clickable>
)

/** Lets the driver pick one person of his address book. */
export function ContactList({ route: { params } }: { route: { params: RouteParams['ContactList'] } }) {
  // `contacts` carries the state of loading, while `shown` is the filtered list to draw. What the
  // hook returns beyond the named values is gathered in `acts`.
  const { contacts, shown, isSearching, selected, onEntered, ...acts } = useContactList(params)
  const search = { label: Strings.Searchhere, image: Images.ic_SearchWhiteIcon, onPress: acts.toggleSearch }
  // Tests for `undefined`, since the selection is a phone number and not a flag. It does not
  // depend on `shown`: if a search hides the chosen row, the done button stays and still returns
  // that person.
  const hasSelection = selected !== undefined
  // The form sits outside `WhenLoaded` because it is needed while loading is still under way: the
  // contacts arrive only after the driver has filled it in or cancelled. The message about no
  // contacts covers both an empty address book and a search without a match.
  // `keyboardShouldPersistTaps` lets the first tap on a row select it while the keyboard is open,
  // instead of merely closing the keyboard.
  return (
    <MainContainer header={{ ...backHeader(Strings.Contacts), right: [search] }}>
      <WhenLoaded loaded={contacts}>
        {() => (
          <>
            {isSearching && (
              <TextInput
                autoFocus
                selectTextOnFocus
                aria-label={Strings.Searchhere}
                placeholder={Strings.Searchhere}
                placeholderTextColor={Colors.BlackColor600}
                style={styles.search}
                onChangeText={acts.setSearch}
              />
            )}
            {params.forEmergency && hasSelection && (
              <Text style={styles.consent}>
                {Strings.formatString(Strings.ContactMessage, EditionConfig.appDisplayName)}
              </Text>
            )}
            {shown.length === 0 ? (
              <NoDataView message="No contacts found" />
            ) : (
              <FlatList
                data={shown}
                keyboardShouldPersistTaps="handled"
                renderItem={({ item }) => (
                  <DeviceContactRow
                    item={item}
                    selected={numberOf(item) === selected}
                    onPress={() => acts.selectContact(item)}
                  />
                )}
              />
            )}
            {hasSelection && (
              <Button title={Strings.btndone} style={styles.done} onPress={acts.returnSelection} />
            )}
          </>
        )}
      </WhenLoaded>
      {onEntered && <ContactForm onDone={onEntered} />}
    </MainContainer>
  )
}

/**
 * `mark` sets no size. It is combined with `rowStyles.portrait`, so it takes its measures from the
 * picture that it covers.
 */
const styles = StyleSheet.create({
  mark: {
    ...fadesIn(300),
    position: 'absolute',
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: Colors.PrimaryColor700,
    backgroundColor: Colors.Whitetransparent84,
  },
  search: {
    ...textStyle('regular', 16),
    ...fadesIn(400),
    width: '80%',
    alignSelf: 'center',
    marginVertical: SizeScale.size8,
    padding: SizeScale.size10,
    borderBottomWidth: 1,
    borderBottomColor: Colors.BlackColor400,
  },
  consent: {
    ...textStyle('regular', 14, Colors.BlackColor800),
    padding: SizeScale.size16,
    textAlign: 'center',
    backgroundColor: Colors.BlackColor100,
  },
  done: { margin: SizeScale.size16 },
})
