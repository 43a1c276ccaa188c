/*
 * Checks the map calls of `AwsUtils` against the back end's `townRoutes`: `fetch` is replaced by
 * `answer`, which finds the route and runs it in the same process. The service's address is set
 * before each test and taken away after it, because the settings object is shared.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { RunSettings } from '#/base/BuildSettings'
import { readParams } from '../../backend/core/http'
import type { World } from '../../backend/core/World'
import { townRoutes } from '../../backend/features/outside/townRoutes'
import { AwsUtils } from './AwsUtils'

/** Answers as the map service of the local back end does, but without a running server. */
async function answer(address: RequestInfo | URL): Promise<Response> {
  // `MAP_URL` is a bare path here, so the address needs an origin before it can be parsed.
  const { pathname, searchParams } = new URL(String(address), location.origin)
  const params = readParams(searchParams)
  const route = townRoutes.find(each => `/api/${each.path}` === pathname)
  // A missing or empty parameter that the route needs is refused with 400, as is an unknown path.
  if (!route || route.needs?.some(name => !params[name])) return new Response('{}', { status: 400 })
  const request = { method: 'GET', path: pathname, params, headers: {}, body: undefined }
  const reply = await route.answer({} as World, request, undefined as never)
  return new Response(JSON.stringify(reply.body), { status: reply.status })
}

beforeEach(() => {
  Object.assign(RunSettings, { MAP_URL: '/api/map' })
  vi.stubGlobal('fetch', answer)
})
afterEach(() => {
  Object.assign(RunSettings, { MAP_URL: undefined })
  vi.unstubAllGlobals()
})

test('finds a place by its name, and then its position, its address and the road to it', async () => {
  const { places = '', provider = '' } = await AwsUtils.getPlaces(30, -40, 'grand', '1')
  const [street] = JSON.parse(places)
  expect(street).toMatchObject({ primary_text: '100 Grand Street' })
  const place = await AwsUtils.getPlaceDetail(street.place_id, street.full_text, provider, '1')
  expect(await AwsUtils.getAddress(place.latitude, place.longitude)).toEqual({ address: street.full_text })

  const road = [30, -40, place.latitude, place.longitude, '1', true] as const
  const { path, distance, duration } = await AwsUtils.getDirections(...road, [])
  expect(JSON.parse(path).length).toBeGreaterThan(3)
  // Both questions describe the same road, so length and time must agree.
  expect(await AwsUtils.getDistance(...road)).toEqual({
    estimated_distance: distance,
    estimated_time: duration,
  })
  const detour = await AwsUtils.getDirections(...road, [{ latitude: '30.005', longitude: '-39.99' }])
  // The way through the extra point must be over a kilometre longer, which shows that waypoints
  // count.
  expect(detour.distance).toBeGreaterThan(distance + 1000)
})

test('a call rejects if the map service does not know the place', async () => {
  // The 404 comes from the route itself, since `answer` refuses with 400.
  await expect(AwsUtils.getPlaceDetail('nowhere', 'nowhere', '', '1')).rejects.toThrow('404')
})
