/*
 * Drives the paged list and the loading hook in a browser with a source that replies only when a
 * test tells it to. `slowSource` records each request with its two callbacks, so a test picks the
 * order of answers and failures and counts what was asked. Tests about drawing and the retry
 * button render a whole list, while those about late answers call the hooks directly and read
 * their state.
 */
import { Text, View } from 'react-native'
import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render, renderHook } from 'vitest-browser-react'
import { noteLostCall, whenReachable } from '#/platform/reachability'
import { setOnline } from '#/testing/setOnline'
import { type Load, useLoaded } from '#/ui/screen/useLoaded'
import { PagedList } from './PagedList'
import { type Page, type PageSource, pageOf, usePagedList } from './usePagedList'

function slowSource() {
  const calls: { start: number; answer: (page: Page<number>) => void; fail: () => void }[] = []
  const source: PageSource<number> = {
    ask: ({ start }, answer, fail) => void calls.push({ start, answer, fail }),
    idOf: row => row,
  }
  return { calls, source }
}

afterEach(() => vi.restoreAllMocks())

/**
 * `from(0)` gives ten rows, a full page, so `pageOf` expects more to follow. `from(9, 3)` gives 9,
 * 10 and 11, fewer than `PAGE_SIZE`, and so ends the list.
 */
const from = (first: number, length = 10) => pageOf(Array.from({ length }, (_, index) => first + index))

const List = ({ source }: { source: PageSource<number> }) => (
  <View style={{ height: 800 }}>
    <PagedList
      list={usePagedList(source)}
      empty={{ message: 'Nothing' }}
      renderItem={({ item }) => <Text role="listitem">{item}</Text>}
    />
  </View>
)

test('a page that failed can be loaded again, and a row that is on two pages shows only once', async () => {
  const { calls, source } = slowSource()
  await render(<List source={source} />)
  calls[0]?.answer(from(0))
  // Nobody scrolls here. Row 9 is in view and 9 >= 10 - 3, so the list asks for its second page
  // itself.
  await expect.poll(() => calls.length).toBe(2)
  calls[1]?.fail()
  await page.getByRole('button', { name: 'RETRY' }).click()
  // The retry starts at 10 again, because a failed page does not raise the number of pages shown.
  await expect.poll(() => calls.map(({ start }) => start)).toEqual([0, 10, 10])
  calls[2]?.answer(from(9, 3))
  // Rows 0 to 9 and then 9 to 11 make 13, and the second 9 is dropped.
  await expect.poll(() => page.getByRole('listitem').elements().length).toBe(12)
})

test('the next page is loaded even if the phone is always busy', async () => {
  const { calls, source } = slowSource()
  await render(<List source={source} />)
  // The deadline stops the loop even if the second request never comes. `isBusy` turns false in
  // both cases, so the last line must check the number of requests.
  const end = Date.now() + 20_000
  let isBusy = true
  // One long task after the other, so that the browser is never idle.
  const work = () => {
    // At 40 ms a task outlasts a usual frame, so the next one is due as soon as it ends.
    const until = performance.now() + 40
    while (performance.now() < until);
    isBusy = Date.now() < end && calls.length < 2
    if (isBusy) requestAnimationFrame(work)
  }
  work()
  calls[0]?.answer(from(0))
  await expect.poll(() => isBusy).toBe(false)
  expect(calls.length).toBe(2)
})

test('a list that could not be loaded is not shown as empty', async () => {
  const { calls, source } = slowSource()
  await render(<List source={source} />)
  calls[0]?.fail()
  await page.getByRole('button', { name: 'RETRY' }).click()
  await expect.poll(() => calls.length).toBe(2)
  // The retry is still open, so the list has no rows but is not known to be empty. Only the empty
  // page below settles that.
  expect(page.getByText('Nothing').query()).toBeNull()
  calls[1]?.answer(pageOf([]))
  await expect.element(page.getByText('Nothing')).toBeVisible()
})

test('a next page that arrives after a reload is dropped', async () => {
  const { calls, source } = slowSource()
  const { result, act } = await renderHook(() => usePagedList(source))
  await act(() => calls[0]?.answer(from(0)))
  await act(() => result.current.loadMore())
  await act(() => result.current.reload())
  await act(() => calls[2]?.answer(from(50, 2)))
  // Request 1 is the next page and request 2 the reload, which took the later turn. Without that
  // check, rows 10 to 19 would be appended to 50 and 51.
  await act(() => calls[1]?.answer(from(10)))
  expect(result.current.rows).toEqual([50, 51])
})

test.each([
  ['got no answer', true, 2],
  ['was refused', false, 1],
])('a request that %s is repeated by itself when the network is back: %s', async (_, isLost, times) => {
  const { calls, source } = slowSource()
  const load = vi.fn<Load<string>>()
  await render(<List source={source} />)
  await renderHook(() => useLoaded(load))
  // This comes before both failures, so they count as lost calls. In the other case the same
  // failures are left to the retry button.
  if (isLost) noteLostCall()
  calls[0]?.fail()
  load.mock.calls[0]?.[1]()
  await expect.element(page.getByRole('button', { name: 'RETRY' })).toBeVisible()
  setOnline(false)
  setOnline(true)
  const isBack = new Promise<void>(resolve => whenReachable(resolve))
  setOnline(false)
  setOnline(true)
  await isBack
  // The network has come back twice, yet a lost request is expected only twice in all: the first
  // try and one repeat.
  expect([calls.length, load.mock.calls.length]).toEqual([times, times])
})

test('the answer to an earlier question is never shown for a later one', async () => {
  const replies: Parameters<Load<string>>[] = []
  const question = (): Load<string> => (answer, fail) => void replies.push([answer, fail])
  const first = question()
  const { result, act, rerender } = await renderHook((load = first) => useLoaded<string>(load), {
    initialProps: first,
  })
  await act(() => replies[0]?.[0]('May'))
  await act(() => result.current.reload())
  await rerender(question())
  // Replies 0 and 1 belong to the first question and reply 2 to the second. This late one must
  // neither end the loading nor bring back the earlier data.
  await act(() => replies[1]?.[0]('May'))
  expect(result.current).toMatchObject({ status: 'loading', data: undefined })
  await act(() => replies[2]?.[1]())
  expect(result.current).toMatchObject({ status: 'failed', data: undefined })
})

/**
 * Row 1 calls `toFixed(-1)`, which throws a RangeError while drawing. Rows 0 and 2 give "7" and
 * "7.00".
 */
const Fractions = ({ source }: { source: PageSource<number> }) => (
  <PagedList
    list={usePagedList(source)}
    empty={{ message: 'Nothing' }}
    renderItem={({ item }) => <Text>{(7).toFixed(item === 1 ? -1 : item)}</Text>}
  />
)

test('if one row cannot be drawn, the other rows still show', async () => {
  // React logs an error that a boundary catches, which would clutter the output. `afterEach`
  // restores the console.
  vi.spyOn(console, 'error').mockReturnValue()
  const { calls, source } = slowSource()
  await render(<Fractions source={source} />)
  calls[0]?.answer(from(0, 3))
  await expect.element(page.getByText('7.00')).toBeVisible()
  await expect.element(page.getByText('Something went wrong')).toBeVisible()
})
