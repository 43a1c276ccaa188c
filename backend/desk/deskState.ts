import type { World } from '../core/World.ts'
import { features } from '../features.ts'
import { driverRows } from './driverRows.ts'

export type DeskState = ReturnType<typeof deskStateOf>

/** Everything on the desk's page that changes, except for the log. */
export const deskStateOf = (world: World) => ({
  drivers: driverRows(world),
  /** The reasons why actions are disabled, by the names of the actions. */
  hindrances: Object.fromEntries(
    features
      .flatMap(({ actions = [] }) => actions)
      .map(({ name, hindrance }) => [name, hindrance?.(world) ?? '']),
  ),
  /** The preset values of the fields, by the names of the actions. */
  fields: Object.fromEntries(
    features.flatMap(({ actions = [] }) => actions).map(({ name, fields }) => [name, fields(world)]),
  ),
  /** The rows of the panels, by the panels' titles. */
  panels: Object.fromEntries(
    features.flatMap(({ panels = [] }) => panels).map(({ title, rows }) => [title, rows(world)]),
  ),
})
