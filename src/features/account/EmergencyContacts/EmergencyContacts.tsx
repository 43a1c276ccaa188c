/*
 * Lists the driver's emergency contacts, with a delete entry in each row's menu and a last row for
 * adding one. The requests are made in `useEmergencyContacts`, and this screen only passes the
 * handlers on. After a change the hook loads the list again, and the rows are drawn from that.
 */
import { Image, StyleSheet, Text, View } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { Images } from '#/config/look/Images'
import { rowStyles } from '#/features/account/rows'
import type { EmergencyContact } from '#/net/clients/emergencyContacts'
import { Strings } from '#/strings/Strings'
import { Clickable } from '#/ui/buttons/Clickable'
import { PopupMenu } from '#/ui/choices/PopupMenu'
import { backHeader } from '#/ui/screen/backHeader'
import { MainContainer } from '#/ui/screen/MainContainer'
import { ScrollContainer } from '#/ui/screen/ScrollContainer'
import { WhenLoaded } from '#/ui/screen/WhenLoaded'
import { textStyle } from '#/ui/textStyle'
import { useEmergencyContacts } from './useEmergencyContacts'

type RowProps = { item: EmergencyContact; onDelete: (item: EmergencyContact) => void }

/**
 * The stored dial code already begins with a plus sign, so the row adds none. The name in the
 * label falls back to an empty text, or a contact without one would be announced as "More:
 * undefined". The row hands back its whole item, from which the hook takes the id.
 */
const EmergencyContactRow = ({ item, onDelete }: RowProps) => (
  <View style={rowStyles.row}>
    <Image source={Images.ic_default_user_image} style={rowStyles.portrait} />
    <View style={rowStyles.texts}>
      <Text style={rowStyles.title}>{item.user_contact_name}</Text>
      <Text style={[rowStyles.subtitle, rowStyles.phone]}>
        {item.user_contact_dial_code} {item.user_contact_phone_number}
      </Text>
    </View>
    <PopupMenu
      label={`More: ${item.user_contact_name ?? ''}`}
      entries={[{ title: Strings.delete, icon: Images.ic_DeleteBlackIcon, onSelect: () => onDelete(item) }]}
      style={styles.more}
    >
      <Image source={Images.ic_MoreDefaultIcon} style={rowStyles.icon} />
    </PopupMenu>
  </View>
)

/** The people who are told when the driver presses SOS. */
export function EmergencyContacts() {
  const { contacts, pickContact, onDeleteContact } = useEmergencyContacts()
  // The row for adding stands outside `WhenLoaded`, so it can be pressed while the list is still
  // loading or after it has failed to load. The hook allows for a contact that is picked in that
  // state.
  return (
    <MainContainer header={backHeader(Strings.EmergenyContactsHeader)}>
      <ScrollContainer>
        <WhenLoaded loaded={contacts}>
          {list =>
            list.map(item => (
              <EmergencyContactRow key={item.user_contact_id} item={item} onDelete={onDeleteContact} />
            ))
          }
        </WhenLoaded>
        <Clickable style={rowStyles.row} onPress={pickContact}>
          <Text style={styles.add}>{Strings.AddmoreContact}</Text>
        </Clickable>
      </ScrollContainer>
    </MainContainer>
  )
}

const styles = StyleSheet.create({
  more: { width: 40, height: 40, alignItems: 'center', justifyContent: 'center' },
  add: textStyle('medium', 16, Colors.PrimaryColor700),
})
