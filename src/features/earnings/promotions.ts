import { Share } from 'react-native'
import { Colors } from '#/config/look/Colors'
import { NavigationService } from '#/core/navigation/NavigationService'
import { Strings } from '#/strings/Strings'
import { inform } from '#/ui/dialogs/confirm'
import { backHeader } from '#/ui/screen/backHeader'
import type { ToolbarHeader, ToolbarOption } from '#/ui/screen/Toolbar'

// Shared by the screens of incentives, referrals and rewards.

/** A header with one white icon button at its end. */
export const headerWith = (title: string, option: ToolbarOption): ToolbarHeader => ({
  ...backHeader(title),
  right: [{ ...option, imageStyle: [{ tintColor: Colors.Defaultwhite }, option.imageStyle] }],
})

/** Tells the driver that the company has no such program for him, and closes the screen once he has read it. */
export function showNotAvailable(title: string, message: string, route: { key: string }): void {
  inform({
    screen: route.key,
    title,
    message,
    cancelable: false,
    onClosed: () => NavigationService.close(route),
  })
}

export function shareInvitation(message: string): void {
  const title = Strings.reward_subject
  Share.share({ title, message }, { subject: title, tintColor: Colors.PrimaryColor700 }).catch(error =>
    console.log('Not shared', error),
  )
}
