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
  return []
}

/** Returns nothing if the driver does not let the application read his contacts. */
async function loadDeviceContacts(screen: string): Promise<DeviceContact[] | undefined> {
  if (device.isIOS) return readContacts().catch(() => pointToSettings(screen))
  const answer = await PermissionsAndroid.request(PermissionsAndroid.PERMISSIONS.READ_CONTACTS, {
    title: 'Contact Permission',
    message: 'We want to access your contacts to give you options to select your emergency contact',
    buttonPositive: 'Ok',
  })
  return answer === PermissionsAndroid.RESULTS.GRANTED ? readContacts() : undefined
}

export function useContactList({ onDone }: RouteParams['ContactList']) {
  const { key } = useRoute()
  const contacts = useLoaded<DeviceContact[]>(
    useCallback(
      (onSuccess, onError) => {
        loadDeviceContacts(key).then(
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
    setSearch,
    toggleSearch: () => setIsSearching(!isSearching),
    selectContact(contact: DeviceContact) {
      Keyboard.dismiss()
      setSelected(numberOf(contact))
    },
    returnSelection() {
      const contact = contacts.data?.find(each => numberOf(each) === selected)
      if (!onDone || !contact) return
      const region = EditionConfig.defaultCountryCode || store.getState().session.default_country?.shortName
      const picked = toPicked(contact, region)
      if (!picked) return showErrorToast(Strings.validation_invalid_phone)
      NavigationService.close({ key })
      onDone([picked])
    },
  }
}
