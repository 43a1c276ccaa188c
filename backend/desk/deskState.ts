import type { World } from '../core/World.ts'
import { features } from '../features.ts'
import { driverRows } from './driverRows.ts'

export type DeskState = ReturnType<typeof deskStateOf>

/** All that changes on the desk's page beside the log. */
export const deskStateOf = (world: World) => ({
  drivers: driverRows(world),
  /** By the name of the action. */
  hindrances: Object.fromEntries(
    features
      .flatMap(({ actions = [] }) => actions)
      .map(({ name, hindrance }) => [name, hindrance?.(world) ?? '']),
  ),
  /** What stands in the fields of each action, by its name. */
  fields: Object.fromEntries(
    features.flatMap(({ actions = [] }) => actions).map(({ name, fields }) => [name, fields(world)]),
  ),
  /** By their titles. */
  panels: Object.fromEntries(
    features.flatMap(({ panels = [] }) => panels).map(({ title, rows }) => [title, rows(world)]),
  ),
})
