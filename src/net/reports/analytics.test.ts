/*
 * Checks that `appFlyerAnalytics` sends screen views only after a start that the service has
 * answered with some text. The flag for this lives in the module and is never taken back, so the
 * two failed starts must come before the good one.
 */
import { expect, test, vi } from 'vitest'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { appFlyerAnalytics } from './analytics'
import { RemoteLogger } from './RemoteLogger'

const DEV_KEY = 'abcdefghijklmnopqrstuv'

test('reports are dropped until the service has confirmed that it has started', async () => {
  Object.assign(EditionConfig, {
    extraData: { appFlyerData: { dev_key: DEV_KEY, ios_app_id: '1234567890' } },
  })
  const logged = [vi.spyOn(RemoteLogger, 'i'), vi.spyOn(RemoteLogger, 'e')]
  const service = vi.spyOn(globalThis, 'fetch')
  const sent = () => service.mock.calls.map(([, request]) => JSON.parse(String(request?.body)))

  // Status 500 makes `measure` throw; the empty text is a good reply, but confirms nothing. After
  // neither may the screen view go out, so only the two starts are sent.
  for (const answer of [new Response('refused', { status: 500 }), new Response('')]) {
    service.mockResolvedValueOnce(answer)
    await appFlyerAnalytics.initAppFlyerAnalytics()
    appFlyerAnalytics.logScreenTracking('OnTrip')
  }
  const start = { devKey: DEV_KEY, isDebug: false }
  expect(sent()).toEqual([start, start])

  // Makes a new `Response` for each call, because a body can be read only once.
  service.mockImplementation(async () => new Response('Success'))
  await appFlyerAnalytics.initAppFlyerAnalytics()
  appFlyerAnalytics.logScreenTracking('OnTrip')
  expect(sent().at(-1)).toEqual({
    name: 'ScreenView',
    values: { screen_name: 'OnTrip', screen_class: 'OnTrip' },
  })

  const records = logged.flatMap(spy => spy.mock.calls)
  expect(records).toContainEqual([
    'Apps Flyer Init on success',
    { event_name: 'AppsFlyerInit', result: 'Success' },
  ])
  expect(records).toContainEqual([
    'Apps Flyer Init on error',
    expect.objectContaining({ event_name: 'AppsFlyerInit' }),
  ])
  // The key goes to the service, but must not appear in the log.
  expect(JSON.stringify(records)).not.toContain(DEV_KEY)
})
