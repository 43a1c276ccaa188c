/*
 * Shows a dialog in which the driver types a name and a number, and hands them on in the shape of
 * an address book entry. The rest of the contact flow can therefore treat the entry like one read
 * from the phone. The dialog stays open until the input passes the checks or the driver cancels.
 */
import { useIsFocused } from '@react-navigation/native'
import { useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { SizeScale } from '#/config/look/SizeScale'
import { store } from '#/core/store/store'
import type { DeviceContact } from '#/platform/contacts'
import { Strings } from '#/strings/Strings'
import { AlertDialog } from '#/ui/dialogs/AlertDialog'
import { useForm } from '#/ui/forms/useForm'
import { CustomTextInput } from '#/ui/inputs/CustomTextInput'
import { countryField } from '#/ui/inputs/useDialCode'
import { toPicked } from './deviceContacts'

/** Asks for a contact on a phone that does not let the driver choose one. `onDone` gets nothing if he cancels. */
export function ContactForm({ onDone }: { onDone: (contact?: DeviceContact) => void }) {
  const form = useForm({ name: '', number: '' })
  // The session's country is just the starting value. Another choice here stays within the form
  // and does not change the session.
  const [country, setCountry] = useState(store.getState().session.default_country)
  // The list of countries opens above this screen, and the dialog must not lie over it.
  const isInFront = useIsFocused()

  function add(): void {
    const [givenName, number] = [form.values.name.trim(), form.values.number.trim()]
    // A number with its own "+" is kept. Otherwise the country's code goes in front: "+44" and
    // "020 7946 0018" give "+44 020 7946 0018".
    const whole = number.startsWith('+') ? number : `${country?.code ?? ''} ${number}`
    const contact = { givenName, phoneNumbers: [whole] }
    // The first failing check wins, and `onDone` runs only if none fails. `toPicked` serves purely
    // as a test here, so its result is dropped. It gets no region because the number should
    // already carry its country code.
    if (!givenName) form.refuse('name', Strings.validation_firstname)
    else if (!number) form.refuse('number', Strings.validation_phone)
    else if (!toPicked(contact, undefined)) form.refuse('number', Strings.validation_invalid_phone)
    else onDone(contact)
  }

  return (
    <AlertDialog
      visible={isInFront}
      title={Strings.EmergenyContactsHeader}
      cancelable={false}
      negativeButton={{ title: Strings.btnCANCEL, onPress: () => onDone() }}
      positiveButton={{ title: Strings.Add, onPress: add }}
    >
      <View style={styles.fields}>
        <CustomTextInput label={Strings.FirstnamePlaceholder} {...form.field('name')} />
        <CustomTextInput
          label={Strings.txtMobileNumber}
          inputType="phone-pad"
          {...countryField(country, setCountry)}
          {...form.field('number')}
          onSubmitEditing={add}
        />
      </View>
    </AlertDialog>
  )
}

const styles = StyleSheet.create({ fields: { gap: SizeScale.size16 } })
