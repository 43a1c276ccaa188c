import { Linking } from 'react-native'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { Service } from '#/config/codes/services'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { setSessionField, store } from '#/core/store/store'
import { getAddressFromLatLng, getLatestLocation } from '#/live/location/LocationService'
import { answerByPath } from '#/testing/answerByPath'
import { sendSos } from './sendSos'

vi.mock('#/live/location/LocationService', () => ({
  getAddressFromLatLng: vi.fn(),
  getLatestLocation: vi.fn(),
}))

const edition: { callOnSOS?: boolean; sosPhoneNumber?: string } = EditionConfig
const alert = { user_id: 7, trip_id: 51, user_type: 'D', trip_type: '1' }

beforeEach(() => {
  store.dispatch(setSessionField('user', { id: 7 }))
  store.dispatch(setSessionField('company', undefined))
  store.dispatch(setSessionField('current_location', { region: { latitude: 1, longitude: 2 } }))
})
afterEach(() => {
  vi.restoreAllMocks()
  Object.assign(edition, { callOnSOS: false, sosPhoneNumber: '' })
})

test('sends at once where the driver was last seen, then his address', async () => {
  const { sent } = answerByPath({ 'alert/sos': {} })
  vi.mocked(getLatestLocation).mockResolvedValue({ latitude: 30, longitude: -40 } as never)
  vi.mocked(getAddressFromLatLng).mockResolvedValue('Pier 4')
  await sendSos(51, 1)
  await expect
    .poll(() => sent('alert/sos'))
    .toEqual([
      { ...alert, comment: '1,2', latitude: '1', longitude: '2', address: '1,2' },
      { ...alert, comment: 'Pier 4', latitude: '30', longitude: '-40', address: 'Pier 4' },
    ])
})

test.each<[Service, unknown, RegExp]>([
  [2, '2', /^Pier 4\. You can track me .*\/tracing\/2\/51 $/],
  [8, 8, /^Pier 4\. You can track me .*\/tracing\/8\/51 $/],
  [9, 9, /^Pier 4$/],
])('an alert on a job of type %d names it as %j and says %s', async (tripType, trip_type, comment) => {
  store.dispatch(setSessionField('company', { company_id: 900, company_domain: 'taxi.example' }))
  const { sent } = answerByPath({ 'alert/sos': {} })
  vi.mocked(getLatestLocation).mockResolvedValue({ latitude: 30, longitude: -40 } as never)
  vi.mocked(getAddressFromLatLng).mockResolvedValue('Pier 4')
  await sendSos(51, tripType)
  await expect
    .poll(() => sent('alert/sos'))
    .toMatchObject([{ trip_type }, { trip_type, comment: expect.stringMatching(comment) }])
})

test('neither the alert nor the call waits for a position, or for the server', async () => {
  Object.assign(edition, { callOnSOS: true, sosPhoneNumber: '112' })
  const openURL = vi.spyOn(Linking, 'openURL').mockResolvedValue(undefined)
  const { sent } = answerByPath({ 'alert/sos': () => new Promise(() => {}) })
  vi.mocked(getLatestLocation).mockReturnValue(new Promise(() => {}))
  store.dispatch(setSessionField('current_location', undefined))
  sendSos(51, 1)
  await expect
    .poll(() => sent('alert/sos'))
    .toEqual([{ ...alert, comment: 'not found', latitude: '', longitude: '', address: 'not found' }])
  await expect.poll(() => openURL.mock.lastCall).toEqual(['tel:112'])
})
