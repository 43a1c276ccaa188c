import type { CompanyConfig, Flag } from './CompanyConfig'

/** The server's settings for one service or module. Their names are its own codes. */
export type Settings = Readonly<Record<string, unknown>>

type Rule<Value> = (settings: Settings, current: Value) => Value

/** The fields of the configuration that one service or module sets, each with the function that finds its value. */
export type ConfigRules = {
  readonly [Section in keyof CompanyConfig]?: {
    readonly [Field in keyof CompanyConfig[Section]]?: Rule<CompanyConfig[Section][Field]>
  }
}

/** For a field that is on as soon as the server lists the service or module. */
export const on = (): Flag => 'Y'

/** The flag that the server sends, or `undefined`. */
export const given = (key: string) => (settings: Settings) => settings[key] as Flag | undefined

/** The flag or text that the server sends, or `other` if it sends none. */
export const givenOr =
  <Value extends string>(key: string, other: Value) =>
  (settings: Settings) =>
    (settings[key] || other) as Value

/** The number that the server sends, maybe as a text. `undefined` if it is 0 or missing. */
export const number = (key: string) => (settings: Settings) => Number(settings[key]) || undefined

/** The number that the server sends, or `other` if it is 0 or missing. */
export const numberOr = (key: string, other: number) => (settings: Settings) => number(key)(settings) ?? other

export function applyRules(config: CompanyConfig, rules: ConfigRules = {}, settings: Settings): void {
  // The type `ConfigRules` makes sure that each rule fits its field, so the types can be dropped here.
  const sections = config as Record<string, Record<string, unknown>>
  for (const [name, fields] of Object.entries(rules as Record<string, Record<string, Rule<unknown>>>)) {
    const section = sections[name] ?? {}
    for (const [field, rule] of Object.entries(fields)) section[field] = rule(settings, section[field])
  }
}
