/*
 * Checks `askOwnJobs` against a faked server: first the address and fields with which each
 * service's list is asked, then when the reading of further pages stops. `answerByPath` supplies
 * the replies and records the calls, whose fields come back as text.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { answerByPath, lost, refused } from '#/testing/answerByPath'
import { askOwnJobs } from './ownJobsApi'

afterEach(() => {
  vi.restoreAllMocks()
})

test.each([
  [1, 'trip/scheduled', { driver_id: '7', start: '0', limit: '10' }],
  [2, 'rental/scheduled', { user_id: '7' }],
  [8, 'parcel/scheduled', { driver_id: '7', start: '0', limit: '10' }],
  [9, 'cargo/scheduled', { driver_id: '7', start: '0', limit: '10' }],
  [7, 'order/list', { driver_id: '7' }],
] as const)('service %i: the list %s is asked with %j', async (service, path, fields) => {
  const server = answerByPath({ [path]: {} })
  // The empty reply holds no list, so one call is enough even for the paged services.
  expect(await askOwnJobs(service, 7)).toEqual([])
  expect(server.asked(path)).toEqual([fields])
})

/** A page with the trips from this number on. */
const pageFrom = (first: number, size = 10, is_last?: string) => ({
  trips: Array.from({ length: size }, (_, index) => ({ id: first + index })),
  is_last,
})

test.each([
  ['a page is marked as the last one', [pageFrom(1), pageFrom(11, 10, 'Y')], 20],
  ['a page is not full', [pageFrom(1, 10, 'N'), pageFrom(11, 3, 'N')], 13],
  ['a page brings nothing new', [pageFrom(1), pageFrom(1)], 10],
  ['a page gets no answer, and then the list is not known', [pageFrom(1), lost], undefined],
  ['a page is refused, and then the list is not known', [pageFrom(1), refused(1)], undefined],
])('a list is read on until %s', async (_, pages, count) => {
  // Each call shifts one answer off, so the copy keeps the table's own array whole.
  const answers = [...pages]
  const server = answerByPath({ 'trip/scheduled': () => answers.shift() })
  // A rejection becomes undefined, which matches the undefined `count`: the ten jobs already read
  // must not come back as a complete list.
  const jobs = await askOwnJobs(1, 7).catch(() => undefined)
  expect(jobs?.map(({ id }) => id)).toEqual(count && Array.from({ length: count }, (_, index) => index + 1))
  expect(server.asked('trip/scheduled').map(({ start }) => start)).toEqual(['0', '10'])
})
