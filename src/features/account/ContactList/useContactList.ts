/*
 * Loads the phone's contacts and keeps the search, the selection and the request for a typed
 * contact. Permission is settled before the contacts are read on Android, while on an iPhone a
 * failed read leads to the settings dialog. A list is filtered to callable contacts and shown; no
 * list closes the screen. The choice is turned into a dialable number before it goes back to the
 * caller.
 */
import { useRoute } from '@react-navigation/native'
import { useCallback, useState } from 'react'
import { Keyboard, PermissionsAndroid } from 'react-native'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { store } from '#/core/store/store'
import { type DeviceContact, readContacts } from '#/platform/contacts'
import { device } from '#/platform/device'
import { Strings } from '#/strings/Strings'
import { AlertDialog } from '#/ui/dialogs/AlertDialog'
import { showPermissions } from '#/ui/dialogs/showPermissions'
import { showErrorToast } from '#/ui/dialogs/toasts'
import { useLoaded } from '#/ui/screen/useLoaded'
import { callable, filterContacts, numberOf, toPicked } from './deviceContacts'

function pointToSettings(screen: string): DeviceContact[] {
  AlertDialog.show({
    screen,
    title: 'Contact Permission',
    message: 'Please enable conatct permission from settings',
    cancelable: false,
    positiveButton: {
      title: 'Open settings',
      onPress() {
        AlertDialog.hide()
        showPermissions()
      },
    },
  })
  // An empty list, not `undefined`, which would close the screen underneath the dialog.
  return []
}

type AskDriver = Parameters<typeof readContacts>[0]

/** Returns nothing if the driver does not let the application read his contacts, or enters none. */
async function loadDeviceContacts(
  screen: string,
  askDriver: AskDriver,
): Promise<DeviceContact[] | undefined> {
  if (device.isIOS) return readContacts(askDriver).catch(() => pointToSettings(screen))
  const answer = await PermissionsAndroid.request(PermissionsAndroid.PERMISSIONS.READ_CONTACTS, {
    title: 'Contact Permission',
    message: 'We want to access your contacts to give you options to select your emergency contact',
    buttonPositive: 'Ok',
  })
  // Any answer but a grant counts as a refusal and closes the screen.
  return answer === PermissionsAndroid.RESULTS.GRANTED ? readContacts(askDriver) : undefined
}

export function useContactList({ onDone }: RouteParams['ContactList']) {
  const { key } = useRoute()
  /** Takes the contact that the driver enters. Absent while he is not asked for one. */
  const [onEntered, setOnEntered] = useState<(contact?: DeviceContact) => void>()
  const contacts = useLoaded<DeviceContact[]>(
    useCallback(
      (onSuccess, onError) => {
        // React calls a function given to a state setter to compute the next state. The extra
        // arrow makes it store `resolve` instead of calling it.
        const askDriver: AskDriver = () => new Promise(resolve => setOnEntered(() => resolve))
        loadDeviceContacts(key, askDriver).then(
          all => (all ? onSuccess(callable(all)) : NavigationService.close({ key })),
          onError,
        )
      },
      [key],
    ),
  )
  const [search, setSearch] = useState('')
  const [isSearching, setIsSearching] = useState(false)
  const [selected, setSelected] = useState<string>()

  return {
    contacts,
    shown: filterContacts(contacts.data ?? [], search),
    isSearching,
    selected,
    onEntered:
      onEntered &&
      ((contact?: DeviceContact) => {
        // Takes the form off the screen, then settles the promise that `loadDeviceContacts` is
        // waiting on.
        setOnEntered(undefined)
        onEntered(contact)
      }),
    setSearch,
    toggleSearch: () => setIsSearching(!isSearching),
    selectContact(contact: DeviceContact) {
      Keyboard.dismiss()
      setSelected(numberOf(contact))
    },
    returnSelection() {
      // Searches all the loaded contacts, not the filtered ones. If several share the number, the
      // first is returned.
      const contact = contacts.data?.find(each => numberOf(each) === selected)
      if (!onDone || !contact) return
      // Matters only for a number without "+": with region GB, "020 7946 0018" becomes code 44 and
      // number 2079460018.
      const region = EditionConfig.defaultCountryCode || store.getState().session.default_country?.shortName
      const picked = toPicked(contact, region)
      // The screen stays open, so the driver can choose someone else.
      if (!picked) return showErrorToast(Strings.validation_invalid_phone)
      NavigationService.close({ key })
      onDone([picked])
    },
  }
}
