/** Some replies give an id as a number, others as text: compare ids as text. */
export type Id = number | string

/** Ids come as numbers or as text. */
export const isSameId = (one: Id | null | undefined, other: Id | null | undefined): boolean =>
  one != null && other != null && String(one) === String(other)
