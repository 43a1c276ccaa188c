import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-react'
import { showSessionExpireDailog } from '#/actions/sessionEnd'
import { store } from '#/core/store/store'
import { answerByPath, refused } from '#/testing/answerByPath'
import { button, field } from '#/testing/controls'
import { mountStack } from '#/testing/mount'
import { openRoutes } from '#/testing/openRoutes'
import { startSession } from '#/testing/session'
import { SplashScreen } from './SplashScreen'
import { TestUserPrompt } from './TestUserPrompt'

vi.mock(import('./isTestEdition'), () => ({ isTestEdition: true }))

const user = { id: 7, company_id: 42 }

beforeEach(() => startSession())
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

async function giveUserId() {
  const onSignedIn = vi.fn()
  await render(<TestUserPrompt onClose={() => {}} onSignedIn={onSignedIn} />)
  await expect.element(button('CONFIRM')).toBeDisabled()
  await field('Enter Here').fill(' 7 ')
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
  await button('CONFIRM').click()
  return onSignedIn
}

test('a tester is signed in as the user whose id he enters, with that user’s company', async () => {
  const server = answerByPath({
    'auth/token': { key: 'seven' },
    'auth/user/7': { user },
    'base/company/42': { company_details: { company_id: 42 } },
  })
  const onSignedIn = await giveUserId()
  await expect.poll(() => store.getState().session.token).toBe('Token seven')
  await vi.advanceTimersByTimeAsync(5000)
  await expect.poll(() => onSignedIn.mock.calls).toHaveLength(1)
  expect(server.asked('auth/token')).toEqual([{ user_id: '7' }])
  expect(store.getState().session).toMatchObject({ user, is_logged_in: true, company: { company_id: 42 } })
})

test('if the server refuses the id, the tester is asked again', async () => {
  answerByPath({ 'auth/token': refused(1001) })
  const onSignedIn = await giveUserId()
  await expect.element(field('Enter Here')).toHaveValue('')
  expect(onSignedIn).not.toHaveBeenCalled()
  expect(store.getState().session.is_logged_in).toBeFalsy()
})

test('if the session ends while the splash shows, the tester is still asked for an id', async () => {
  answerByPath({})
  startSession({ is_logged_in: true, user, company: { company_id: 42 } })
  await mountStack({ Splash: SplashScreen }, [{ name: 'Splash' }])
  showSessionExpireDailog()
  await expect.element(field('Enter Here')).toBeInTheDocument()
  showSessionExpireDailog()
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
  await vi.advanceTimersByTimeAsync(5000)
  expect(openRoutes()).toEqual(['Splash'])
  await expect.element(field('Enter Here')).toBeInTheDocument()
})
