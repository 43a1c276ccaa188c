import { cleanup } from 'vitest-browser-react'
import { restoreForm } from '#/core/store/keptForm'
import { openFirstScreen } from '#/shell/SplashScreen/openFirstScreen'
import { Elsewhere, mountStack } from './mount'

/** For tests: ends the page and starts the application again, without the wait on the splash. */
export async function reloadPage(screens: Parameters<typeof mountStack>[0]): Promise<void> {
  await cleanup()
  await restoreForm()
  await mountStack({ Splash: Elsewhere, ...screens }, [{ name: 'Splash' }])
  openFirstScreen(step => step())
}
