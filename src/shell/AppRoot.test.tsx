/*
 * Draws the application without its screens and feeds it events of the phone, to see which strip,
 * alert or bar shows. Before each test AppRoot is drawn, its listener for the connection is caught
 * in `report`, and the driver is put online. The tests then drive it through report(), EventBus,
 * phoneSwitches and the store, and wait for the page to follow.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { EventBus } from '#/core/EventBus'
import { setSessionField, store } from '#/core/store/store'
import { phoneSwitches } from '#/platform/phoneSwitches'
import { followReachability, type Reachability } from '#/platform/reachability'
import { AppRoot } from './AppRoot'

vi.mock('./RootNavigator', () => ({ RootNavigator: () => null }))
// With `spy` the module keeps its real code, but its functions can be watched and replaced, as
// beforeEach does with followReachability.
vi.mock('#/platform/reachability', { spy: true })

let report: (state: Reachability) => void

/**
 * DeviceAlerts counts a driver as working only if both fields are true, so they change together.
 */
const online = (isOnline: boolean) => {
  store.dispatch(setSessionField('is_logged_in', isOnline))
  store.dispatch(setSessionField('isOnline', isOnline))
}

beforeEach(async () => {
  vi.mocked(followReachability).mockImplementation(listener => {
    report = listener
    return () => {}
  })
  await render(<AppRoot />)
  // AppRoot draws nothing until the stored data has been read, so the listener may arrive after
  // render() has returned.
  await expect.poll(() => vi.mocked(followReachability).mock.calls.length).toBeGreaterThan(0)
  online(true)
})

const changeAppState = () => document.dispatchEvent(new Event('visibilitychange'))

// This must be the first test, because the phone asks the server for the time only while it is not sure of its clock.
test("the phone compares its clock with the server's as the application starts", async () => {
  await expect.poll(() => store.getState().trip.clockAhead).toBeDefined()
})

test('the strip shows while there is no connection, or it is not certain that there is one', async () => {
  const strip = page.getByText('Please check your internet connection.')
  const state = { isConnected: true, type: 'wifi' }
  // null means that the answer is not known yet; AppRoot hides the strip for true alone.
  report({ ...state, isInternetReachable: null })
  await expect.element(strip).toBeInViewport()
  const { x, y } = strip.element().getBoundingClientRect()
  // elementFromPoint() passes over elements that let touches through, so it must find something
  // other than the strip here.
  expect(document.elementFromPoint(x, y), 'what a touch on the strip reaches').not.toBe(strip.element())
  report({ ...state, isInternetReachable: true })
  await expect.element(strip).not.toBeInTheDocument()
})

test('while the GPS is off, an alert covers the screens of a driver who is online', async () => {
  const alert = page.getByRole('dialog', { name: 'It looks like you have turned off your GPS.' })
  EventBus.post('gps_changed', { gps_status: false })
  await expect.element(alert).toBeVisible()
  EventBus.post('gps_changed', { gps_status: true })
  await expect.element(alert).not.toBeInTheDocument()
})

test('the alert for a fake position stays until a real one comes or the driver stops working', async () => {
  const alert = page.getByRole('dialog', { name: 'Mock Location Alert' })
  EventBus.post('location_ismock', true)
  await expect.element(alert).toBeVisible()
  await page.getByRole('button', { name: 'OKAY' }).click()
  // The button's handler is empty: the alert depends on the reported position and on whether the
  // driver works.
  await expect.element(alert).toBeVisible()
  EventBus.post('location_ismock', false)
  await expect.element(alert).not.toBeInTheDocument()

  EventBus.post('location_ismock', true)
  await expect.element(alert).toBeVisible()
  online(false)
  await expect.element(alert).not.toBeInTheDocument()
})

test('the clock is checked when the driver comes back, and an alert shows until it is right', async () => {
  const alert = page.getByRole('dialog', { name: 'Your phone date is inaccurate!' })
  phoneSwitches.hasAutomaticTime = false
  changeAppState()
  await expect.element(alert).toBeVisible()
  phoneSwitches.hasAutomaticTime = true
  await page.getByRole('button', { name: 'Open Settings' }).click()
  await expect.element(alert).not.toBeInTheDocument()
})

test.each([
  [0, false],
  [1, true],
  [99, true],
  [100, false],
])('an update loaded to %i per cent shows its bar: %s', async (progress, isShown) => {
  // The bar is brought up first. Otherwise the rows for 0 and 100 would pass even if no event ever
  // had an effect.
  EventBus.post('OTAUpdate', 50)
  const bar = page.getByRole('progressbar', { name: 'Update' })
  await expect.element(bar).toBeInTheDocument()
  EventBus.post('OTAUpdate', progress)
  await expect.poll(() => bar.elements().length).toBe(isShown ? 1 : 0)
})
