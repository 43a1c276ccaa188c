import { View } from 'react-native'
import { Provider } from 'react-redux'
import { expect, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { getDefautDriverConfig } from '#/config/company/getDefautDriverConfig'
import { NavigationService } from '#/core/navigation/NavigationService'
import { RESTORE_SLICES } from '#/core/store/actions'
import { type SessionRecord, store } from '#/core/store/store'
import { OfflineHome } from '#/features/home/OfflineHome/OfflineHome'
import { phoneSwitches } from '#/platform/phoneSwitches'
import { AlertDialog } from '#/ui/dialogs/AlertDialog'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { Snackbar } from '#/ui/dialogs/Snackbar'

// For the tests of the offline home: the screen alone, under the real dialogs, in a drawer that only listens.

const { session: freshSession } = store.getState()

/** All places that the tests use lie inside it. */
export const region = {
  geoData: [
    { latitude: -9, longitude: -9 },
    { latitude: -9, longitude: 9 },
    { latitude: 9, longitude: 9 },
    { latitude: 9, longitude: -9 },
  ],
  service_type_ids: '',
  company: { company_uuid: 'own', id: 1, currency: 'USD', type: 0 },
}

/** A driver of a company with one region, who knows the screen. */
export function signIn(fields: Partial<SessionRecord> = {}): void {
  const session: SessionRecord = {
    ...freshSession,
    token: 'Token 1',
    is_logged_in: true,
    user: { id: 7, first_name: 'Ada', last_name: 'Marsh' },
    company: { company_uuid: 'own' },
    opearation_region: { geofences: [region] },
    walkthrough_homeSelection: true,
    walkthrough_online: true,
    ...fields,
  }
  store.dispatch({ type: RESTORE_SLICES, payload: { session } })
}

/** A company that has switched on these modules and nothing else. */
export function configOf(...modules: (keyof ReturnType<typeof getDefautDriverConfig>['module_config'])[]) {
  const config = getDefautDriverConfig()
  for (const module of modules) config.module_config[module] = 'Y'
  return config
}

/** What the server says of a driver who may work all of these services. */
export const answersFor = (...services: number[]) => ({
  'driver/services': { service_type_list: services.map(service_type_id => ({ service_type_id })) },
  'subscription/assign': { commission_id: 4, end_date: -1 },
  check_eligibility: { limit_crossed: 'N' },
  active_trip: {},
  'vehicle/assign': { vehicle_id: 5 },
  change_status: { done: 1 },
})

export async function mountHome() {
  const focusListeners = new Set<() => void>()
  const navigation = {
    openDrawer: vi.fn(),
    addListener(_event: string, listener: () => void) {
      focusListeners.add(listener)
      return () => focusListeners.delete(listener)
    },
  }
  phoneSwitches.permissions['android.permission.ACCESS_BACKGROUND_LOCATION'] ??= 'granted'
  const push = vi.spyOn(NavigationService, 'push').mockReturnValue()
  const reset = vi.spyOn(NavigationService, 'reset').mockReturnValue()
  const screen = await render(
    <Provider store={store}>
      <View style={{ height: 844 }}>
        <ProgressDialog onRef={ProgressDialog.register} />
        <AlertDialog onRef={AlertDialog.register} />
        <OfflineHome {...{ navigation }} />
        <Snackbar />
      </View>
    </Provider>,
  )
  const comeBack = () => {
    for (const listener of focusListeners) listener()
  }
  return { push, reset, comeBack, close: () => screen.unmount() }
}

export const card = (name: string) => page.getByRole('checkbox', { name })
export const button = (name: string | RegExp) => page.getByRole('button', { name })
export const goOnlineButton = page.getByRole('button', { name: 'GO ONLINE', exact: true })
export const toast = page.getByRole('alert')

/** Waits for the check of a service that ends well. */
export const expectChosen = (name: string) => expect.element(card(name)).toBeChecked()

/** Pulls the list down and lets go. */
export async function pullDown(): Promise<void> {
  const heading = page.getByRole('heading', { name: /Welcome/ }).element()
  const at = (clientY: number) => ({ button: 0, clientX: 100, clientY, bubbles: true })
  heading.dispatchEvent(new MouseEvent('mousedown', at(100)))
  for (const y of [150, 200, 300]) {
    window.dispatchEvent(new MouseEvent('mousemove', at(y)))
    await new Promise(requestAnimationFrame)
  }
  window.dispatchEvent(new MouseEvent('mouseup', at(300)))
}
