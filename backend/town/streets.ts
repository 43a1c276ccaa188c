import type { Point } from './town.ts'

/** Decides how wide a street is drawn and how fast cars drive on it. */
export type StreetKind = 'highway' | 'arterial' | 'local'

export type Street = {
  name: string
  kind: StreetKind
  /** The street's parts. Two streets meet at a point that both have. */
  runs: Point[][]
}

/** How many blocks the grid of streets reaches from the middle in each direction. */
export const REACH = 6

/** The point of a crossing, counted in streets from the middle. Fractions lie between the streets, within a block. */
export const corner = (column: number, row: number): Point => [
  170 * column + 60 * Math.sin(row * 0.4) + 9 * Math.sin(2.1 * column + row),
  140 * row + 45 * Math.sin(column * 0.4) + 8 * Math.sin(1.7 * row + column),
]

/** The river flows from north to south, between this column and the next one. */
const QUAY = 2
export const riverAt = (row: number): Point => corner(QUAY + 0.5 + 0.06 * Math.sin(row * 1.3), row)

const bridges = [-4, 0, 4]

/** The corners around the park, through which no street leads. */
export const park = { west: -4, east: -1, south: 1, north: 3 }

const isInPark = (column: number, row: number) =>
  column > park.west && column < park.east && row > park.south && row < park.north

/** Whether the grid has a street between two neighbouring corners. The arguments are the point halfway between them. */
const isBuilt = (column: number, row: number) =>
  !isInPark(column, row) && (column !== QUAY + 0.5 || bridges.includes(row))

const steps = Array.from({ length: 2 * REACH }, (_, index) => index - REACH)

/** Splits a line of the grid into parts, leaving out the pieces where no street is built. */
function runsAlong(cornerAt: (step: number) => Point, isOpen: (middle: number) => boolean): Point[][] {
  const runs: Point[][] = []
  let run: Point[] = []
  for (const step of steps) {
    if (!isOpen(step + 0.5)) {
      run = []
      continue
    }
    if (run.length === 0) {
      run.push(cornerAt(step))
      runs.push(run)
    }
    run.push(cornerAt(step + 1))
  }
  return runs
}

const names = {
  rows: 'Acorn Baker Candle Dove Ember Fennel Grand Heron Ivory Juniper Kestrel Linden Maple',
  columns: 'Nettle Orchard Pepper Quarry Rowan Saffron Thistle Umber Westquay Eastquay Yarrow Zephyr Zinnia',
}

const gridLines = (texts: string, mainOnes: number[], runsOf: (line: number) => Point[][]): Street[] =>
  texts.split(' ').map((text, index) => {
    const line = index - REACH
    return {
      name: `${text} Street`,
      kind: mainOnes.includes(line) ? 'arterial' : 'local',
      runs: runsOf(line),
    }
  })

const rows = gridLines(names.rows, bridges, row =>
  runsAlong(
    column => corner(column, row),
    column => isBuilt(column, row),
  ),
)

const columns = gridLines(names.columns, [-4, 0, QUAY, QUAY + 1], column =>
  runsAlong(
    row => corner(column, row),
    row => isBuilt(column, row),
  ),
)

/**
 * A point of the coast, by its direction from the middle in degrees from the east. A `share` below 1 gives a point
 * further inland.
 */
export function coastAt(degrees: number, share = 1): Point {
  const angle = (degrees * Math.PI) / 180
  const reach = share * (1 + 0.07 * Math.sin(3 * angle + 1) + 0.04 * Math.sin(5 * angle))
  return [3400 * reach * Math.cos(angle), 2500 * reach * Math.sin(angle)]
}

const ringAt = (degrees: number) => coastAt(degrees, 0.84)

const road = (name: string, ...run: Point[]): Street => ({ name, kind: 'highway', runs: [run] })

/** The airport's terminal, beyond the runway. */
export const terminal: Point = [2050, 1290]

const outerRoads: Street[] = [
  road('Ring Road', ...Array.from({ length: 37 }, (_, index) => ringAt((index * 10) % 360))),
  road('North Road', corner(0, REACH), [60, 1350], ringAt(90)),
  road('South Road', corner(0, -REACH), [-90, -1300], ringAt(270)),
  road('West Road', corner(-REACH, 0), [-1700, 40], ringAt(180)),
  road('East Road', corner(REACH, 0), [1800, -60], ringAt(0)),
  road('Airport Road', corner(REACH, 4), [1500, 900], terminal, ringAt(40)),
]

export const streets: Street[] = [...rows, ...columns, ...outerRoads]
