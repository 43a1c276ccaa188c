import { I18nManager } from 'react-native'
import { afterEach, expect, test, vi } from 'vitest'
import { NavigationService } from '#/core/navigation/NavigationService'
import { formatDate } from '#/rules/dates'
import { Strings } from '#/strings/Strings'
import type { StringTable } from '#/strings/StringTable'
import { chooseRightToLeft } from '#/testing/chooseRightToLeft'
import { mountStack } from '#/testing/mount'
import { startSession } from '#/testing/session'
import { prepareFirstRoute, speakDriversLanguage } from './firstRoute'

const words = Promise.withResolvers<StringTable>()

vi.mock('#/strings/StringTableSelector', async () => {
  const { EnglishStrings: en } = await import('#/strings/EnglishStrings')
  return { StringTableSelector: { en, ar: () => words.promise } }
})

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

test("if the application starts with a reminder, its date is in the driver's language", async () => {
  startSession({ is_logged_in: true, language: { id: 2, name: 'Français', keyword: 'fr' } })
  // Otherwise the start goes on in English after three seconds.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  await prepareFirstRoute({ name: 'ScheduleReminder' })
  expect(formatDate(new Date(2026, 0, 5), 'dddd', false)).toBe('lundi')
})

test("the start waits three seconds for the driver's language, and the next screens use it if it comes later", async () => {
  chooseRightToLeft()
  startSession({ language: { id: 3, name: 'العربية', keyword: 'ar' } })
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const start = vi.fn()
  speakDriversLanguage().then(start)
  await vi.advanceTimersByTimeAsync(2999)
  expect(start).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  expect(start).toHaveBeenCalledOnce()
  expect([Strings.yes, I18nManager.isRTL]).toEqual(['Yes', false])

  vi.useRealTimers()
  await mountStack({})
  words.resolve({ yes: 'نعم' })
  await Strings.fetchLanguage('ar')
  expect([Strings.yes, I18nManager.isRTL]).toEqual(['Yes', false])
  NavigationService.reset('Home')
  expect([Strings.yes, I18nManager.isRTL]).toEqual(['نعم', true])
  expect(document.documentElement.lang).toBe('ar')
})
