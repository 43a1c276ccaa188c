const FIRST_PAUSE = 3000
export const LONGEST_PAUSE = 30_000

/**
 * The milliseconds to wait before a failed call is repeated, by the number of repeats so far. The server may refuse a
 * call for ever, so each pause is longer than the one before, up to half a minute.
 */
export const pauseBefore = (repeats: number): number => Math.min(FIRST_PAUSE * 2 ** repeats, LONGEST_PAUSE)
