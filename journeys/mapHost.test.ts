/*
 * This journey checks, on the pixels of screenshots, that a map from a separate host recovers each
 * time that host is lost. `serveMap` answers for the style, tiles and icons with data built here,
 * and gives back a `host` object: the journey flips its `isLost` and reads its counts. `shareOf`
 * then measures how much of the screen has the colour of the land or of an icon. The credits are
 * tested by what lies on top of them and by where their letters stand.
 */
import type { BrowserContext, Page } from 'playwright'
import sharp from 'sharp'
import { drag } from './finger'
import { expect, journey } from './journey'
import { button } from './steps'
import { accept, arrive, shortTrip, startWork } from './taxiSteps'

journey.override('isDrawn', true)

const HOST = 'https://maps.example'
const CREDITS = '© OpenStreetMap contributors'

// A tile in the format of all such hosts. Its numbers are written in groups of seven bits, the lowest first.
const number = (value: number): number[] =>
  value < 128 ? [value] : [(value % 128) + 128, ...number(Math.floor(value / 128))]
/**
 * Numbers of either sign become positive ones, and small ones stay short: 0, -1, 1, -2 give 0, 1,
 * 2, 3. So -4096 becomes 8191, which `number` writes as the bytes 255, 63.
 */
const signed = (value: number) => number(value < 0 ? -2 * value - 1 : 2 * value)
/**
 * The first byte joins the id with type 2, which says that a length and then so many bytes follow:
 * id 3 gives 26. The content must be bytes already, since its length is taken as it stands.
 */
const field = (id: number, content: number[]) => [id * 8 + 2, ...number(content.length), ...content]
const words = (text: string) => [...Buffer.from(text)]

/** Land that covers the whole tile. */
const land = [9, ...signed(0), ...signed(0), 26, ...[4096, 0, 0, 4096, -4096, 0].flatMap(signed), 15]
/**
 * One layer with one polygon. In `land`, 9 moves to the corner, 26 draws three lines and 15 closes
 * the ring. Its sides of 4096 equal the extent given at the end, so the square fills the tile.
 */
const tile = Buffer.from(
  field(3, [
    15 * 8,
    2,
    ...field(1, words('land')),
    ...field(2, [3 * 8, 3, ...field(4, land)]),
    5 * 8,
    ...number(4096),
  ]),
)

const colours = { land: '#00c000', arrow: '#e000e0', sign: '#0000f0' }
type Colour = keyof typeof colours

/**
 * The layer `none` is there so that the map asks for the tiles of `refused`, as a source without a
 * layer is not loaded. Icons of the `default` sheet go by their bare name, while others need the
 * id of their sheet in front, as in `arrows:arrow`. The offset of 60 keeps the two icons, each 40
 * wide, apart.
 */
const style = {
  version: 8,
  sources: {
    streets: { type: 'vector', url: `${HOST}/tiles.json` },
    refused: { type: 'vector', tiles: [`${HOST}/refused/{z}/{x}/{y}.pbf`], minzoom: 16, maxzoom: 16 },
  },
  sprite: [
    { id: 'default', url: `${HOST}/signs` },
    { id: 'arrows', url: `${HOST}/arrows` },
  ],
  layers: [
    {
      id: 'land',
      type: 'fill',
      source: 'streets',
      'source-layer': 'land',
      paint: { 'fill-color': colours.land },
    },
    { id: 'none', type: 'fill', source: 'refused', 'source-layer': 'land' },
    ...['sign', 'arrows:arrow'].map((icon, turn) => ({
      id: icon,
      type: 'symbol',
      source: 'streets',
      'source-layer': 'land',
      layout: { 'icon-image': icon, 'icon-offset': [turn * 60, 0], 'icon-allow-overlap': true },
    })),
  ],
}

const sheet = (name: string) => ({ [name]: { x: 0, y: 0, width: 40, height: 40, pixelRatio: 1 } })
const icon = (background: string) =>
  sharp({ create: { width: 40, height: 40, channels: 4, background } })
    .png()
    .toBuffer()

/** Serves a company's map from a host of its own, which the phone can lose. */
async function serveMap(phone: BrowserContext) {
  const files: Record<string, () => string | Buffer | Promise<Buffer>> = {
    'tiles.json': () =>
      JSON.stringify({
        tiles: [`${HOST}/t/{z}/{x}/{y}.pbf`],
        minzoom: 16,
        maxzoom: 16,
        attribution: `<a href="${HOST}">${CREDITS}</a>`,
      }),
    'signs.json': () => JSON.stringify(sheet('sign')),
    'arrows.json': () => JSON.stringify(sheet('arrow')),
    'signs.png': () => icon(colours.sign),
    'arrows.png': () => icon(colours.arrow),
  }
  // The host is lost from the beginning, so the first start of the map meets no style sources,
  // signs or tiles.
  const host = { isLost: true, lost: 0, refused: new Map<string, number>() }
  await phone.route('**/api/map/style.json', route => route.fulfill({ json: style }))
  await phone.route(`${HOST}/**`, async route => {
    const address = route.request().url()
    if (host.isLost) {
      host.lost++
      return route.abort('internetdisconnected')
    }
    // The page has another origin than this host, so the browser would withhold replies without
    // this header.
    const headers = { 'access-control-allow-origin': '*' }
    if (address.includes('/refused/')) {
      host.refused.set(address, (host.refused.get(address) ?? 0) + 1)
      return route.fulfill({ status: 500, headers })
    }
    const name = address.slice(HOST.length + 1).replace('@2x', '')
    return route.fulfill({ headers, body: await (files[name]?.() ?? tile) })
  })
  return host
}

/** The part of the screen that has a colour. */
async function shareOf(page: Page, name: Colour): Promise<number> {
  const { data, info } = await sharp(await page.screenshot())
    .removeAlpha()
    .raw()
    .toBuffer({ resolveWithObject: true })
  // For `land` this gives 0, 192, 0. A pixel counts if each channel is less than 12 away, so its
  // green may be 181 to 203.
  const wanted = Buffer.from(colours[name].slice(1), 'hex')
  let count = 0
  for (let place = 0; place < data.length; place += info.channels)
    if (wanted.every((value, channel) => Math.abs(value - (data[place + channel] ?? 0)) < 12)) count++
  return count / (info.width * info.height)
}

const expectMap = async (page: Page) => {
  await expect.poll(() => shareOf(page, 'land')).toBeGreaterThan(0.5)
  for (const name of ['sign', 'arrow'] as const)
    await expect.poll(() => shareOf(page, name)).toBeGreaterThan(0.0005)
}

/** Whether all of the credits can be read. */
const areCreditsFree = (page: Page) =>
  page
    .getByText(CREDITS)
    .last()
    .evaluate(credits => {
      const { left, right, top, bottom } = credits.getBoundingClientRect()
      // Six points, one pixel inside the edges. If anything else lies over one of them,
      // `elementFromPoint` gives that instead and the check fails.
      const places = [left + 1, (left + right) / 2, right - 1].flatMap(x =>
        [top + 1, bottom - 1].map(y => [x, y] as const),
      )
      return places.every(([x, y]) => credits.contains(document.elementFromPoint(x, y)))
    })

const turnLayout = (page: Page, from: string, to: string) =>
  page.locator(`[dir=${from}]`).evaluateAll((parts, dir) => {
    for (const part of parts) part.setAttribute('dir', dir)
  }, to)

/** Whether the credits begin with their sign, as their makers have written them. */
const isSignFirst = (page: Page) =>
  page
    .getByText(CREDITS)
    .last()
    .evaluate(({ firstChild: text }) => {
      // Letter 0 is the sign and letter 2 the first of the name, with a space between. In a layout
      // from right to left the sign could end up on the other side.
      const leftOf = (letter: number) => {
        const range = document.createRange()
        range.setStart(text as Text, letter)
        range.setEnd(text as Text, letter + 1)
        return range.getBoundingClientRect().left
      }
      return leftOf(0) < leftOf(2)
    })

journey(
  'a map whose host cannot be reached for a while is drawn later, and names its makers',
  async ({ page, phone, desk }) => {
    const host = await serveMap(phone)
    await startWork(page, desk)
    await expect.poll(() => host.lost).toBeGreaterThan(3)
    host.isLost = false
    await expectMap(page)
    expect(await areCreditsFree(page)).toBe(true)
    await turnLayout(page, 'ltr', 'rtl')
    expect(await isSignFirst(page)).toBe(true)
    await turnLayout(page, 'rtl', 'ltr')

    host.isLost = true
    // Measured while the map is still fully drawn, as the yardstick for both checks below. The two
    // drags of 350 pixels each then bring in ground whose tiles the lost host cannot give.
    const whole = await shareOf(page, 'land')
    await drag(page, [
      { x: 200, y: 250 },
      { x: 200, y: 600 },
    ])
    await drag(page, [
      { x: 200, y: 250 },
      { x: 200, y: 600 },
    ])
    await expect.poll(() => shareOf(page, 'land')).toBeLessThan(whole * 0.9)
    host.isLost = false
    await expect.poll(() => shareOf(page, 'land')).toBeGreaterThan(whole * 0.95)
    // What the host has refused is not asked for again.
    expect([...new Set(host.refused.values())]).toEqual([1])

    await desk.do('request', shortTrip)
    await accept(page)
    await arrive(page)
    await expect(page.getByText(CREDITS).last()).toBeVisible()
    expect(await areCreditsFree(page)).toBe(true)
    await expect(button(page, 'PICK UP')).toBeVisible()
  },
)
