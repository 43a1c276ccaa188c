/*
 * Mounts the language screen above a settings screen, with faked server replies and a faked layout
 * direction, and works it as a driver would. A touch on a row fetches the words, and DONE then
 * changes the store, the layout, the words and the route. The tests check these effects together,
 * and also the ways out: a failed fetch, an unchanged language and a missing list.
 */
import { I18nManager } from 'react-native'
import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { NavigationService } from '#/core/navigation/NavigationService'
import { type SessionRecord, store } from '#/core/store/store'
import { EnglishStrings } from '#/strings/EnglishStrings'
import { Strings } from '#/strings/Strings'
import type { StringTable } from '#/strings/StringTable'
import { answerByPath } from '#/testing/answerByPath'
import { chooseRightToLeft } from '#/testing/chooseRightToLeft'
import { button, toast } from '#/testing/controls'
import { Elsewhere, mountStack } from '#/testing/mount'
import { openRoutes } from '#/testing/openRoutes'
import { startSession } from '#/testing/session'
import { AlertDialog } from '#/ui/dialogs/AlertDialog'
import { ChangeLanguage } from './ChangeLanguage'

/**
 * The ids run from 1 in the order of the keywords. `ar` and `AR` are separate languages here, and
 * only `ar` is expected to turn the layout.
 */
const language_list = ['en', 'ar', 'AR', 'amh'].map((keyword, index) => ({
  id: index + 1,
  name: `[${keyword}]`,
  keyword,
}))

afterEach(() => {
  vi.restoreAllMocks()
  // The chosen language is state of the module, so without this a test that ends in Arabic would
  // leave the next one without a button named DONE.
  Strings.setLanguage('en')
})

/**
 * `isRTL` is the direction that the layout has now. `Settings` lies below the screen, so that
 * going back has a target.
 */
async function open(session: Partial<SessionRecord>, languages: object | undefined, isRTL = false) {
  startSession(session)
  const server = answerByPath({ 'base/languages': languages, 'auth/user': { user: {} } })
  vi.spyOn(I18nManager, 'getConstants').mockReturnValue({ isRTL, doLeftAndRightSwapInRTL: false })
  // The real functions would turn the layout for all tests that run after this one.
  const forceRTL = vi.spyOn(I18nManager, 'forceRTL').mockImplementation(() => {})
  vi.spyOn(I18nManager, 'allowRTL').mockImplementation(() => {})
  const announce = vi.spyOn(AlertDialog, 'show').mockReturnValue(() => {})
  await mountStack({ Settings: Elsewhere, ChangeLanguage }, [
    { name: 'Settings' },
    { name: 'ChangeLanguage' },
  ])
  return { server, forceRTL, announce }
}

/**
 * `exact` also makes the match case-sensitive; otherwise `[ar]` would find the row `[AR]` too.
 */
const row = (name: string) => page.getByRole('radio', { name, exact: true })

// A restart is announced if the new language or the present layout is right to left. So `en` in
// such a layout restarts although it turns nothing, and `ar` restarts even where the layout
// already fits.
test.each([
  { keyword: 'amh', isRTL: false, turns: false, restarts: false },
  { keyword: 'AR', isRTL: false, turns: false, restarts: false },
  { keyword: 'ar', isRTL: false, turns: true, restarts: true },
  { keyword: 'ar', isRTL: true, turns: true, restarts: true },
  { keyword: 'en', isRTL: true, turns: false, restarts: true },
])('$keyword in a layout that is right to left: $isRTL', async ({ keyword, isRTL, turns, restarts }) => {
  const { server, forceRTL, announce } = await open({ user: { id: 9 } }, { language_list }, isRTL)
  // Waits for the list; until a row is touched, the language of the session is the chosen one.
  await expect.element(row('[en]')).toBeChecked()
  await row(`[${keyword}]`).click()
  await button('DONE').click()

  await expect.poll(openRoutes).toEqual(['Settings', 'ChangeLanguage', 'Splash'])
  const language = language_list.find(each => each.keyword === keyword)
  expect(store.getState().session).toMatchObject({ language, language_id: String(language?.id) })
  // Polled, because the change does not wait for this request.
  await expect.poll(() => server.sent('auth/user/9')).toEqual([{ language: language?.id }])
  expect(forceRTL.mock.calls).toEqual([[turns]])
  expect(announce).toHaveBeenCalledTimes(restarts ? 1 : 0)
})

test('a language can be taken only once its words are on the phone, and DONE then changes to it at once', async () => {
  const words = Promise.withResolvers<StringTable>()
  // The first fetch fails at once, and each later one gets the promise that the test resolves by
  // hand. This holds the screen in its fetching state for as long as the checks need.
  const load = vi.fn(() => words.promise).mockRejectedValueOnce(new TypeError('Failed to fetch'))
  Strings.setContent({ en: EnglishStrings, ar: load })
  await open({ user: { id: 9 } }, { language_list })
  await expect.element(row('[en]')).toBeChecked()
  await row('[ar]').click()
  await expect.element(toast).toHaveTextContent('check your internet')
  // The failed choice is dropped, so the selection falls back to the session's language.
  await expect.element(row('[en]')).toBeChecked()

  await row('[ar]').click()
  await expect.element(row('[ar]')).toHaveAttribute('aria-busy', 'true')
  await expect.element(button('DONE')).toBeDisabled()
  // A touch only marks the row; the store changes with DONE.
  expect(store.getState().session.language?.keyword).toBe('en')
  words.resolve({ ...EnglishStrings, btndone: 'تم' })
  await button('DONE').click()
  expect(store.getState().session.language?.keyword).toBe('ar')
  expect(Strings.btndone).toBe('تم')
})

test('the notice of the restart stays until the driver has read it, and only the restart turns the layout', async () => {
  const { announce } = await open({}, { language_list })
  // Brings back the real dialog, which `open` has replaced, because this test has to see it.
  announce.mockRestore()
  await row('[ar]').click()
  await button('DONE').click()
  chooseRightToLeft()
  // Replaces the routes, as happens when the application moves on by itself; the dialog must
  // outlive that.
  NavigationService.reset('OnTrip')
  await expect.element(page.getByRole('dialog', { name: 'Change Language' })).toBeVisible()
  expect(I18nManager.isRTL).toBe(false)
  // Closed from here, because pressing its button would go on to restart the application.
  AlertDialog.hide()
})

test('DONE without a change of language only leads back', async () => {
  // The stored id is the text '2' and the list has the number 2. They count as the same language,
  // so DONE goes back without touching the layout.
  const { forceRTL } = await open({ language: language_list[1], language_id: '2' }, { language_list })
  await button('DONE').click()
  await expect.poll(openRoutes).toEqual(['Settings'])
  expect(forceRTL).not.toHaveBeenCalled()
})

// In both cases the screen falls back to its own list with English alone.
test.each([undefined, { other: 1 }])('without a list (%j) English can be chosen', async reply => {
  await open({}, reply)
  // English is the session's language already, but in the fallback list nothing is preselected, so
  // the driver has to choose it himself.
  await expect.element(row('English')).not.toBeChecked()
  await expect.element(button('DONE')).toBeDisabled()
  await row('English').click()
  await button('DONE').click()
  await expect.poll(() => store.getState().session.language_id).toBe('1')
})
