import { store } from '#/core/store/store'
import { phoneTime } from '#/platform/phoneClock'

/** The server's time in milliseconds since the epoch, as far as the phone knows it: its own clock may be wrong. */
export function serverTime(): number {
  const now = phoneTime()
  return now - Math.round(store.getState().trip.clockAhead ?? 0)
}
