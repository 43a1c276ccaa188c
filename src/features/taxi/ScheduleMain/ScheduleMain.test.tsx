import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { NavigationService } from '#/core/navigation/NavigationService'
import { setSessionField, store } from '#/core/store/store'
import { refused } from '#/testing/answerByPath'
import { button } from '#/testing/controls'
import { mountScreen } from '#/testing/mount'
import { refusal, setUp, trip } from '#/testing/taxiTrip'
import { ScheduleMain } from './ScheduleMain'

afterEach(() => vi.restoreAllMocks())

const open = {
  id: 51,
  trip_number: 2051,
  user_id: 9,
  user: { user_id: 9 },
  additional_passenger_info: '{"first_name":"Lu","last_name":"Wen"}',
}
const answers = { 'trip/upcoming': { trips: [open], is_last: 'Y' }, 'vehicle/assign': { vehicle_id: 5 } }

test.each([
  ['4,7', 2, '2,4,7'],
  ['4,7', 7, '4,7'],
  ['14,7', 4, '4,14,7'],
  ['4,7', undefined, '4,7'],
  ['', 3, '3'],
])(
  'a driver who offers the types "%s" and whose own is %s sees the trips of %s',
  async (active, primary, wanted) => {
    const { asked } = setUp({}, {}, answers)
    const taxi = { service_type_id: 1, active_vehicle_type_id: active, primary_vehicle_type_id: primary }
    store.dispatch(
      setSessionField('activeServices', [{ service_type_id: 8, active_vehicle_type_id: '9' }, taxi]),
    )
    await mountScreen('ScheduleMain', ScheduleMain)
    await expect.poll(() => asked('trip/upcoming')).toMatchObject([{ vehicle_type_id: wanted }])
  },
)

test('with a booking that is due, going back leads home, and the home does not open the list again', async () => {
  setUp({}, { listedJobs: [{ id: 51, type: 1, status: 3 }] }, answers)
  await mountScreen('ScheduleMain', ScheduleMain)
  await button('Back').click()
  await expect
    .poll(NavigationService.getRoute)
    .toMatchObject({ name: 'Home', params: { screen: 'MainHome', params: { service_type: 1 } } })
})

test('an immediate trip that is accepted during another one becomes the next trip', async () => {
  const running = { trip: { id: 40, trip_status: 5 }, currentTrip: { id: 40, status: 5, type: 1 } }
  const { sent } = setUp({}, running, answers)
  await mountScreen('ScheduleMain', ScheduleMain)
  await expect.element(page.getByText('Lu Wen')).toBeVisible()
  await button('ACCEPT REQUEST').click()
  await expect
    .poll(NavigationService.getRoute)
    .toMatchObject({ name: 'OnTrip', params: { trip: { id: 40 } } })
  expect(trip()).toMatchObject({ ...running, nextTrip: { id: 51, status: 3, type: 1 } })
  expect(sent('trip/51')).toEqual([
    { trip_status: 3, driver_id: 7, is_schedule: 1, vehicle_id: 5, user_id: 9 },
  ])
})

test('a trip that the driver has already got, by an accept with a lost reply, opens at the next press', async () => {
  setUp({}, {}, answers)
  refusal.step = refused(2004)
  await mountScreen('ScheduleMain', ScheduleMain)
  await button('ACCEPT REQUEST').click()
  await expect
    .poll(NavigationService.getRoute)
    .toMatchObject({ name: 'OnTrip', params: { trip: { id: 51 } } })
})

test('a driver with two trips cannot accept a third one, and reads why', async () => {
  const nextTrip = { id: 41, status: 3, type: 1 }
  const running = { trip: { id: 40, trip_status: 5 }, currentTrip: { id: 40, status: 5, type: 1 }, nextTrip }
  const { sent } = setUp({}, running, answers)
  await mountScreen('ScheduleMain', ScheduleMain)
  await button('ACCEPT REQUEST').click()
  await expect.element(page.getByText('There is no room for a third.')).toBeVisible()
  expect(sent('trip/51')).toEqual([])
  expect(trip()).toMatchObject(running)
})
