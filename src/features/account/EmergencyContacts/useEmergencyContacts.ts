/*
 * Loads the driver's emergency contacts, and adds or deletes them on the server. A contact from
 * the picker is compared with the stored ones before it is sent. The list is not edited locally: a
 * change that succeeds calls `reload`, so the screen shows what the server holds.
 */
import { useRef } from 'react'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { PickedContact } from '#/core/navigation/params/account'
import { settingsApi } from '#/features/account/settingsApi'
import { driverId } from '#/features/account/signedIn'
import type { EmergencyContact } from '#/net/clients/emergencyContacts'
import { Strings } from '#/strings/Strings'
import { showErrorToast } from '#/ui/dialogs/toasts'
import { type Load, useLoaded } from '#/ui/screen/useLoaded'

const getContacts: Load<EmergencyContact[]> = (onSuccess, onError) =>
  settingsApi.getEmergencyContactsApi({ _path: driverId() }, onSuccess, onError)

/**
 * Stored dial codes carry a plus sign and picked ones do not. A stored '+44' with '555' gives
 * '+44555', which equals a picked '44' with '555' once the plus is put before it.
 */
const wholeNumberOf = (contact: EmergencyContact) =>
  `${contact.user_contact_dial_code}${contact.user_contact_phone_number}`

export function useEmergencyContacts() {
  const contacts = useLoaded(getContacts)
  // The list may change while the picker is open.
  const shown = useRef(contacts.data)
  shown.current = contacts.data

  function addUnlessIn(stored: EmergencyContact[], { name, dial_code, number }: PickedContact): void {
    if (stored.some(contact => wholeNumberOf(contact) === `+${dial_code}${number}`)) {
      showErrorToast(Strings.contact_already_select_msg)
      return
    }
    settingsApi.addEmergencyContactsApi(
      { user_id: driverId(), contact_name: name, phone_number: number, dial_code: `+${dial_code}` },
      contacts.reload,
    )
  }

  // A loaded but empty list is still truthy, so it causes no second request. If that second
  // request fails too, the contact is sent without a comparison.
  function onAddContact(picked: PickedContact): void {
    const add = (stored: EmergencyContact[] = []) => addUnlessIn(stored, picked)
    if (shown.current) add(shown.current)
    // The list could not be loaded yet, and the contact may be in it.
    else getContacts(add, () => add())
  }

  return {
    contacts,
    pickContact: () =>
      NavigationService.push('ContactList', {
        forEmergency: true,
        // An empty selection leaves `picked` undefined, and nothing happens.
        onDone: ([picked]) => picked && onAddContact(picked),
      }),
    onDeleteContact: ({ user_contact_id }: EmergencyContact) =>
      settingsApi.deleteEmergencyContactsApi(
        { user_id: driverId(), emergency_contact_id: user_contact_id },
        contacts.reload,
      ),
  }
}
