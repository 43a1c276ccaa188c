/**
 * Some replies give an id as a number, others as text, and notices always as text. Compare ids by `isSameId`, and send the
 * server its own id as it wrote it.
 */
export type Id = number | string

/** Whether a value from outside can be an id: an empty text, a list or a record cannot. */
export const isId = (value: unknown): value is Id =>
  typeof value === 'string' ? value !== '' : Number.isFinite(value)

export const isSameId = (one: Id | null | undefined, other: Id | null | undefined): boolean =>
  one != null && other != null && String(one) === String(other)
