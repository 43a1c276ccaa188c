import { askForPosition, isPositionRefused, notePosition } from 'phone-views'
import { RunSettings } from '#/base/BuildSettings'
import { device } from './device'
import { phoneTime, steadyTime } from './phoneClock'
import { reloadWhenFree } from './reload'
import { keepNote, readNote } from './siteNotes'
import { onReturn } from './sleep'

/** `isMock` marks a faked position. Browsers cannot tell, so it is set only by the local back end. */
export type Position = Pick<GeolocationCoordinates, 'latitude' | 'longitude' | 'accuracy' | 'speed'> & {
  isMock?: boolean
}

type Service = {
  /** Reads one position, at most ten seconds old. */
  read(): Promise<Position>
  /**
   * Reports each new position, and each loss of the position. `isRefused` is true if positions are switched off or not
   * allowed, and false if the loss may pass, as in a tunnel. Returns a function that stops it.
   */
  follow(onPosition: (position: Position) => void, onLoss: (isRefused: boolean) => void): () => void
  /** Has the position reported again even if it has not changed. A hidden page gets it only when it shows again. */
  confirm(): void
}

const FIX = { enableHighAccuracy: true, timeout: 15_000, maximumAge: 10_000 }

/** Milliseconds between a refusal and the next try. */
const REFUSAL_PAUSE = 5000

/** Whether the page may read positions without the browser asking the driver first. */
async function isAllowed(): Promise<boolean> {
  const permission = await navigator.permissions?.query({ name: 'geolocation' }).catch(() => undefined)
  return permission?.state === 'granted'
}

type Follower = { onPosition(position: Position): void; onLoss(isRefused: boolean): void }

// All followers share one watch. While a watch runs, the browser answers no other request until the phone moves. So the
// only way to have a position confirmed is to end the watch and begin a new one.
const followers = new Set<Follower>()
let watch: number | undefined
let retry: ReturnType<typeof setTimeout> | undefined
/** The `steadyTime` since which the watch has had no position; 0 while it has one. */
let searchingSince = 0
/** The browser has given up on the watch, because the driver does not allow it. */
let isRefused = false

function endWatch(): void {
  clearTimeout(retry)
  isRefused = false
  if (watch !== undefined) navigator.geolocation.clearWatch(watch)
  watch = undefined
}

function watchAnew(): void {
  endWatch()
  searchingSince = steadyTime()
  watch = navigator.geolocation.watchPosition(
    ({ coords }) => {
      if (searchingSince) notePosition(true)
      searchingSince = 0
      for (const { onPosition } of [...followers]) onPosition(coords)
    },
    ({ code }) => {
      searchingSince ||= steadyTime()
      const hasRefused = code === GeolocationPositionError.PERMISSION_DENIED
      isRefused = hasRefused
      if (hasRefused) {
        notePosition(false)
        if (!device.isIOS) retryLater()
      }
      for (const { onLoss } of [...followers]) onLoss(hasRefused)
    },
    { enableHighAccuracy: true },
  )
}

/** Begins a new watch once positions are allowed again. */
function retryLater(): void {
  clearTimeout(retry)
  retry = setTimeout(async () => {
    const canStart = await isAllowed()
    if (followers.size === 0) return
    if (canStart) watchAnew()
    else retryLater()
  }, REFUSAL_PAUSE)
}

let isOnWayToSettings = false

/** Call this when the driver has read where he allows his position. */
export function expectPermission(): void {
  isOnWayToSettings = true
}

// An iPhone may never tell that positions are allowed again, and a new watch may ask the driver once more. So there it
// begins only when he comes back, perhaps from the phone's settings. What he has allowed there counts only for a new
// page.
onReturn(() => {
  if (!device.isIOS) return
  if (isOnWayToSettings && isPositionRefused()) reloadWhenFree()
  else if (isRefused) watchAnew()
})

const readFromWatch = () =>
  new Promise<Position>((resolve, reject) => {
    const settle = (position?: Position) => {
      clearTimeout(limit)
      unfollow()
      if (position) resolve(position)
      else reject(new Error('Position unavailable'))
    }
    const limit = setTimeout(settle, FIX.timeout)
    const unfollow = ofBrowser.follow(settle, isRefused => isRefused && settle())
  })

const ofBrowser: Service = {
  read: async () => (followers.size > 0 ? readFromWatch() : (await askForPosition(FIX)).coords),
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
    // Do not disturb a phone that is still searching for its position: a new watch would begin the search again.
    const isSearching = searchingSince > 0 && steadyTime() - searchingSince < FIX.timeout
    if (watch !== undefined && !isSearching && !isRefused) watchAnew()
  },
}

const READING_PAUSE = 1000

/**
 * The position of the car that the local back end drives. `undefined` if its desk page has switched the position service
 * off.
 */
async function askDesk(): Promise<Position | undefined> {
  const signal = AbortSignal.timeout(FIX.timeout)
  const answer = await fetch(RunSettings.LOCATION_URL ?? '', { signal })
  return answer.ok ? answer.json() : undefined
}

/** Used beside the local back end, which drives the car. */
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
      // If the back end cannot be reached, that says nothing about the position service.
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

/**
 * If the driver allows only his approximate position, all that come may be wrong by so many metres or more. Nothing else
 * tells the page. But a phone under a roof may give such positions, too.
 */
const ROUGHEST = 1000
const DAY = 24 * 3_600_000
/** Milliseconds for which the phone may search for a precise position. */
const SEARCH = 30_000

const isPrecise = ({ accuracy = 0 }: Partial<Position>) => accuracy < ROUGHEST

const LAST_PRECISE = 'last-precise-position'
const sinceLastPrecise = () => Math.abs(phoneTime() - Number(readNote(LAST_PRECISE)))

/** Notes when the phone last gave a precise position, to the hour. */
function noted(position: Position): Position {
  if (isPrecise(position) && sinceLastPrecise() > DAY / 24) keepNote(LAST_PRECISE, String(phoneTime()))
  return position
}

const source = RunSettings.LOCATION_URL ? ofDesk : ofBrowser

/** All code that needs the phone's position asks here. */
export const positionService: Service = {
  ...source,
  read: async () => noted(await source.read()),
  follow: (onPosition, onLoss) => source.follow(position => onPosition(noted(position)), onLoss),
}

/** Whether a precise position has come within a day. Then the driver allows it, however vague the present one is. */
export const isPreciseAllowed = (): boolean => sinceLastPrecise() < DAY

/** Whether the position says where the driver is. If he may have allowed only his approximate one, it does not. */
export const isReliable = (position: Partial<Position>): boolean => isPrecise(position) || isPreciseAllowed()

/**
 * Searches for a precise position. Resolves with nothing if none comes in half a minute, and rejects if positions are
 * switched off or not allowed.
 */
export const findPrecise = (): Promise<Position | undefined> =>
  new Promise((resolve, reject) => {
    const listening = new AbortController()
    let limit: ReturnType<typeof setTimeout> | undefined
    function settle(answer: () => void): void {
      clearTimeout(limit)
      listening.abort()
      unfollow()
      answer()
    }
    // A hidden page gets no positions, so the time begins anew when it shows again.
    function wait(): void {
      clearTimeout(limit)
      if (!document.hidden) limit = setTimeout(settle, SEARCH, () => resolve(undefined))
    }
    const unfollow = positionService.follow(
      position => isPrecise(position) && settle(() => resolve(position)),
      isRefused => isRefused && settle(() => reject(new Error('Position unavailable'))),
    )
    document.addEventListener('visibilitychange', wait, { signal: listening.signal })
    wait()
  })
