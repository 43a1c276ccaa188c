import { keepAsker } from '#/core/navigation/asker'
import { device } from '#/platform/device'
import { isReachable } from '#/platform/localNotifications'
import { keepNote, readNote } from '#/platform/siteNotes'
import { Strings } from '#/strings/Strings'
import { AlertDialog } from '#/ui/dialogs/AlertDialog'

function wayToNotifications() {
  if (device.lacksHomeScreen)
    return { title: Strings.add_to_home_screen, message: Strings.add_to_home_screen_msg }
  const ofPage = device.isInstalled ? Strings.notifications_of_app : Strings.notifications_of_tab
  const way = device.isIOS ? Strings.notifications_on_iphone : ofPage
  return { title: Strings.notifications_off, message: `${Strings.notifications_off_msg}\n\n${way}` }
}

/** Named after the only phones that earlier versions told of it. */
const TOLD = 'home-screen-told'

/** Tells the driver, once, if no request reaches him behind another application, and how he changes that. */
export async function tellIfUnreachable(): Promise<void> {
  if (readNote(TOLD) || (await keepAsker(isReachable())) || readNote(TOLD)) return
  const close = AlertDialog.show({
    ...wayToNotifications(),
    comesByItself: true,
    positiveButton: {
      title: Strings.btnOkay,
      onPress() {
        keepNote(TOLD, 'yes')
        close()
      },
    },
  })
}
