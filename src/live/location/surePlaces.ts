import { type Coordinates, metresBetween } from '#/base/geo'
import { setSessionField, store } from '#/core/store/store'
import { phoneTime } from '#/platform/phoneClock'
import { isTelling, isVague } from './lengthenRoad'

/** How many times its accuracy a vague position may be off. */
const DOUBT = 2
/** Milliseconds without the application after which he may be anywhere. With it he may wait under a roof all night. */
const LONGEST_ABSENCE = 2 * 3_600_000

/**
 * Where the driver is, for whoever asks whether he is in an area: he is if one of these places lies there. Under a roof a phone
 * tells only vague positions, which may lie a kilometre away. So he counts as being where the last good one was, while they
 * leave that possible. But he may have driven into the area under that roof, and then the better ones of them say so.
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
