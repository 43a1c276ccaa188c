/*
 * Checks what the map really draws. `open` shows it with a style made here, a plain cyan ground,
 * so that no map data has to come from a server. `colour` reads the pixel in the middle from a
 * screenshot, and `placeOf` gives the position of a marker. Later tests take the drawing context
 * away or hide the map, and then look at the same pixel, the markers or the drawing calls.
 */
import { Profiler, type ReactNode } from 'react'
import { View } from 'react-native'
import { expect, onTestFinished, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { RunSettings } from '#/base/BuildSettings'
import { Images } from '#/config/look/Images'
import { phoneSwitches } from '#/platform/phoneSwitches'
import { frames } from '#/testing/waitFor'
import type { MapRef } from './createMapRef'
import { createMovingPlace } from './createMovingPlace'
import { MapMarker } from './MapMarker'
import { MapPolygon } from './MapPolygon'
import { MapPolyline } from './MapPolyline'
import { MyMap } from './MyMap'

const middle = { latitude: 30, longitude: -40 }
const STEP = 0.001

const sea = { id: 'sea', type: 'background', paint: { 'background-color': '#00ffff' } }
const style = JSON.stringify({ version: 8, sources: {}, layers: [sea] })
// Set before a map opens, because `drawBase` throws without an address. The encoding is needed: a
// bare `#` from a colour would begin the fragment of the address and cut the style short.
Object.assign(RunSettings, { MAP_STYLE_URL: `data:application/json,${encodeURIComponent(style)}` })

/** The place that lies this many steps up and to the right of the middle. */
const place = (up: number, across: number) => ({
  latitude: middle.latitude + up * STEP,
  longitude: middle.longitude + across * STEP,
})

async function open(children: ReactNode, onRef?: (map: MapRef) => void) {
  const draw = (drawn: ReactNode) => (
    <View style={{ height: 400 }}>
      <MyMap {...middle} showsUserLocation={false} onRef={onRef}>
        {drawn}
      </MyMap>
    </View>
  )
  const screen = await render(draw(children))
  // Redrawing keeps the same elements around the children, so React updates the open map instead
  // of making another.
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
  // Shifts the picture so that the map's middle, at 195/200, falls on the single pixel of the
  // canvas. At scale 2 that is a shift by 390 and 400.
  context?.drawImage(picture, -195 * scale, -200 * scale)
  const [red, green, blue] = context?.getImageData(0, 0, 1, 1).data ?? []
  return `${red},${green},${blue}`
}

const looks = { strokeColor: '#0000ff', fillColor: '#ff0000' }

test('draws an area without its incomplete corners, a road above it, and removes both again', async () => {
  const area = [
    place(1, 1),
    place(-1, 1),
    { latitude: Number.NaN, longitude: -40 },
    place(-1, -1),
    place(1, -1),
  ]
  const redraw = await open(<MapPolygon coordinates={area} {...looks} />)
  await expect.poll(colour).toBe('255,0,0')

  const road = [place(0, -1), {}, place(0, 1)]
  await redraw([
    <MapPolygon key="area" coordinates={area} {...looks} />,
    <MapPolyline key="road" coordinates={road} strokeWidth={10} strokeColor="#00ff00" />,
  ])
  await expect.poll(colour).toBe('0,255,0')
  // Two corners make no area and one point makes no line, so nothing but the ground is left.
  await redraw([
    <MapPolygon key="area" coordinates={area.slice(0, 2)} {...looks} />,
    <MapPolyline key="road" coordinates={road.slice(0, 1)} />,
  ])
  await expect.poll(colour).toBe('0,255,255')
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
  await expect.element(page.getByRole('img', { name: 'Car' })).toBeVisible()
  // The map is 400 high, so its middle is at 200, where the pin ends; the car's box is centred on
  // it.
  expect(placeOf('Pickup')).toEqual({ x: 195, top: 160, bottom: 200 })
  expect(page.getByRole('img', { name: 'Unknown' }).elements()).toEqual([])
  const { top, bottom } = placeOf('Car')
  expect((top + bottom) / 2).toBeCloseTo(200, 0)

  onDraw.mockClear()
  car.glideTo({ ...middle, longitude: middle.longitude + STEP })
  // One step across is 0.001 degrees, about 93 points at zoom 17, so the car goes from 195 to 288.
  // It gets there through the listeners of the moving place, without a rendering by React.
  await expect.poll(() => placeOf('Car').x).toBeGreaterThan(285)
  expect(onDraw).not.toHaveBeenCalled()
})

/** Until the test ends, a timer of this length does something else. */
function replaceTimers(length: number, start: (act: () => void) => void): void {
  // Taken before the spy replaces it; otherwise a timer of another length would call the spy again
  // without end.
  const { setTimeout } = window
  const wait = (act: () => void, pause?: number) => (pause === length ? start(act) : setTimeout(act, pause))
  const spy = vi.spyOn(window, 'setTimeout').mockImplementation(wait as typeof setTimeout)
  onTestFinished(() => spy.mockRestore())
}

test('a map that gets no drawing context at first opens later', async () => {
  const refusal = vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue(null)
  onTestFinished(() => refusal.mockRestore())
  // When the wait of 20 seconds is asked for, contexts become available and the act runs soon
  // afterwards, but still as a timer of its own and not within the call.
  replaceTimers(20_000, act => {
    refusal.mockRestore()
    setTimeout(act)
  })
  await open(null)
  await expect.poll(colour).toBe('0,255,255')
})

const canvas = () => document.querySelector<HTMLCanvasElement>('.maplibregl-canvas')

test.each([
  ['the phone gives the context back', true],
  ['it never comes back', false],
])('after a lost drawing context the map shows what it had, and what is new: %s', async (_, isGivenBack) => {
  let map: MapRef | undefined
  const keep = (ref: MapRef) => {
    map = ref
  }
  const across = (up: number) => [-1, 1].map(side => place(up, side))
  const road = (up: number) => (
    <MapPolyline key="road" coordinates={across(up)} strokeWidth={10} strokeColor="#00ff00" />
  )
  const pin = (
    <MapMarker key="pin" coordinate={place(3, 0.5)} title="Pickup" image={Images.ic_pick_up_marker} />
  )
  const redraw = await open([road(0), pin], keep)
  await expect.element(page.getByRole('img', { name: 'Pickup' })).toBeInTheDocument()
  map?.setCamera({ center: place(3, 0) })
  await expect.poll(() => placeOf('Pickup').bottom).toBeGreaterThan(150)
  const before = placeOf('Pickup')

  // The phone's word alone must be enough, without the time after which a context counts as forgotten.
  if (isGivenBack) replaceTimers(500, () => {})
  const lost = canvas()
  // The extension is taken while the context still works, since a lost one gives out none. Asking
  // for `webgl2` again returns the context that the map already uses.
  const context = lost?.getContext('webgl2')?.getExtension('WEBGL_lose_context')
  const isLost = new Promise(resolve => lost?.addEventListener('webglcontextlost', resolve))
  context?.loseContext()
  await isLost
  // The driver's next step brings another road while there is no map to draw it on.
  await redraw([road(3), pin])
  if (isGivenBack) context?.restoreContext()
  // Green in the middle needs both the view from before the loss, around `place(3, 0)`, and the
  // road that was passed in without a map. From the opening view this road would lie well above
  // the middle.
  await expect.poll(colour).toBe('0,255,0')
  expect(placeOf('Pickup')).toEqual(before)
  expect(document.querySelectorAll('.maplibregl-canvas')).toHaveLength(1)
})

test.each([
  ['ios', true],
  ['android', false],
] as const)('on %s a map that was hidden is drawn anew: %s', async (system, isDrawnAnew) => {
  phoneSwitches.system = system
  onTestFinished(() => {
    phoneSwitches.system = undefined
  })
  await open(null)
  await expect.poll(colour).toBe('0,255,255')
  const screen = canvas()?.closest('.maplibregl-map')?.parentElement as HTMLElement
  screen.style.display = 'none'
  await frames(3)
  // The picture looks the same whether it is drawn anew or not, so calls of `clear` stand for
  // drawing. The spy starts after the map was hidden, so that earlier frames do not count.
  const draw = vi.spyOn(WebGL2RenderingContext.prototype, 'clear')
  onTestFinished(() => draw.mockRestore())
  screen.style.display = ''
  await frames(5)
  expect(draw.mock.calls.length > 0, 'after another screen').toBe(isDrawnAnew)
  draw.mockClear()
  document.dispatchEvent(new Event('visibilitychange'))
  await frames(5)
  expect(draw.mock.calls.length > 0, 'after another application').toBe(isDrawnAnew)
})
