// Makes the README's pictures from those that the tour takes of the built application.
import { execFileSync } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import sharp from 'sharp'

/** The tours that take the pictures, and the stops to put side by side in each file. */
const ROADS = ['tourAccount', 'tourJobs']
const sheets = {
  'docs/trip.webp': ['Home', 'NewRequestScreen', 'RentalOnTrip', 'RentalRatings'],
  'docs/around.webp': ['Home-rental', 'CargoOnTrip', 'FoodLiveTask', 'EarningsMain'],
}

const [WIDTH, HEIGHT, GAP] = [390, 844, 24]

const folder = mkdtempSync(join(tmpdir(), 'tour-'))
try {
  execFileSync('npm', ['run', 'journeys', '--', ...ROADS, '-t', 'left to right'], {
    env: { ...process.env, TOUR_PICTURES: folder },
    stdio: 'inherit',
  })
  for (const [target, stops] of Object.entries(sheets)) {
    const width = stops.length * (WIDTH + GAP) + GAP
    await sharp({ create: { width, height: HEIGHT + 2 * GAP, channels: 3, background: '#dfe4ec' } })
      .composite(
        stops.map((stop, index) => ({
          input: join(folder, `ltr-${WIDTH}`, `${stop}.png`),
          left: GAP + index * (WIDTH + GAP),
          top: GAP,
        })),
      )
      .webp({ quality: 85 })
      .toFile(target)
  }
} finally {
  rmSync(folder, { recursive: true })
}
