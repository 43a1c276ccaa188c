import { RunSettings } from '#/base/BuildSettings'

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
}

const FIX = { enableHighAccuracy: true, timeout: 15_000, maximumAge: 10_000 }

/** Milliseconds from a refusal to the next try. */
const REFUSAL_PAUSE = 5000

/** Whether positions may be had without a question to the driver. */
async function isAllowed(): Promise<boolean> {
  const permission = await navigator.permissions?.query({ name: 'geolocation' }).catch(() => undefined)
  return permission?.state === 'granted'
}

const ofBrowser: Service = {
  read: () =>
    new Promise((resolve, reject) =>
      navigator.geolocation.getCurrentPosition(({ coords }) => resolve(coords), reject, FIX),
    ),
  follow(onPosition, onLoss) {
    let watch = 0
    let timer: ReturnType<typeof setTimeout> | undefined
    let hasEnded = false

    function start(): void {
      watch = navigator.geolocation.watchPosition(
        ({ coords }) => onPosition(coords),
        ({ code }) => {
          const isRefused = code === GeolocationPositionError.PERMISSION_DENIED
          if (isRefused) retryLater()
          onLoss(isRefused)
        },
        { enableHighAccuracy: true },
      )
    }

    /** Browsers give up after a refusal, and would not notice that the service is back. */
    function retryLater(): void {
      clearTimeout(timer)
      timer = setTimeout(async () => {
        const canStart = await isAllowed()
        if (hasEnded) return
        if (!canStart) return retryLater()
        navigator.geolocation.clearWatch(watch)
        start()
      }, REFUSAL_PAUSE)
    }

    start()
    return () => {
      hasEnded = true
      clearTimeout(timer)
      navigator.geolocation.clearWatch(watch)
    }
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
}

/** Where the phone is, for everybody who asks. */
export const positionService: Service = RunSettings.LOCATION_URL ? ofDesk : ofBrowser
