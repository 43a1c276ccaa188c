import { expect, journey } from './journey'
import { signIn } from './steps'

journey(
  'where the browser keeps no data, the driver gets in, and is told what to allow',
  async ({ page, desk }) => {
    await page.addInitScript(() => {
      const refuse = () => {
        throw new DOMException('Access is denied for this document.', 'SecurityError')
      }
      for (const name of ['localStorage', 'sessionStorage', 'indexedDB'])
        Object.defineProperty(window, name, { get: refuse, configurable: true })
      navigator.locks.request = navigator.locks.query = async () => refuse()
    })
    let told = 0
    await page.addLocatorHandler(
      page.getByRole('alertdialog', { name: 'Your phone keeps nothing' }),
      alert => {
        told++
        // Another alert may lie above it.
        return alert.getByRole('button').dispatchEvent('click')
      },
    )
    await signIn(page, await desk.driver('ready'))
    expect(told).toBe(1)
  },
)
