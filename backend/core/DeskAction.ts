import type { World } from './World.ts'

/** Something that the outside world can do to a driver. The desk has a button for it, tests call it over HTTP. */
export type DeskAction = {
  /** Its address is "/desk/" and this name. */
  name: string
  label: string
  /** What can be filled in, with the values that stand when nothing is. "Y" and "N" make a switch. */
  fields(world: World): Record<string, string | number>
  /** What the page calls the fields whose names are codes. */
  labels?: Record<string, string>
  /** Fields with a few fixed values. */
  choices?: Record<string, string[]>
  /** Why it makes no sense now, if it does not. The page says so and greys the button out. */
  hindrance?(world: World): string | undefined
  run(world: World, fields: Record<string, string>): unknown
}
