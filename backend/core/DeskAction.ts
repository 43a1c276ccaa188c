import type { World } from './World.ts'

/**
 * Something that happens to a driver from outside, such as a request or a lost connection. The desk has a button for
 * it, and tests call it over HTTP.
 */
export type DeskAction = {
  /** The action's address is "/desk/" followed by this name. */
  name: string
  label: string
  /** The fields of the form with their preset values. A field with "Y" or "N" is a switch. */
  fields(world: World): Record<string, string | number>
  /** Labels for fields whose names do not explain themselves. The others show their names. */
  labels?: Record<string, string>
  /** Fields with a few fixed values. */
  choices?: Record<string, string[]>
  /**
   * The reason why the action makes no sense at present, if there is one. The page shows it and disables the button.
   */
  hindrance?(world: World): string | undefined
  run(world: World, fields: Record<string, string>): unknown
}
