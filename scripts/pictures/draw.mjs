// Draws the pictures of res/ and of the sample editions from their vector sources: node scripts/pictures/draw.mjs
// The plain icons are Material Symbols (Apache License 2.0), the flags those of flag-icons (MIT); the rest is our own.
import { mkdirSync, readdirSync, readFileSync } from 'node:fs'
import { basename, join } from 'node:path'
import sharp from 'sharp'

/** Pixels for each layout unit on most phones. */
const SHARPNESS = 3
/** Larger pictures get fewer pixels. Nobody sees the difference, and they load sooner. */
const WIDEST = 720

/**
 * @param {string | Buffer} source
 * @param {string} target
 * @param {number} [pixels] the width of the result, if it is not to follow from the source's
 */
async function draw(source, target, pixels) {
  const { width } = await sharp(source).metadata()
  const wanted = Math.round(pixels ?? Math.min(width * SHARPNESS, WIDEST))
  await sharp(source, { density: (72 * wanted) / width })
    .resize({ width: wanted })
    .png({ palette: true, colours: 64, dither: 0, effort: 10, compressionLevel: 9 })
    .toFile(target)
}

async function drawOwnPictures() {
  const folder = join(import.meta.dirname, 'DriverImages')
  for (const file of readdirSync(folder))
    await draw(join(folder, file), `res/DriverImages/${basename(file, '.svg')}.png`)
}

async function drawFlags() {
  /** @type {{ code: string, iso: boolean }[]} */
  const countries = JSON.parse(readFileSync('node_modules/flag-icons/country.json', 'utf8'))
  for (const { code } of countries.filter(({ iso, code }) => iso || code === 'xk'))
    await draw(`node_modules/flag-icons/flags/4x3/${code}.svg`, `res/CountryFlags/flag_${code}.png`, 96)
}

/**
 * @param {string} edition
 * @param {(svg: string) => string} [recolour]
 */
async function drawEdition(edition, recolour = svg => svg) {
  mkdirSync(`editions/${edition}/pictures`, { recursive: true })
  /** @type {Record<string, [source: string, pixels: number]>} */
  const pictures = {
    ic_splash: ['ic_splash', 1080],
    ic_login: ['ic_login', 1080],
    ic_splash_logo: ['ic_splash_logo', 450],
    ic_notification_icon: ['ic_notification_icon', 96],
    'icon-192': ['icon', 192],
    'icon-512': ['icon', 512],
    'icon-maskable': ['maskable', 512],
  }
  for (const [name, [source, pixels]] of Object.entries(pictures)) {
    const svg = readFileSync(join(import.meta.dirname, 'SampleTaxi_900', `${source}.svg`), 'utf8')
    await draw(Buffer.from(recolour(svg)), `editions/${edition}/pictures/${name}.png`, pixels)
  }
}

for (const folder of ['res/DriverImages', 'res/CountryFlags']) mkdirSync(folder, { recursive: true })
await drawOwnPictures()
await drawFlags()
await drawEdition('SampleTaxi_900')
// Swaps red and green, so that blue becomes violet.
await drawEdition('LarkCabs_901', svg => svg.replace(/#(\w\w)(\w\w)(\w\w)/g, '#$2$1$3'))
