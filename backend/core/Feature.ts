import type { DeskAction } from './DeskAction.ts'
import type { Driver } from './drivers.ts'
import type { Route } from './Route.ts'
import type { World } from './World.ts'

/** A cell of a panel: a text, or a link such as that to a stored picture. */
export type Cell = string | number | { text: string; href: string }

/** A table at the desk, drawn afresh whenever something happens. */
export type Panel = {
  title: string
  columns: string[]
  rows(world: World): Cell[][]
  /** Somebody waits for what it says: it stands above all others while there is anything. */
  isUrgent?: true
}

/** How the autopilot lets somebody ask for a driver who is online for this service. */
export type Offer = { service: number; send(world: World, driver: Driver): Promise<unknown> }

/** All that one area adds to the back end. */
export type Feature = {
  /** The heading of its actions at the desk. */
  title: string
  routes?: Route[]
  actions?: DeskAction[]
  panels?: Panel[]
  offer?: Offer
}
