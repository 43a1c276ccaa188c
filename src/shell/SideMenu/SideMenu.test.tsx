/*
 * Draws the side menu on its own and checks its rows, where they lead, when it is drawn again, and
 * how a driver goes offline and signs out. The store is the real one: signIn fills it before each
 * test, and a test may call it again with other fields before mounting. The server is replaced by
 * answers chosen by path, and the drawer by mock functions. Tests on signing out also compare the
 * order of the steps, not just their result.
 */
import { Linking } from 'react-native'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { deleteBusinessNumberToEngage } from '#/actions/callMasking'
import { joinWords } from '#/base/joinWords'
import type { CompanyConfig } from '#/config/company/CompanyConfig'
import { getDefautDriverConfig } from '#/config/company/getDefautDriverConfig'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { NavigationService } from '#/core/navigation/NavigationService'
import { RESTORE_SLICES } from '#/core/store/actions'
import { type SessionRecord, setSessionField, store } from '#/core/store/store'
import { stopMQTTService } from '#/live/channel/stopMQTTService'
import { SupportChat } from '#/live/events/SupportChat'
import { DriverHomeApi } from '#/net/clients/DriverHomeApi'
import { getDeviceInfo } from '#/net/getDeviceInfo'
import { phoneSwitches } from '#/platform/phoneSwitches'
import { answerByPath, refused } from '#/testing/answerByPath'
import { changeEdition } from '#/testing/changeEdition'
import { mountAlone } from '#/testing/mount'
import { SideMenu } from './SideMenu'

// These modules keep their real code and record their calls. Single tests replace a function where
// they need to.
vi.mock('#/actions/callMasking', { spy: true })
vi.mock('#/base/joinWords', { spy: true })
vi.mock('#/live/channel/stopMQTTService', { spy: true })
vi.mock('#/net/getDeviceInfo', { spy: true })

/**
 * Taken before any test has changed the store, so signIn can build each session on the same
 * untouched state.
 */
const fresh = store.getState()
/**
 * No drawer is mounted. addListener returns a function because its caller expects one for
 * unsubscribing.
 */
const navigation = { closeDrawer: vi.fn(), navigate: vi.fn(), addListener: () => () => {} }

/**
 * Replaces the session and the trip in one action. The trip with the id 5 is there so that the
 * sign-out test can see it being emptied.
 */
function signIn(fields: Partial<SessionRecord> = {}): void {
  const user = { id: 7, first_name: 'Ada', last_name: 'Marsh', dial_code: '+1', phone_number: '5550100' }
  // The given fields come last, so they win over the defaults of a signed-in driver.
  const session = { ...fresh.session, token: 'Token 1', is_logged_in: true, user, ...fields }
  const trip = { ...fresh.trip, trip: { id: 5 }, tripPath: [] }
  store.dispatch({ type: RESTORE_SLICES, payload: { session, trip } })
}

const mount = () => mountAlone(<SideMenu {...{ navigation }} />)

beforeEach(() => {
  vi.clearAllMocks()
  signIn()
  // Keeps this call from going out to the server.
  vi.spyOn(DriverHomeApi, 'updateOnlineHrs').mockResolvedValue()
})
// The edition and the phone switches are plain shared objects that restoreAllMocks does not touch,
// so they are set back by hand.
afterEach(() => {
  vi.restoreAllMocks()
  phoneSwitches.system = undefined
  Object.assign(EditionConfig, { freshchatConfigs: undefined })
})

const session = () => store.getState().session
/**
 * Without exact, a name would also match buttons that merely contain it.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true })
/**
 * The first three buttons on the page are the close button, the help and the profile, so they are
 * cut off. A further button above the rows would require another number here. The online switch
 * has the role of a switch and does not count.
 */
const rows = () =>
  page
    .getByRole('button')
    .elements()
    .map(element => element.textContent)
    .slice(3)

/**
 * The seven rows that do not depend on any setting and stand before the optional ones.
 */
const usual = ['Home', 'Earnings', 'Summary', 'Wallet', 'My Subscription', 'Ratings', 'Notifications']
const chat = { APP_ID: 'id', APP_KEY: 'key' }

/**
 * Returns the settings under their key in the session, so that the result can be handed straight
 * to signIn.
 */
const modulesOn = (...modules: (keyof CompanyConfig['module_config'])[]) => {
  const company_config = getDefautDriverConfig()
  for (const module of modules) company_config.module_config[module] = 'Y'
  return { company_config }
}

// The iPhone case has no "Rate Us", because that row needs Android or a store address in the
// edition. It also shows that one module adds one row only.
test.each([
  ['nothing more', {}, 'android', undefined, ['Settings', 'Rate Us', 'Logout']],
  [
    'all modules and a support chat',
    modulesOn('referral_enabled', 'reward_enabled', 'incentive_enabled'),
    'android',
    chat,
    ['Support', 'Settings', 'Refer & Earn', 'Rewards', 'Incentives', 'Rate Us', 'Logout'],
  ],
  [
    'an iPhone and no store page',
    modulesOn('reward_enabled'),
    'ios',
    undefined,
    ['Settings', 'Rewards', 'Logout'],
  ],
] as const)('the menu with %s', async (_, fields, system, freshchatConfigs, more) => {
  // System and edition are set before mounting, since the rows are worked out from them.
  phoneSwitches.system = system
  Object.assign(EditionConfig, { freshchatConfigs })
  const configure = vi.spyOn(SupportChat, 'configureFreshchat')
  signIn(fields)
  await mount()
  expect(rows()).toEqual([...usual, ...more])
  // The support chat is configured once if the edition has keys for it, and otherwise not at all.
  expect(configure).toHaveBeenCalledTimes(freshchatConfigs ? 1 : 0)
})

test('the menu gets its rows also if the company settings come late', async () => {
  signIn({ company_config: undefined })
  await mount()
  // Shows that the menu is already drawn without the settings. The row that appears later is
  // therefore added to a mounted menu.
  await expect.element(button('Settings')).toBeVisible()
  store.dispatch(setSessionField('company_config', modulesOn('reward_enabled').company_config))
  await expect.element(button('Rewards')).toBeVisible()
})

test.each([
  ['offline', false, 'Home'],
  ['online', true, 'MainHome'],
])(
  '"Home" leads a driver who is %s to his own home, and other screens open above it',
  async (_, isOnline, home) => {
    const push = vi.spyOn(NavigationService, 'push')
    signIn({ isOnline })
    await mount()
    await button('Home').click()
    // "Home" goes through the navigation of the drawer, whereas the other screen is pushed through
    // NavigationService, above the home.
    expect(navigation.navigate).toHaveBeenCalledExactlyOnceWith(home)
    await button('My Subscription').click()
    expect(push).toHaveBeenCalledExactlyOnceWith('MySucscriptionDetail')
    // Two rows were pressed, and each press must close the menu. The calls are polled because
    // closing may come later than the press.
    await expect.poll(() => vi.mocked(navigation.closeDrawer).mock.calls.length).toBe(2)
  },
)

test('the menu is drawn again for a new name of the driver, but not for his positions', async () => {
  // This promise never settles, so the device information cannot arrive in the middle of the test
  // and cause a redraw of its own.
  vi.mocked(getDeviceInfo).mockReturnValueOnce(new Promise(() => {}))
  await mount()
  await expect.element(button('Settings')).toBeVisible()
  // The menu joins the phone number with joinWords whenever it is drawn, so a call of joinWords is
  // the sign of a redraw.
  vi.mocked(joinWords).mockClear()
  for (const longitude of [1, 2, 3])
    store.dispatch(setSessionField('current_location', { region: { latitude: 0, longitude } }))
  await new Promise(requestAnimationFrame)
  expect(joinWords).not.toHaveBeenCalled()
  // Only the first name is given, yet 'Eve Marsh' is expected: the new fields are merged into the
  // user and do not replace him.
  store.dispatch(setSessionField('user', { first_name: 'Eve' }))
  await expect.element(page.getByText('Eve Marsh')).toBeVisible()
})

test('support chat and store page open above the menu, and nothing happens on a phone without a store', async () => {
  changeEdition({ freshchatConfigs: chat, androidPackageName: 'app.other.driver' })
  const show = vi.spyOn(SupportChat, 'showFreshchatConversations')
  const canOpen = vi.spyOn(Linking, 'canOpenURL').mockResolvedValue(false)
  const open = vi.spyOn(Linking, 'openURL').mockResolvedValue(undefined)
  // Only these two functions are faked. Everything else that the page needs in order to draw goes
  // on in real time.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  await mount()
  await button('Support').click()
  expect(show).toHaveBeenCalledOnce()
  await button('Rate Us').click()
  expect(canOpen).toHaveBeenCalledOnce()
  // The phone has said that it cannot open the store address, so no attempt may follow.
  expect(open).not.toHaveBeenCalled()

  canOpen.mockResolvedValue(true)
  // Runs the timers of the first presses to their end while they are still faked. Once the real
  // clock is back they would never fire.
  vi.advanceTimersByTime(2000)
  vi.useRealTimers()
  await button('Rate Us').click()
  await expect.poll(() => open.mock.calls).toEqual([['market://details?id=app.other.driver']])
  // Both actions leave the menu open, unlike the rows that lead to a screen.
  expect(navigation.closeDrawer).not.toHaveBeenCalled()
})

/** Records what happens, and each change of the store, in order. */
function followSteps(): string[] {
  // Call this after the dialog or the menu is ready, or the actions of mounting would be recorded
  // as well.
  const steps: string[] = []
  const note = (step: string) => () => {
    steps.push(step)
  }
  vi.mocked(stopMQTTService).mockImplementation(note('channel stopped'))
  vi.spyOn(SupportChat, 'clearFreshchat').mockImplementation(note('chat cleared'))
  navigation.closeDrawer.mockImplementationOnce(note('menu closed'))
  vi.spyOn(NavigationService, 'reset').mockImplementation(route => steps.push(route))
  // The real dispatch is kept before the spy takes its place. Calling store.dispatch inside the
  // spy would call the spy again without end.
  const { dispatch } = store
  vi.spyOn(store, 'dispatch').mockImplementation(action => {
    // Other actions are noted under their own type, so an unexpected change of the store breaks
    // the comparison of the steps.
    steps.push(action.type === RESTORE_SLICES ? 'driver forgotten' : action.type)
    return dispatch(action)
  })
  return steps
}

test('the driver is signed out only after he has said yes and the server has agreed', async () => {
  signIn({ is_engage_registered: true })
  Object.assign(EditionConfig, { freshchatConfigs: chat })
  vi.spyOn(EditionConfig, 'engageServiceEnable', 'get').mockReturnValue(true)
  // The call never finishes, which shows that signing out does not wait for it.
  const unregister = vi.mocked(deleteBusinessNumberToEngage).mockReturnValue(new Promise(() => {}))
  const { sent } = answerByPath({ logout: {} })
  await mount()
  await button('Logout').click()
  const dialog = page.getByRole('dialog', { name: 'Logout' })
  await expect.element(dialog).toBeVisible()
  const answers = dialog.getByRole('button').elements()
  expect(answers.map(({ textContent }) => textContent)).toEqual(['Yes', 'No'])

  // Recording starts only now, so the list holds nothing but what follows the answer "Yes".
  const steps = followSteps()
  await button('Yes').click()
  await expect.poll(() => steps.at(-1)).toBe('Splash')
  expect(sent('logout')).toEqual([{ user_id: 7 }])
  // The dial code +1 and the number 5550100 are joined, and the plus sign is encoded for a URL as
  // %2B.
  expect(unregister).toHaveBeenCalledExactlyOnceWith('%2B15550100')
  // The channel stops before the driver is removed from the store, and the splash comes last, when
  // nothing of him is left.
  expect(steps).toEqual(['channel stopped', 'driver forgotten', 'chat cleared', 'menu closed', 'Splash'])
  expect(session()).toMatchObject({ user: {}, is_logged_in: false, token: '', company: {} })
  expect(store.getState().trip).toMatchObject({ trip: {}, currentTrip: {} })
})

test('a driver stays signed in if the server refuses to sign him out', async () => {
  answerByPath({ logout: refused(1, 'Not now') })
  await mount()
  await button('Logout').click()
  const steps = followSteps()
  await button('Yes').click()
  await expect.element(page.getByRole('alert')).toHaveTextContent('Not now')
  // An empty list means that the refusal changed nothing: the store, the channel, the chat, the
  // menu and the route are as before.
  expect(steps).toEqual([])
})

test('a driver who is online must go offline before he signs out, and can do so in the menu', async () => {
  const { sent } = answerByPath({ change_status: { status: 0 } })
  signIn({ isOnline: true, HomeArray: [{ service_type_id: 1 }] })
  await mount()
  await expect.element(button('Logout')).toBeDisabled()
  // 'Alert' is the mark beside the disabled row. It still takes presses and explains why the row
  // does not.
  await button('Alert').click()
  await expect.element(page.getByText('Please go offline in order to log out.')).toBeVisible()
  await button('OKAY').click()

  // No navigator is mounted here, so the reset is only recorded.
  const reset = vi.spyOn(NavigationService, 'reset').mockReturnValue()
  await page.getByRole('switch', { name: 'ONLINE' }).click()
  // The state changes only after the server has answered, so it is polled.
  await expect.poll(() => session().isOnline).toBe(false)
  expect(sent('change_status')).toEqual([{ status: 0, driver_id: 7 }])
  expect(session().HomeArray).toEqual([])
  expect(reset).toHaveBeenCalledExactlyOnceWith('Home')
  // The row becomes usable in the same mounted menu, without opening it again.
  await expect.element(button('Logout')).toBeEnabled()
})
