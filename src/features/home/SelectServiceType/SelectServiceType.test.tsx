/*
 * Opens the vehicle types of service 8 by way of the service screen and checks what a switch does
 * to the requests, the store and the open screens. `openParcelTypes` signs the driver in, sets the
 * server's answers and returns the server, whose `sent` lists are then compared. The tests share
 * one store, so each starts with a new sign-in.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { NavigationService } from '#/core/navigation/NavigationService'
import { setTripField, store } from '#/core/store/store'
import { SwitchServiceType } from '#/features/home/SwitchServiceType/SwitchServiceType'
import { answerByPath } from '#/testing/answerByPath'
import { button } from '#/testing/controls'
import { mountStack } from '#/testing/mount'
import { openRoutes } from '#/testing/openRoutes'
import { signIn } from '#/testing/session'
import { SelectServiceType } from './SelectServiceType'

/**
 * Bike is the default type and must be sent although its `is_active` is 'N'. The entry with an
 * empty id must be dropped although it is active. That leaves Car, which starts on, and Van, which
 * starts off, as the two with a switch.
 */
const vehicle_type_list = [
  { vehicle_type_id: 1, title: 'Bike', is_default: 'Y', is_active: 'N' },
  { vehicle_type_id: 2, title: 'Car', is_default: 'N', is_active: 'Y' },
  { vehicle_type_id: '', title: 'Nothing', is_default: 'N', is_active: 'Y' },
  { vehicle_type_id: 3, title: 'Van', is_default: 'N', is_active: 'N' },
]

/**
 * `types` may be a function, for a test whose answer has to change between requests.
 */
async function openParcelTypes(isOnline: boolean, types: object | (() => object) = { vehicle_type_list }) {
  const activeServices = [1, 7, 8].map(service_type_id => ({ service_type_id }))
  signIn({ isOnline, activeServices, HomeArray: activeServices, is_in_queue: true })
  const server = answerByPath({ 'vehicle_types/7/8': types, change_status: undefined })
  await mountStack({ SwitchServiceType, SelectServiceType })
  NavigationService.push('SwitchServiceType')
  await expect.element(button('E-Hailing')).toBeVisible()
  await expect.element(button('Delivery')).not.toBeInTheDocument()
  await button('Parcel').click()
  return server
}

const toggle = (name: string) => page.getByRole('switch', { name }).click()

afterEach(() => vi.restoreAllMocks())

test('each switch sends all types that are on, with the default type, and the phone keeps them', async () => {
  const server = await openParcelTypes(false)
  await toggle('Van')
  await toggle('Car')

  // Car is on at first, so Van on gives 1,2,3, and Car off then gives 1,3. `filter(Boolean)`
  // leaves out the requests that sent nothing, such as the loading of the list.
  await expect
    .poll(() => server.sent('vehicle_types').filter(Boolean))
    .toEqual([{ vehicle_type_ids: '1,2,3' }, { vehicle_type_ids: '1,3' }])
  expect(page.getByRole('switch').all()).toHaveLength(2)
  // The driver is offline already, so no change of status may be sent.
  expect(server.sent('change_status')).toEqual([])
  // Just service 8 gets the new types. The entries of the other services must stay as they were.
  await expect
    .poll(() => store.getState().session.activeServices)
    .toEqual([
      { service_type_id: 1 },
      { service_type_id: 7 },
      { service_type_id: 8, active_vehicle_type_id: '1,3' },
    ])
})

test('a switch shows what the server has, though the driver has read that it failed', async () => {
  // Reading the list and changing it share one path, so the method of the latest request decides
  // which answer is given.
  const isChange = () => vi.mocked(window.fetch).mock.lastCall?.[1]?.method?.toUpperCase() === 'PUT'
  let succeed = () => {}
  let vans = 'N'
  // The change stays unanswered until `succeed` is called. That also turns Van on at the server,
  // so a list read afterwards shows it.
  const change = new Promise<object>(resolve => {
    succeed = () => {
      vans = 'Y'
      resolve({})
    }
  })
  const types = () =>
    vehicle_type_list.map(type => (type.vehicle_type_id === 3 ? { ...type, is_active: vans } : type))
  await openParcelTypes(true, () => (isChange() ? change : { vehicle_type_list: types() }))
  // He stays online because he has an order.
  store.dispatch(setTripField('listedJobs', [{ id: 5, type: 7, status: 4 }]))
  const van = page.getByRole('switch', { name: 'Van' })
  await expect.element(van).not.toBeChecked()
  // `setTimeout` stays real. The clock is replaced only now, after the screen has loaded, so that
  // the 20 seconds below pass at once.
  vi.useFakeTimers({ toFake: ['Date', 'performance', 'setInterval', 'clearInterval'] })
  await van.click()
  const spinner = page.getByRole('progressbar')
  await expect.element(spinner).toBeVisible()
  vi.advanceTimersByTime(20_000)
  await expect.element(spinner).not.toBeInTheDocument()
  // The failure has put back the list from before the press.
  await expect.element(van).not.toBeChecked()
  // The late success makes the screen drop its own list and load the server's, where Van is now
  // 'Y'.
  succeed()
  await expect.element(van).toBeChecked()
  vi.useRealTimers()
  // Otherwise the job would stay in the store and could keep the driver of a later test online.
  store.dispatch(setTripField('listedJobs', []))
})

test('a change takes an online driver offline, but not out of his queue', async () => {
  const server = await openParcelTypes(true)
  await toggle('Van')

  // Both screens above the home must have closed.
  await expect.poll(openRoutes).toEqual(['Home'])
  expect(store.getState().session).toMatchObject({ isOnline: false, HomeArray: [] })
  expect(server.sent('change_status')).toEqual([{ status: 0, driver_id: 7 }])
  expect(server.sent('queue/leave')).toEqual([])
})
