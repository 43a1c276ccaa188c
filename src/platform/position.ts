import { RunSettings } from '#/base/BuildSettings'
import { steadyTime } from './phoneClock'

/** `isMock` says that it was feigned; browsers cannot tell. */
export type Position = Pick<GeolocationCoordinates, 'latitude' | 'longitude' | 'accuracy' | 'speed'> & {
  isMock?: boolean
}

type Service = {
  /** One position, not older than ten seconds. */
  read(): Promise<Position>
  /**
   * Reports where the phone is, or that nobody can say: because it may not be told, or only for a while, as in a tunnel.
   * Returns the function that ends it.
   */
  follow(onPosition: (position: Position) => void, onLoss: (isRefused: boolean) => void): () => void
  /** Has the position reported even if it has not changed. A hidden page gets no answer until it shows again. */
  confirm(): void
}

const FIX = { enableHighAccuracy: true, timeout: 15_000, maximumAge: 10_000 }

/** Milliseconds from a refusal to the next try. */
const REFUSAL_PAUSE = 5000

/** Whether positions may be had without a question to the driver. */
async function isAllowed(): Promise<boolean> {
  const permission = await navigator.permissions?.query({ name: 'geolocation' }).catch(() => undefined)
  return permission?.state === 'granted'
}

type Follower = { onPosition(position: Position): void; onLoss(isRefused: boolean): void }

// All followers share one watch. Beside a running watch the browser answers no question until the phone moves, so the
// only way to have a position confirmed is to end the last watch and begin a new one.
const followers = new Set<Follower>()
let watch: number | undefined
let retry: ReturnType<typeof setTimeout> | undefined
/** The `steadyTime` from which the watch has been without a position; 0 while it has one. */
let searchingSince = 0

function endWatch(): void {
  clearTimeout(retry)
  retry = undefined
  if (watch !== undefined) navigator.geolocation.clearWatch(watch)
  watch = undefined
}

function watchAnew(): void {
  endWatch()
  searchingSince = steadyTime()
  watch = navigator.geolocation.watchPosition(
    ({ coords }) => {
      searchingSince = 0
      for (const { onPosition } of [...followers]) onPosition(coords)
    },
    ({ code }) => {
      searchingSince ||= steadyTime()
      const isRefused = code === GeolocationPositionError.PERMISSION_DENIED
      if (isRefused) retryLater()
      for (const { onLoss } of [...followers]) onLoss(isRefused)
    },
    { enableHighAccuracy: true },
  )
}

/** Browsers give up after a refusal, and would not notice that the service is back. */
function retryLater(): void {
  clearTimeout(retry)
  retry = setTimeout(async () => {
    const canStart = await isAllowed()
    if (followers.size === 0) return
    if (canStart) watchAnew()
    else retryLater()
  }, REFUSAL_PAUSE)
}

function readFromWatch(resolve: (position: Position) => void, reject: (error: Error) => void): void {
  const settle = (position?: Position) => {
    clearTimeout(limit)
    unfollow()
    if (position) resolve(position)
    else reject(new Error('Position unavailable'))
  }
  const limit = setTimeout(settle, FIX.timeout)
  const unfollow = ofBrowser.follow(settle, isRefused => isRefused && settle())
}

const ofBrowser: Service = {
  read: () =>
    new Promise((resolve, reject) =>
      followers.size > 0
        ? readFromWatch(resolve, reject)
        : navigator.geolocation.getCurrentPosition(({ coords }) => resolve(coords), reject, FIX),
    ),
  follow(onPosition, onLoss) {
    const follower = { onPosition, onLoss }
    followers.add(follower)
    watchAnew()
    return () => {
      followers.delete(follower)
      if (followers.size === 0) endWatch()
    }
  },
  confirm() {
    // A receiver that is still searching is given its time.
    const isSearching = searchingSince > 0 && steadyTime() - searchingSince < FIX.timeout
    if (watch !== undefined && !isSearching && !retry) watchAnew()
  },
}

const READING_PAUSE = 1000

/** Nothing while the phone's position service is off. */
async function askDesk(): Promise<Position | undefined> {
  const signal = AbortSignal.timeout(FIX.timeout)
  const answer = await fetch(RunSettings.LOCATION_URL ?? '', { signal })
  return answer.ok ? answer.json() : undefined
}

/** At a desk the back end drives the car. */
const ofDesk: Service = {
  async read() {
    const position = await askDesk()
    if (!position) throw new Error('Position unavailable')
    return position
  },
  follow(onPosition, onLoss) {
    let timer: ReturnType<typeof setTimeout> | undefined
    let hasEnded = false
    const read = async () => {
      // Without a network the desk says nothing about the phone.
      const position = await askDesk().catch(() => null)
      if (hasEnded) return
      if (position) onPosition(position)
      else if (position === undefined) onLoss(true)
      timer = setTimeout(read, READING_PAUSE)
    }
    read()
    return () => {
      hasEnded = true
      clearTimeout(timer)
    }
  },
  // The next reading is at most a second away.
  confirm() {},
}

/** Where the phone is, for everybody who asks. */
export const positionService: Service = RunSettings.LOCATION_URL ? ofDesk : ofBrowser
