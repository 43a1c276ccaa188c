import { expect, vi } from 'vitest'
import { page } from 'vitest/browser'
import { NavigationService } from '#/core/navigation/NavigationService'
import { OfflineHome } from '#/features/home/OfflineHome/OfflineHome'
import { phoneSwitches } from '#/platform/phoneSwitches'
import { mountAlone } from './mount'

// For the tests of the offline home. The side menu is not there: the test only checks whether it is opened.

/** The server's answers for a driver who may work all of these services. */
export const answersFor = (...services: number[]) => ({
  'driver/services': { service_type_list: services.map(service_type_id => ({ service_type_id })) },
  'subscription/assign': { commission_id: 4, end_date: -1 },
  check_eligibility: { limit_crossed: 'N' },
  active_trip: {},
  'vehicle/assign': { vehicle_id: 5 },
  change_status: undefined,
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
  const screen = await mountAlone(<OfflineHome {...{ navigation }} />)
  const comeBack = () => {
    for (const listener of focusListeners) listener()
  }
  return { push, reset, comeBack, close: () => screen.unmount() }
}

export const card = (name: string) => page.getByRole('checkbox', { name })
export const goOnlineButton = page.getByRole('button', { name: 'GO ONLINE', exact: true })

/** Waits until the server has approved a service, and its card is checked. */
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
