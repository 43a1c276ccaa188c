import { type Coordinates, isKnownPlace, metresBetween } from '#/base/geo'

export type MovingPlace = ReturnType<typeof createMovingPlace>

/** Milliseconds from one position to the next. */
const GLIDE = 1000

/** Metres. What stands has positions all around it, and moves nothing: each frame costs the phone's battery. */
const SMALLEST_STEP = 2

type Listener = (place: Coordinates, heading: number | undefined) => void

/** The place of something that drives. Its marker follows without a new drawing of the screen. */
export function createMovingPlace(start?: Coordinates) {
  const listeners = new Set<Listener>()
  let place = start
  let heading: number | undefined
  let frame = 0

  function show(next: Coordinates): void {
    place = next
    for (const listener of listeners) listener(next, heading)
  }

  return {
    /** Moves there within a second, and turns to the heading, in degrees from the north, at once. */
    glideTo(target: Coordinates, newHeading = heading): void {
      cancelAnimationFrame(frame)
      const isTurned = newHeading !== heading
      heading = newHeading
      const from = place
      if (!isKnownPlace(from) || metresBetween(from, target) < SMALLEST_STEP) {
        if (!isKnownPlace(from) || isTurned) show(from ?? target)
        return
      }
      const began = performance.now()
      const step = (now: number) => {
        const share = Math.min(Math.max((now - began) / GLIDE, 0), 1)
        show({
          latitude: from.latitude + share * (target.latitude - from.latitude),
          longitude: from.longitude + share * (target.longitude - from.longitude),
        })
        if (share < 1) frame = requestAnimationFrame(step)
      }
      step(began)
    },

    /** Tells where it is now, if that is known, and at each move. Returns the function that ends it. */
    follow(listener: Listener): () => void {
      listeners.add(listener)
      if (isKnownPlace(place)) listener(place, heading)
      return () => {
        listeners.delete(listener)
      }
    },
  }
}
