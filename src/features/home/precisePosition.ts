import { openScreens } from '#/core/navigation/NavigationService'
import { store } from '#/core/store/store'
import { device } from '#/platform/device'
import { findPrecise, isPreciseAllowed } from '#/platform/position'
import { siteAddress } from '#/platform/siteAddress'
import { Strings } from '#/strings/Strings'
import { AlertDialog } from '#/ui/dialogs/AlertDialog'
import type { Cover } from '#/ui/dialogs/createLayer'

function wayToPrecise(): string {
  if (device.isIOS) return Strings.precise_position_on_iphone
  const ofPage = device.isInstalled
    ? Strings.formatString(Strings.precise_position_of_app, siteAddress().host)
    : Strings.precise_position_of_tab
  return `${ofPage}\n\n${Strings.precise_position_of_browser}`
}

let hasRead = false

/** Tells a driver whose phone only gives rough positions how to allow his precise one. */
export function showWayToPrecise(cover?: Cover): void {
  const close = AlertDialog.show({
    title: Strings.titleLocaionPermission,
    message: `${Strings.precise_position_needed}\n\n${wayToPrecise()}`,
    positiveButton: {
      title: Strings.btnOkay,
      onPress() {
        hasRead = true
        close()
      },
    },
    ...cover,
  })
}

let isLooking = false

/**
 * To be called when the online home shows. A driver who is online stays so with a rough position, too, but he reads once
 * a start how to mend it: on his home, and not over a job.
 */
export async function checkPrecision(): Promise<void> {
  if (isLooking || hasRead || isPreciseAllowed()) return
  isLooking = true
  try {
    const position = await findPrecise()
    const screen = openScreens().find(({ name }) => name === 'Home')?.key
    if (!position && screen && store.getState().session.isOnline)
      showWayToPrecise({ screen, comesByItself: true })
  } finally {
    isLooking = false
  }
}
