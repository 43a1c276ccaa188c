import { useState } from 'react'
import { FlatList, RefreshControl, ScrollView, Text, View } from 'react-native'
import { beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { sendToBrowser } from './testing/sendToBrowser'

type Pointer = {
  down: string
  move: string
  up: string
  send(type: string, x: number, y: number, timestamp: number): Promise<void>
}

// The test runner shows the page in a frame, maybe at another scale.
const scale = () => (window.frameElement?.getBoundingClientRect().width ?? innerWidth) / innerWidth

const finger: Pointer = {
  down: 'touchStart',
  move: 'touchMove',
  up: 'touchEnd',
  send: (type, x, y, timestamp) =>
    sendToBrowser('Input.dispatchTouchEvent', {
      type,
      touchPoints: type === 'touchEnd' ? [] : [{ x, y }],
      timestamp,
    }),
}

const mouse: Pointer = {
  down: 'mousePressed',
  move: 'mouseMoved',
  up: 'mouseReleased',
  send: (type, x, y) =>
    sendToBrowser('Input.dispatchMouseEvent', { type, x, y, button: 'left', buttons: 1, clickCount: 1 }),
}

/**
 * Moves a finger or the mouse down, or up if the distance is negative. Returns a function that lifts it. Each event gets
 * its own time stamp, so that the movement has the same speed on a busy machine.
 */
async function drag(pointer: Pointer, from: number, distance: number) {
  const x = 100 * scale()
  const start = Date.now() / 1000
  const send = (type: string, step: number) =>
    pointer.send(type, x, (from + (distance * Math.min(step, 8)) / 8) * scale(), start + step / 60)
  await send(pointer.down, 0)
  for (let step = 1; step <= 8; step++) await send(pointer.move, step)
  return () => send(pointer.up, 9)
}

const rows = Array.from({ length: 60 }, (_, index) => `Row ${index}`)
const Row = ({ item }: { item: string }) => <Text style={{ height: 50 }}>{item}</Text>
const indicator = page.getByRole('progressbar')

const onRefresh = vi.fn()
beforeEach(() => {
  onRefresh.mockReset()
})

test('a list calls the momentum listeners when it scrolls on after the finger was lifted', async () => {
  const events: string[] = []
  await render(
    <View style={{ height: 600 }}>
      <FlatList
        data={rows}
        renderItem={Row}
        onMomentumScrollBegin={() => events.push('begin')}
        onMomentumScrollEnd={() => events.push('end')}
      />
    </View>,
  )
  const letGo = await drag(finger, 500, -300)
  await expect.element(page.getByText('Row 0', { exact: true })).not.toBeInViewport()
  expect(events).toEqual([])
  await letGo()
  // A busy browser may pause on the way, and the list then begins once more.
  await expect.poll(() => events.slice(0, 2)).toEqual(['begin', 'end'])
})

/** A screen that keeps refreshing until the test ends it. */
function Screen({ list }: { list: 'ScrollView' | 'FlatList' }) {
  const [refreshing, setRefreshing] = useState(false)
  const refresh = () => {
    onRefresh(() => setRefreshing(false))
    setRefreshing(true)
  }
  return (
    <View style={{ height: 600 }}>
      {list === 'FlatList' ? (
        <FlatList data={rows} renderItem={Row} refreshing={refreshing} onRefresh={refresh} />
      ) : (
        <ScrollView refreshControl={<RefreshControl refreshing={refreshing} onRefresh={refresh} />}>
          {rows.map(row => (
            <Row key={row} item={row} />
          ))}
        </ScrollView>
      )}
    </View>
  )
}

test.each([
  ['ScrollView', 'a finger', finger],
  ['FlatList', 'a finger', finger],
  ['ScrollView', 'the mouse', mouse],
] as const)('%s refreshes when %s pulls it down past its top', async (list, _, pointer) => {
  await render(<Screen list={list} />)
  const letGo = await drag(pointer, 100, 250)
  await expect.element(indicator).toBeVisible()
  expect(onRefresh).not.toHaveBeenCalled()
  await letGo()
  await expect.poll(() => onRefresh).toHaveBeenCalledTimes(1)
  await expect.element(indicator).toBeVisible()
  onRefresh.mock.lastCall?.[0]()
  await expect.element(indicator).not.toBeInTheDocument()
})

test('neither a short pull nor scrolling back to the top refreshes', async () => {
  await render(<Screen list="ScrollView" />)
  await (await drag(finger, 100, 60))()
  await expect.element(indicator).not.toBeInTheDocument()
  page.getByText('Row 10', { exact: true }).element().scrollIntoView()
  await (await drag(finger, 100, 250))()
  await expect.element(indicator).not.toBeInTheDocument()
  expect(onRefresh).not.toHaveBeenCalled()
})
