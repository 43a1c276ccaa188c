import { expect, test, vi } from 'vitest'
import { store } from '#/core/store/store'
import { subscribedMQTTTopic } from '#/live/channel/LiveChannelService'
import { answerByPath, refused } from '#/testing/answerByPath'
import { signIn } from '#/testing/session'
import { followFoodAreas } from './driverNeeds'

vi.mock('#/live/channel/LiveChannelService')

test('a courier hears of orders in the areas that his phone knows, while the server refuses to tell them', async () => {
  const areas = [{ id: 11 }, { id: 12 }]
  signIn({ company: { company_uuid: 'own', company_id: 900 }, service_areas: areas })
  answerByPath({ service_area: refused(9, 'We are improving things') })
  // A refusal that ends the question is asked again once the driver is back.
  await expect(followFoodAreas()).rejects.toBe('We are improving things')
  const topics = vi.mocked(subscribedMQTTTopic).mock.calls.map(([topic]) => topic)
  expect(topics).toEqual(['servicearea/900/11', 'servicearea/900/12'])
  expect(store.getState().session.service_areas).toEqual(areas)
})
