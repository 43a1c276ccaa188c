import type { CompanyConfig, Flag } from './CompanyConfig'

/** What the server says of one service or module, by its own codes. */
export type Settings = Readonly<Record<string, unknown>>

type Rule<Value> = (settings: Settings, current: Value) => Value

/** The fields that one service or module sets, each with the rule that gives its value. */
export type ConfigRules = {
  readonly [Section in keyof CompanyConfig]?: {
    readonly [Field in keyof CompanyConfig[Section]]?: Rule<CompanyConfig[Section][Field]>
  }
}

/** Being listed at all switches the field on. */
export const on = (): Flag => 'Y'

/** The flag as the server has it, or none. */
export const given = (key: string) => (settings: Settings) => settings[key] as Flag | undefined

/** The flag or text as the server has it, or the other one where it says nothing. */
export const givenOr =
  <Value extends string>(key: string, other: Value) =>
  (settings: Settings) =>
    (settings[key] || other) as Value

/** The number that the server gives, which may be a text; none for 0. */
export const number = (key: string) => (settings: Settings) => Number(settings[key]) || undefined

/** The same, or the other one where it gives none. */
export const numberOr = (key: string, other: number) => (settings: Settings) => number(key)(settings) ?? other

export function applyRules(config: CompanyConfig, rules: ConfigRules = {}, settings: Settings): void {
  // The table's type has made sure that each rule fits its field.
  const sections = config as Record<string, Record<string, unknown>>
  for (const [name, fields] of Object.entries(rules as Record<string, Record<string, Rule<unknown>>>)) {
    const section = sections[name] ?? {}
    for (const [field, rule] of Object.entries(fields)) section[field] = rule(settings, section[field])
  }
}
