import { Profiler, type ReactNode } from 'react'
import { View } from 'react-native'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { RunSettings } from '#/base/BuildSettings'
import { Images } from '#/config/look/Images'
import { createMovingPlace } from './createMovingPlace'
import { MapMarker } from './MapMarker'
import { MapPolygon } from './MapPolygon'
import { MapPolyline } from './MapPolyline'
import { MyMap } from './MyMap'

/** Milliseconds to wait for the map, which is slow on a busy machine or one without a graphics card. */
const PATIENCE = 30_000

const middle = { latitude: 30, longitude: -40 }
const STEP = 0.001

const sea = { id: 'sea', type: 'background', paint: { 'background-color': '#00ffff' } }
const style = JSON.stringify({ version: 8, sources: {}, layers: [sea] })
Object.assign(RunSettings, { MAP_STYLE_URL: `data:application/json,${encodeURIComponent(style)}` })

async function open(children: ReactNode) {
  const draw = (drawn: ReactNode) => (
    <View style={{ height: 400 }}>
      <MyMap {...middle} showsUserLocation={false}>
        {drawn}
      </MyMap>
    </View>
  )
  const screen = await render(draw(children))
  return (drawn: ReactNode) => screen.rerender(draw(drawn))
}

/** The colour in the middle of the map, read from a screenshot. */
async function colour(): Promise<string> {
  const base64 = await page.screenshot({ save: false })
  const reply = await fetch(`data:image/png;base64,${base64}`)
  const picture = await createImageBitmap(await reply.blob())
  // The screenshot may be larger or smaller than the page.
  const scale = picture.width / innerWidth
  const context = new OffscreenCanvas(1, 1).getContext('2d')
  context?.drawImage(picture, -195 * scale, -200 * scale)
  const [red, green, blue] = context?.getImageData(0, 0, 1, 1).data ?? []
  return `${red},${green},${blue}`
}

const looks = { strokeColor: '#0000ff', fillColor: '#ff0000' }

test('draws an area without its incomplete corners, a road above it, and removes both again', {
  timeout: 3 * PATIENCE,
}, async () => {
  const corner = (up: number, across: number) => ({
    latitude: middle.latitude + up * STEP,
    longitude: middle.longitude + across * STEP,
  })
  const area = [
    corner(1, 1),
    corner(-1, 1),
    { latitude: Number.NaN, longitude: -40 },
    corner(-1, -1),
    corner(1, -1),
  ]
  const redraw = await open(<MapPolygon coordinates={area} {...looks} />)
  await expect.poll(colour, { timeout: PATIENCE }).toBe('255,0,0')

  const road = [corner(0, -1), {}, corner(0, 1)]
  await redraw([
    <MapPolygon key="area" coordinates={area} {...looks} />,
    <MapPolyline key="road" coordinates={road} strokeWidth={10} strokeColor="#00ff00" />,
  ])
  await expect.poll(colour, { timeout: PATIENCE }).toBe('0,255,0')
  await redraw([
    <MapPolygon key="area" coordinates={area.slice(0, 2)} {...looks} />,
    <MapPolyline key="road" coordinates={road.slice(0, 1)} />,
  ])
  await expect.poll(colour, { timeout: PATIENCE }).toBe('0,255,255')
})

const placeOf = (title: string) => {
  const { x, y, width, height } = page.getByRole('img', { name: title }).element().getBoundingClientRect()
  return { x: Math.round(x + width / 2), top: Math.round(y), bottom: Math.round(y + height) }
}

test('the lower end of a pin is at its place, but the middle of a car', async () => {
  const onDraw = vi.fn()
  const car = createMovingPlace(middle)
  await open([
    <MapMarker key="pin" coordinate={middle} title="Pickup" image={Images.ic_pick_up_marker} />,
    <MapMarker key="none" coordinate={{ latitude: 30 }} title="Unknown" image={Images.ic_pick_up_marker} />,
    <MapMarker key="beyond" coordinate={{ latitude: 95, longitude: -40 }} title="Unknown" />,
    <Profiler key="car" id="car" onRender={onDraw}>
      <MapMarker coordinate={car} title="Car">
        <View style={{ width: 40, height: 40 }} />
      </MapMarker>
    </Profiler>,
  ])
  await expect.element(page.getByRole('img', { name: 'Car' }), { timeout: PATIENCE }).toBeVisible()
  expect(placeOf('Pickup')).toEqual({ x: 195, top: 160, bottom: 200 })
  expect(page.getByRole('img', { name: 'Unknown' }).elements()).toEqual([])
  const { top, bottom } = placeOf('Car')
  expect((top + bottom) / 2).toBeCloseTo(200, 0)

  onDraw.mockClear()
  car.glideTo({ ...middle, longitude: middle.longitude + STEP })
  await expect.poll(() => placeOf('Car').x, { timeout: PATIENCE }).toBeGreaterThan(285)
  expect(onDraw).not.toHaveBeenCalled()
})
