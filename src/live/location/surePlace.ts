import { type Coordinates, metresBetween } from '#/base/geo'
import { setSessionField, store } from '#/core/store/store'
import { phoneTime } from '#/platform/phoneClock'
import { isVague } from './lengthenRoad'

/** How many times its accuracy a vague position may be off. */
const DOUBT = 2
/** Milliseconds. A phone without a good position for longer has no better ones than those that it tells. */
const LONGEST_STAY = 2 * 3_600_000

/**
 * Where the driver is, for whoever asks whether he is in an area. Under a roof a phone tells only vague positions, which may
 * lie a kilometre away. So he counts as being where the last good one was, while they leave that possible.
 */
export function surePlace(fix: Coordinates & { accuracy?: number }): Coordinates {
  const time = phoneTime()
  const { latitude, longitude, accuracy = 0 } = fix
  const place = { latitude, longitude }
  if (!isVague(fix)) {
    store.dispatch(setSessionField('good_location', { ...place, time }))
    return place
  }
  const { good_location: good } = store.getState().session
  const mayBeThere = !!good && time - good.time < LONGEST_STAY && metresBetween(good, fix) <= DOUBT * accuracy
  return mayBeThere ? good : place
}
