/*
 * Checks that the route table prefers fixed pieces of a path to named ones, and that it refuses
 * two routes for one call.
 */
import { expect, test } from 'vitest'
import { success } from './http.ts'
import type { Route } from './Route.ts'
import { routeTable } from './routeTable.ts'

const tableOf = (...paths: string[]) =>
  routeTable(paths.map((path): Route => ({ method: 'GET', path, answer: () => success() })))

const find = tableOf(
  '/store/*key',
  'trip/:id',
  'trip/:id/:part',
  'trip/view/:id',
  'trip/upcoming',
  '/store/list',
)

test.each([
  ['/api/trip/upcoming', 'trip/upcoming', {}],
  ['/api/trip/7', 'trip/:id', { id: '7' }],
  ['/api/trip/view/7', 'trip/view/:id', { id: '7' }],
  ['/store/list', '/store/list', {}],
  ['/store/5/photo.jpg', '/store/*key', { key: '5/photo.jpg' }],
])('%s is answered by %s, in whatever order the routes are listed', (address, path, ids) => {
  const found = find('GET', address)
  expect([found?.route.path, found?.ids]).toEqual([path, ids])
})

test('two routes for the same call are an error', () => {
  // The names of the pieces differ, but they are removed before the comparison, which leaves
  // "trip/:" twice.
  expect(() => tableOf('trip/:id', 'trip/:trip_id')).toThrow('Two routes answer GET /api/trip/:')
})
