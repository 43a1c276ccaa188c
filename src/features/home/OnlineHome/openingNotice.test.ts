import { expect, test, vi } from 'vitest'
import { cancel } from '#/platform/localNotifications'
import { getInitialNotification } from '#/platform/push'
import { takeOpeningNotice } from './openingNotice'

vi.mock('#/platform/localNotifications', () => ({ cancel: vi.fn() }))
vi.mock('#/platform/push', () => ({ getInitialNotification: vi.fn() }))

test('the notification that opened the application is acted on once and taken off the phone', async () => {
  const data = { type: 'broadcast' }
  vi.mocked(getInitialNotification).mockResolvedValue({ id: '4655', data })
  expect(await takeOpeningNotice()).toEqual(data)
  expect(await takeOpeningNotice()).toBeUndefined()
  expect(cancel).toHaveBeenCalledExactlyOnceWith('4655')
})
