import { type Coordinates, headingTo, isKnownPlace } from '#/base/geo'

export type MovingPlace = ReturnType<typeof createMovingPlace>

/** Milliseconds from one position to the next. */
export const GLIDE = 1000

/**
 * Milliseconds from one step of the way there to the next. On the map of a trip a car moves about a pixel in that time:
 * more steps would look the same, and each costs the phone's battery.
 */
const STEP = 100

type Listener = (place: Coordinates, heading: number) => void

/** The place of something that drives. Whatever goes with it moves in the same steps, without a new drawing of the screen. */
export function createMovingPlace(start?: Coordinates) {
  const listeners = new Set<Listener>()
  let place = start
  let heading = 0
  let goal = start
  let timer: ReturnType<typeof setInterval> | undefined

  function show(next: Coordinates, newHeading: number): void {
    place = next
    heading = newHeading
    for (const listener of listeners) listener(next, newHeading)
  }

  return {
    /** Moves there, and turns to where it drives. */
    glideTo(target: Coordinates, duration = GLIDE): void {
      clearInterval(timer)
      const [from, oldHeading] = [place, heading]
      const newHeading = isKnownPlace(goal) ? headingTo(goal, target) : heading
      goal = target
      if (!isKnownPlace(from) || duration === 0) {
        show(target, newHeading)
        return
      }
      const turn = ((newHeading - oldHeading + 540) % 360) - 180
      const began = performance.now()
      timer = setInterval(() => {
        const share = Math.min((performance.now() - began) / duration, 1)
        if (share === 1) clearInterval(timer)
        show(
          {
            latitude: from.latitude + share * (target.latitude - from.latitude),
            longitude: from.longitude + share * (target.longitude - from.longitude),
          },
          oldHeading + share * turn,
        )
      }, STEP)
    },

    /** Tells where it is now, if that is known, and at each step. Returns the function that ends it. */
    follow(listener: Listener): () => void {
      listeners.add(listener)
      if (isKnownPlace(place)) listener(place, heading)
      return () => {
        listeners.delete(listener)
      }
    },
  }
}
