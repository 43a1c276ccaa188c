/*
 * Calls takeOpeningNotice twice against a stubbed fetch reply and checks that only the first call
 * yields the notification's data.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { cancel } from '#/platform/localNotifications'
import { takeOpeningNotice } from './openingNotice'

vi.mock('#/platform/localNotifications')

test('the notification that opened the application is acted on once and taken off the phone', async () => {
  const data = { type: 'broadcast' }
  vi.stubGlobal('fetch', async () => Response.json({ id: '4655', data }))
  onTestFinished(() => {
    vi.unstubAllGlobals()
  })
  expect(await takeOpeningNotice()).toEqual(data)
  expect(await takeOpeningNotice()).toBeUndefined()
  // `data` carries no id here, so the outer one, '4655', reaches cancel, and the second call adds
  // nothing.
  expect(cancel).toHaveBeenCalledExactlyOnceWith('4655')
})
