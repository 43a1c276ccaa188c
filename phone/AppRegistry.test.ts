import { I18nManager } from 'react-native'
import { afterEach, expect, test } from 'vitest'
import { openTestPage } from './testing/openTestPage'

const start = () =>
  openTestPage<typeof import('./testing/testApplication')>(
    new URL('./testing/testApplication.ts', import.meta.url).href,
  )

function setRightToLeft(on: boolean) {
  I18nManager.forceRTL(on)
  I18nManager.allowRTL(on)
}

afterEach(() => setRightToLeft(false))

test('the direction of the layout is the one that was set before the start', async () => {
  setRightToLeft(true)
  expect(I18nManager.isRTL).toBe(false)

  const { page, module, close } = await start()
  expect(module.I18nManager.isRTL).toBe(true)
  const { first, second } = await module.run()
  expect(page.document.documentElement.dir).toBe('rtl')
  expect(first.left).toBeGreaterThan(second.left)
  close()

  setRightToLeft(false)
  const next = await start()
  const positions = await next.module.run()
  expect(positions.first.left).toBeLessThan(positions.second.left)
  next.close()
})

test('in a wide window a modal covers only the column in which the application is', async () => {
  const { page, module, close } = await start()
  page.document.body.style.cssText = 'width: 200px; height: 100vh; margin: 0 auto; contain: layout'
  const { modal } = await module.run()
  expect(modal.width).toBe(200)
  expect(modal.left).toBe(page.document.body.getBoundingClientRect().left)
  expect(module.Dimensions.get('window').width).toBe(200)
  close()
})
