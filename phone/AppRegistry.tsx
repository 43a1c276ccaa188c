import { type ReactNode, useLayoutEffect } from 'react'
import { View, AppRegistry as WebAppRegistry } from 'react-native-web'
import { onExit } from './exitApp'
import { listenToHardwareBack } from './hardwareBack'
import { useDirection } from './I18nManager'
import { stayAboveKeyboard } from './keyboard'
import { holdTapsToTheirStart } from './taps'

type Parameters = { rootTag: Element; initialProps?: object }

/**
 * Sets the direction of writing on this view, where the views inside look for it, and on the document, where modals and
 * notices do.
 */
function RootView({ children }: { children: ReactNode }) {
  const direction = { dir: useDirection() }
  useLayoutEffect(() => {
    document.documentElement.dir = direction.dir
  }, [direction.dir])
  return (
    <View {...direction} style={{ flex: 1 }}>
      {children}
    </View>
  )
}

export const AppRegistry: typeof WebAppRegistry = Object.assign(Object.create(WebAppRegistry), {
  runApplication(name: string, parameters: Parameters) {
    listenToHardwareBack()
    holdTapsToTheirStart()
    stayAboveKeyboard()
    WebAppRegistry.setWrapperComponentProvider(() => RootView)
    const application = WebAppRegistry.runApplication(name, parameters)
    onExit(() => application.unmount())
    return application
  },
})
