/**
 * Some replies give an id as a number, others as text, and notices always as text. Compare ids by `isSameId`. The store has
 * each job's id in one form (`plainId`), so screens may also use it as a key or let an effect depend on it.
 */
export type Id = number | string

/** Whether a value from outside can be an id: an empty text, a list or a record cannot. */
export const isId = (value: unknown): value is Id =>
  typeof value === 'string' ? value !== '' : Number.isFinite(value)

export const isSameId = (one: Id | null | undefined, other: Id | null | undefined): boolean =>
  one != null && other != null && String(one) === String(other)

/** The id as a number if it is one, whatever it came as. */
export const plainId = <Given extends Id | undefined>(id: Given): Given | number =>
  typeof id === 'string' && String(Number(id)) === id && Number.isSafeInteger(Number(id)) ? Number(id) : id
