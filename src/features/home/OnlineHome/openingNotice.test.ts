import { expect, onTestFinished, test, vi } from 'vitest'
import { cancelAll, getScheduled, schedule } from '#/platform/localNotifications'
import { takeOpeningNotice } from './openingNotice'

test('the notification that opened the application is acted on once and taken off the phone', async () => {
  const data = { type: 'broadcast' }
  const keep = (id: string) =>
    schedule({ id, channelId: 'default', title: 'News', message: '' }, Date.now() + 3_600_000)
  const kept = () => getScheduled().map(({ id }) => id)
  vi.stubGlobal('fetch', async () => Response.json({ id: '4655', data }))
  onTestFinished(() => {
    vi.unstubAllGlobals()
    return cancelAll()
  })
  keep('4655')
  keep('4656')

  expect(await takeOpeningNotice()).toEqual(data)
  expect(kept()).toEqual(['4656'])

  keep('4655')
  expect(await takeOpeningNotice()).toBeUndefined()
  expect(kept()).toEqual(['4656', '4655'])
})
