/*
 * Runs the map in a browser and checks where it looks after camera calls, driver reports and mouse
 * events. `open` draws it and gathers the regions from `onRegionChangeComplete`; `settled` then
 * waits until the latest one lies at the expected place. The phone's positions are replaced by a
 * spy, so `reportPosition` plays the driver by calling the listener that the map has subscribed.
 * The tests share one store, which is therefore reset before each.
 */
import type { ComponentProps } from 'react'
import { View } from 'react-native'
import { beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import type { Coordinates } from '#/base/geo'
import { Images } from '#/config/look/Images'
import { setSessionField, store } from '#/core/store/store'
import { positionService } from '#/platform/position'
import { frames, waitFor } from '#/testing/waitFor'
import type { MapRef } from './createMapRef'
import { createMovingPlace } from './createMovingPlace'
import { MapMarker } from './MapMarker'
import type { Region } from './MapProps'
import { MyMap } from './MyMap'

const start = { latitude: 30, longitude: -40 }

const METRES_A_DEGREE = 111_195
/** The place that lies this many metres north of the start. */
const north = (metres: number): Coordinates => ({ ...start, latitude: 30 + metres / METRES_A_DEGREE })

const followPhone = vi.spyOn(positionService, 'follow')

/**
 * Waits for the subscription, which is made in an effect after rendering, and then calls the
 * listener passed in the latest one.
 */
async function reportPosition(place: Coordinates): Promise<void> {
  await waitFor(() => expect(followPhone).toHaveBeenCalled())
  followPhone.mock.lastCall?.[0]({ ...place, accuracy: 5, speed: 0 })
}

beforeEach(() => {
  // `UserLocation` returns the result of `follow` from its effect, so the spy has to return a
  // function for the clean-up. Clearing the calls keeps `reportPosition` from reaching a listener
  // of the previous test.
  followPhone.mockClear().mockReturnValue(() => {})
  store.dispatch(setSessionField('current_location', undefined))
})

/** Draws a map that fills the screen, and waits until it can be used. */
async function open(props: ComponentProps<typeof MyMap> = {}) {
  const onMapReady = vi.fn()
  const regions: Region[] = []
  let map: MapRef | undefined
  const draw = (more?: ComponentProps<typeof MyMap>) => (
    <View style={{ height: 844 }}>
      <MyMap
        {...start}
        onMapReady={onMapReady}
        onRegionChangeComplete={region => regions.push(region)}
        {...props}
        {...more}
        onRef={ref => {
          map = ref
          props.onRef?.(ref)
        }}
      />
    </View>
  )
  const screen = await render(draw())
  await waitFor(() => expect(onMapReady).toHaveBeenCalledOnce())
  if (!map) throw new Error('The owner got no map')
  return {
    map,
    regions,
    container: screen.container,
    redraw: (more?: ComponentProps<typeof MyMap>) => screen.rerender(draw(more)),
  }
}

const myLocation = page.getByRole('button', { name: 'My location' })
/**
 * Five digits allow a difference of 0.000005 degrees, about half a metre, so places 1.5 metres
 * apart are told apart.
 */
const settled = (regions: Region[], place: Coordinates) =>
  waitFor(() => {
    expect(regions.at(-1)?.latitude).toBeCloseTo(place.latitude, 5)
    expect(regions.at(-1)?.longitude).toBeCloseTo(place.longitude, 5)
  })

test('opens at the given place, at a useful zoom', async () => {
  const { regions } = await open()
  await settled(regions, start)
  // 844 points of about a metre, seen at an angle.
  expect(regions[0]?.latitudeDelta).toBeGreaterThan(0.0075)
  expect(regions[0]?.latitudeDelta).toBeLessThan(0.0105)
})

test('without a place the pin and the buttons show, but no map', async () => {
  const onRef = vi.fn()
  // Latitude 0 does not count as a known place here, so the map surface is not drawn and `onRef`
  // is not called. The pin and the navigation button do not depend on the place.
  await render(<MyMap latitude={0} longitude={5} pin inRegion={false} showNavigation onRef={onRef} />)
  await expect.element(page.getByText('not appear here')).toBeInTheDocument()
  await expect.element(page.getByRole('button', { name: 'Navigation' })).toBeInTheDocument()
  expect(document.querySelector('canvas')).toBeNull()
  expect(onRef).not.toHaveBeenCalled()
})

test('shows a button once the map has moved away from the driver, which leads back if his position is known', async () => {
  const { map, regions } = await open({ showsMyLocationButton: true })
  map.setCamera({ center: north(100.5) })
  await settled(regions, north(100.5))
  expect(myLocation.query()).toBeNull()
  map.setCamera({ center: north(102) })
  await expect.element(myLocation).toBeInTheDocument()

  // No position is stored yet, so `returnToDriver` leaves early: the map stays, and so does the
  // button for the second press.
  await myLocation.click()
  await settled(regions, north(102))

  store.dispatch(setSessionField('current_location', { region: north(-50) }))
  await myLocation.click()
  await settled(regions, north(-50))
  expect(myLocation.query()).toBeNull()
})

test('with `showsMyLocationButton` the map follows the driver and stores his position', async () => {
  const { regions } = await open({ showsMyLocationButton: true, zoom: 15 })
  await reportPosition(north(400))
  await settled(regions, north(400))
  // The driver is followed at the given zoom 15 instead of 17. Two levels further out show four
  // times as much: 4 × 0.0075 = 0.03 degrees.
  expect(regions.at(-1)?.latitudeDelta).toBeGreaterThan(0.03)
  expect(store.getState().session.current_location).toEqual({ region: north(400) })
})

test('follows the driver in a few steps with his car always in the middle, but ignores tiny movements', async () => {
  const middles: number[] = []
  // One step of the glide calls its listeners one after the other. The microtask measures after
  // both marker and map have moved; measuring at once could catch one without the other.
  const follow = () =>
    queueMicrotask(() => {
      const { top, bottom } =
        document.querySelector('.maplibregl-marker')?.getBoundingClientRect() ?? new DOMRect()
      middles.push((top + bottom) / 2)
    })
  const props = { showsMyLocationButton: true, driverIcon: Images.ic_driver_marker }
  const { regions, redraw } = await open(props)
  await reportPosition(north(20))
  await settled(regions, north(20))

  await redraw({ ...props, onRegionChange: follow })
  await reportPosition(north(34))
  await settled(regions, north(34))
  // A glide of 1000 ms with a step every 100 ms moves the map ten times. The middle of a map 844
  // high is at 422.
  expect(middles.length).toBeLessThanOrEqual(10)
  for (const middle of middles) expect(middle).toBeCloseTo(422, 0)

  // 3 metres from the last accepted position is below `SHORTEST_MOVE`, so the report ends before
  // it reaches the store.
  await reportPosition(north(37))
  expect(store.getState().session.current_location).toEqual({ region: north(34) })
})

test('without `showsMyLocationButton` the map does not follow the driver', async () => {
  const { regions } = await open()
  await reportPosition(north(400))
  await expect.poll(() => document.querySelectorAll('.maplibregl-marker')).toHaveLength(1)
  expect(store.getState().session.current_location).toBeUndefined()
  expect(regions).toHaveLength(1)
})

const canvas = () => {
  const found = document.querySelector('canvas')
  if (!found) throw new Error('There is no map')
  return found
}

function hand(type: string, clientX: number, clientY: number, buttons = 1): void {
  canvas().dispatchEvent(new MouseEvent(type, { clientX, clientY, buttons, bubbles: true }))
}

test('does not follow the driver while he is moving the map with his finger', async () => {
  const [onPanDrag, onRegionChange] = [vi.fn(), vi.fn()]
  const { regions } = await open({ showsMyLocationButton: true, onPanDrag, onRegionChange })
  hand('mousedown', 200, 400)
  hand('mousemove', 200, 300)
  await waitFor(() => expect(onPanDrag).toHaveBeenCalled())
  expect(onRegionChange).toHaveBeenCalled()
  const before = regions.length
  // The drag has set `isHeld`, so `follow` returns without moving the map. The `moveend` after the
  // release resets it, and the next report is followed again.
  await reportPosition(north(1000))
  hand('mousemove', 200, 200)
  hand('mouseup', 200, 200, 0)
  await waitFor(() => expect(regions.length).toBeGreaterThan(before))
  expect(regions.at(-1)?.latitude).toBeLessThan(30)

  await reportPosition(north(1010))
  await settled(regions, north(1010))
})

test('calls `onPress` when the map is pressed', async () => {
  const onPress = vi.fn()
  await open({ onPress })
  await userEvent.click(canvas())
  await waitFor(() => expect(onPress).toHaveBeenCalledOnce())
})

async function boxOf(title: string): Promise<DOMRect> {
  const pin = page.getByRole('img', { name: title })
  await expect.element(pin).toBeVisible()
  return pin.element().getBoundingClientRect()
}

test.each([
  ['with room for the edges', { top: 100, bottom: 300, left: 20, right: 20 }],
  ['with edges wider than the map', { top: 900, bottom: 900, left: 200, right: 200 }],
])('shows all places at once, %s', async (_, edges) => {
  const pickup = { latitude: 30.02, longitude: -40.03 }
  const { map, regions } = await open({
    children: Object.entries({ Start: start, Pickup: pickup }).map(([title, place]) => (
      <MapMarker
        key={title}
        coordinate={createMovingPlace(place)}
        title={title}
        image={Images.ic_driver_marker}
      />
    )),
  })
  map.keepInView([start, { latitude: 0, longitude: 0 }, pickup], edges, true)
  await waitFor(() => expect(regions).toHaveLength(2))
  for (const title of ['Start', 'Pickup']) {
    const { x, y, width, height } = await boxOf(title)
    expect(x + width / 2).toBeGreaterThan(19)
    expect(x + width / 2).toBeLessThan(371)
    expect(y + height / 2).toBeGreaterThan(99)
    expect(y + height / 2).toBeLessThan(745)
  }
})

test('a map hidden by another screen has no size, but still moves as if it were visible', async () => {
  const { map, regions, container } = await open()
  const showBoth = () => map.keepInView([start, north(2000)], { top: 50, bottom: 50 }, true)
  const heightOfView = () => regions.at(-1)?.latitudeDelta
  showBoth()
  await settled(regions, north(1000))
  const seen = heightOfView()
  map.setCamera({ center: start, zoom: 17 })
  await settled(regions, start)

  container.style.display = 'none'
  await frames(2)
  showBoth()
  await settled(regions, north(1000))
  expect(heightOfView()).toBeCloseTo(seen ?? 0, 5)
})

test('keeps places in view, and does not move as long as they can be seen well', async () => {
  const { map, regions } = await open({ showsMyLocationButton: true })
  const edges = { top: 100, bottom: 100, left: 50, right: 50 }
  const keep = (driver: Coordinates, isNew = false) => map.keepInView([driver, north(2000)], edges, isNew)
  // Without `isNew`, this first call would be ignored, because nothing is kept yet.
  keep(start, true)
  await settled(regions, north(1000))
  const wide = regions.at(-1)?.latitudeDelta ?? 0
  const before = regions.length

  // The driver drives on: neither his own position nor the same view of the road moves the camera.
  await reportPosition(north(700))
  // The road is now 1300 instead of 2000 metres long. That leaves room for about 0.6 zoom levels,
  // fewer than `TOO_FAR`, and no marker is cut off.
  keep(north(700))
  await frames(3)
  expect(regions).toHaveLength(before)

  // First the driver has left the view; later he has nearly arrived, and the map zooms in.
  keep(north(-2000))
  await settled(regions, north(0))
  // 100 metres are left of 4000. Even with `NEAREST` as the limit, this allows more than two
  // further levels, so the map zooms in.
  keep(north(1900))
  await settled(regions, north(1950))
  expect(regions.at(-1)?.latitudeDelta).toBeLessThan(wide / 2)

  await myLocation.click()
  // The button leads to the last stored position, which was stored although the map did not
  // follow. It also drops the kept places, so the next `keep` without `isNew` does nothing, and
  // the report of 800 metres moves the map.
  await settled(regions, north(700))
  keep(north(-2000))
  await reportPosition(north(800))
  await settled(regions, north(800))
  keep(start, true)
  await settled(regions, north(1000))
})

test('a movement that is asked for before the map has loaded is done afterwards', async () => {
  const onRef = vi.fn((map: MapRef) => {
    // `onRef` is called after each rendering; the movement is asked for in the first call alone.
    // There is no map yet, so `steer` stores it as a wish, which `attach` carries out after the
    // opening jump.
    if (onRef.mock.calls.length === 1) map.animateCamera({ center: north(500), zoom: 11 })
  })
  const { regions } = await open({ onRef })
  await settled(regions, north(500))
})
