import { expect, test, vi } from 'vitest'
import { openMap } from './openMap'
import { repeatLost } from './repeatLost'

const nothing = { type: 'FeatureCollection', features: [] } as const

async function open() {
  const { map } = openMap(document.body.appendChild(document.createElement('div')), {})
  await map.once('style.load')
  const loadIcons = vi.spyOn(map.style, 'setSprite').mockImplementation(() => {})
  repeatLost(map, new AbortController().signal, 'https://maps.example/signs')
  map.addSource('road', { type: 'geojson', data: nothing })
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  return { map, loadIcons }
}

test('a layer that names what its source does not have is no reason to load the icons again', async () => {
  const { map, loadIcons } = await open()
  const failed = vi.fn()
  map.on('error', failed)
  loadIcons.mockClear()
  map.addLayer({ id: 'water', type: 'line', source: 'road', 'source-layer': 'water' })
  expect(failed).toHaveBeenCalled()
  vi.advanceTimersByTime(10_000)
  expect(loadIcons).not.toHaveBeenCalled()
  vi.useRealTimers()
})

test('a line that the screen has removed meanwhile is not asked for again', async () => {
  const { map } = await open()
  const tile = { tileID: { canonical: { x: 0, y: 0, z: 0 } } }
  map.getSource('road')?.fire({ type: 'error', error: new Error('torn'), tile } as never)
  map.removeSource('road')
  expect(() => vi.advanceTimersByTime(10_000)).not.toThrow()
  vi.useRealTimers()
})
