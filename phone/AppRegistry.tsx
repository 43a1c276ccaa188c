import type { ReactNode } from 'react'
import { View, AppRegistry as WebAppRegistry } from 'react-native-web'
import { onExit } from './exitApp'
import { listenToHardwareBack } from './hardwareBack'
import { I18nManager } from './I18nManager'
import { holdTapsToTheirStart } from './taps'

type Parameters = { rootTag: Element; initialProps?: object }

const direction = { dir: I18nManager.isRTL ? 'rtl' : 'ltr' }

/** Views look for the direction above them, not on the document. */
const RootView = ({ children }: { children: ReactNode }) => (
  <View {...direction} style={{ flex: 1 }}>
    {children}
  </View>
)

export const AppRegistry: typeof WebAppRegistry = Object.assign(Object.create(WebAppRegistry), {
  runApplication(name: string, parameters: Parameters) {
    document.documentElement.dir = direction.dir
    listenToHardwareBack()
    holdTapsToTheirStart()
    WebAppRegistry.setWrapperComponentProvider(() => RootView)
    const application = WebAppRegistry.runApplication(name, parameters)
    onExit(() => application.unmount())
    return application
  },
})
