const FIRST_PAUSE = 3000
export const LONGEST_PAUSE = 30_000

/**
 * The milliseconds to wait before a failed call is repeated, by the number of repeats so far. The server may refuse a
 * call for ever, so each pause is longer than the one before, up to half a minute.
 */
export const pauseBefore = (repeats: number): number => Math.min(FIRST_PAUSE * 2 ** repeats, LONGEST_PAUSE)

/**
 * The same for what the phone fetches ahead, for which nobody waits. These pauses grow up to a day. Without an end, the
 * browser would take them for none after some weeks.
 */
export const pauseBeforeFetch = (repeats: number): number => Math.min(15_000 * 2 ** repeats, 86_400_000)
