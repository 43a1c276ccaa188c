import type { Id } from '#/app/store/SessionRecord'

/** Ids come as numbers or as text. */
export const isSameId = (one: Id | null | undefined, other: Id | null | undefined): boolean =>
  one != null && other != null && String(one) === String(other)
