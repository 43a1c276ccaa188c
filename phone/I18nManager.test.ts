/*
 * Makes `setItem` fail, so that `forceRTL` has to catch the error and `layOut` finds no stored
 * setting to apply.
 */
import { I18nManager } from 'react-native'
import { expect, test, vi } from 'vitest'
import { layOut } from './I18nManager'

test('if the phone has no storage left, the layout stays as it is and nothing throws', () => {
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('Full', 'QuotaExceededError')
  })
  I18nManager.forceRTL(true)
  layOut({ leftToRight: false })
  expect(I18nManager.isRTL).toBe(false)
})
