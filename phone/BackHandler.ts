/*
 * Passes listeners on to the shared back presses, after making sure that the hardware button is
 * listened to.
 */
import type { BackHandlerStatic } from 'react-native'
import { addPressListener } from './backPress'
import { exitApp } from './exitApp'
import { listenToHardwareBack } from './hardwareBack'

export const BackHandler: BackHandlerStatic = {
  exitApp,
  addEventListener(_event, handler) {
    listenToHardwareBack()
    return { remove: addPressListener(handler) }
  },
}
