import type { DeskAction } from './DeskAction.ts'
import type { Driver } from './drivers.ts'
import type { Route } from './Route.ts'
import type { World } from './World.ts'

/** A cell of a panel: a text, or a link, such as one to a stored picture. */
export type Cell = string | number | { text: string; href: string }

/** A table at the desk. It is drawn anew whenever something happens. */
export type Panel = {
  title: string
  columns: string[]
  rows(world: World): Cell[][]
  /** Somebody waits for the desk to act on this. The panel stands above all others while it has rows. */
  isUrgent?: true
}

/** Lets the autopilot send a request of this service to a driver who is online for it. */
export type Offer = { service: number; send(world: World, driver: Driver): Promise<unknown> }

/** Everything that one area adds to the back end. */
export type Feature = {
  /** The heading of its actions at the desk. */
  title: string
  routes?: Route[]
  actions?: DeskAction[]
  panels?: Panel[]
  offer?: Offer
}
