import { expect, test, vi } from 'vitest'
import { store } from '#/core/store/store'
import { subscribedMQTTTopic } from '#/live/channel/LiveChannelService'
import { answerByPath, refused } from '#/testing/answerByPath'
import { signIn } from '#/testing/session'
import { followFoodAreas } from './driverNeeds'

vi.mock('#/live/channel/LiveChannelService')

test.each([
  ['in the areas that are now his', { service_area: [{ id: 12 }, { id: 13 }] }, [12, 13], undefined],
  [
    'in the areas that his phone knows, while the server refuses to name them',
    refused(9, 'We are improving things'),
    [11, 12],
    // The caller must learn of the refusal, because it asks again once the driver is back.
    'We are improving things',
  ],
])('a courier hears of orders only %s', async (_, answer, areas, refusal) => {
  vi.mocked(subscribedMQTTTopic).mockClear()
  signIn({ company: { company_uuid: 'own', company_id: 900 }, service_areas: [{ id: 11 }, { id: 12 }] })
  answerByPath({ service_area: answer })
  expect(await followFoodAreas().catch(failure => failure)).toBe(refusal)
  const topics = vi.mocked(subscribedMQTTTopic).mock.calls.map(([topic]) => topic)
  expect(topics).toEqual(areas.map(id => `servicearea/900/${id}`))
  expect(store.getState().session.service_areas).toEqual(areas.map(id => ({ id })))
})
