import { type Coordinates, metresBetween } from '#/base/geo'
import { setSessionField, store } from '#/core/store/store'
import { phoneTime } from '#/platform/phoneClock'
import { isTelling, isVague } from './lengthenRoad'

/** A vague position may be wrong by so many times its accuracy. */
const DOUBT = 2
/**
 * Milliseconds without any position after which the last good one no longer counts. While positions come, it counts on:
 * the driver may wait under a roof all night.
 */
const LONGEST_ABSENCE = 2 * 3_600_000

/**
 * The places at which the driver may be. He counts as being in an area if one of them is in it.
 *
 * Under a roof, a phone only gives vague positions, which may be a kilometre off. So the last good position counts as
 * long as the vague ones do not rule it out. But the driver may have driven into an area under that roof. So the better
 * ones of the vague positions count as well.
 */
export function surePlaces(fix: Coordinates & { accuracy?: number }): Coordinates[] {
  const time = phoneTime()
  const { latitude, longitude, accuracy = 0 } = fix
  const place = { latitude, longitude }
  const keep = (good: Coordinates) => store.dispatch(setSessionField('good_location', { ...good, time }))
  if (!isVague(fix)) {
    keep(place)
    return [place]
  }
  const { good_location: good } = store.getState().session
  const absence = good ? time - good.time : LONGEST_ABSENCE
  if (!good || absence >= LONGEST_ABSENCE || metresBetween(good, fix) > DOUBT * accuracy) return [place]
  if (absence >= LONGEST_ABSENCE / 2) keep(good)
  return isTelling(fix) ? [good, place] : [good]
}
