import type { LocationFix } from '#/app/store/SessionRecord'

/** Tells the rider where his driver is. Nothing does so yet. */
export function sendLocation(_fix: LocationFix): void {}
