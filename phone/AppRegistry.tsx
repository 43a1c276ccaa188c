import type { ReactNode } from 'react'
import { View, AppRegistry as WebAppRegistry } from 'react-native-web'
import { onExit } from './exitApp'
import { listenToHardwareBack } from './hardwareBack'
import { I18nManager } from './I18nManager'

type Parameters = { rootTag: Element; initialProps?: object }

const direction = { dir: I18nManager.isRTL ? 'rtl' : 'ltr' }

/** Views look for the direction above them, not on the document. */
const RootView = ({ children }: { children: ReactNode }) => (
  <View {...direction} style={{ flex: 1 }}>
    {children}
  </View>
)

function preparePage(): void {
  document.documentElement.dir = direction.dir
  // What covers the whole screen covers the body, which is a column in a wide window.
  document.body.style.contain = 'layout'
  // The browser's own pull to refresh would load the page anew.
  document.documentElement.style.overscrollBehavior = 'none'
}

export const AppRegistry: typeof WebAppRegistry = Object.assign(Object.create(WebAppRegistry), {
  runApplication(name: string, parameters: Parameters) {
    preparePage()
    listenToHardwareBack()
    WebAppRegistry.setWrapperComponentProvider(() => RootView)
    const application = WebAppRegistry.runApplication(name, parameters)
    onExit(() => application.unmount())
    return application
  },
})
