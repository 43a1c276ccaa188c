import { type Coordinates, headingTo, isKnownPlace } from '#/base/geo'

export type MovingPlace = ReturnType<typeof createMovingPlace>

/** Milliseconds that the animation from one position to the next takes. */
export const GLIDE = 1000

/**
 * Milliseconds between two steps of the animation. On the map of a trip, a car moves by about a pixel in that time. More
 * steps would look the same, and each one costs battery.
 */
const STEP = 100

type Listener = (place: Coordinates, heading: number) => void

/**
 * The place of something that drives, such as the driver's car. It moves in small steps and calls its listeners at each,
 * so that markers and map move together without a new rendering.
 */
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
    /** Moves to the target, and turns in the direction of the drive. */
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

    /**
     * Calls back at once with the current place, if it is known, and then at each step. Returns a function that
     * unsubscribes.
     */
    follow(listener: Listener): () => void {
      listeners.add(listener)
      if (isKnownPlace(place)) listener(place, heading)
      return () => {
        listeners.delete(listener)
      }
    },
  }
}
