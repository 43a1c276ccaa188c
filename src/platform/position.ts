import { RunSettings } from '#/config/BuildSettings'

/** `isMock` says that it was feigned; browsers cannot tell. */
export type Position = Pick<GeolocationCoordinates, 'latitude' | 'longitude' | 'accuracy' | 'speed'> & {
  isMock?: boolean
}

type Service = {
  /** One position, not older than ten seconds. */
  read(): Promise<Position>
  /** Reports where the phone is, or that nobody can say. Returns the function that ends it. */
  follow(onPosition: (position: Position) => void, onLoss: () => void): () => void
}

const FIX = { enableHighAccuracy: true, timeout: 15_000, maximumAge: 10_000 }

const ofBrowser: Service = {
  read: () =>
    new Promise((resolve, reject) =>
      navigator.geolocation.getCurrentPosition(({ coords }) => resolve(coords), reject, FIX),
    ),
  follow(onPosition, onLoss) {
    const watch = navigator.geolocation.watchPosition(({ coords }) => onPosition(coords), onLoss, {
      enableHighAccuracy: true,
    })
    return () => navigator.geolocation.clearWatch(watch)
  },
}

const READING_PAUSE = 1000

const askDesk = () => fetch(RunSettings.LOCATION_URL ?? '', { signal: AbortSignal.timeout(FIX.timeout) })

/** At a desk the back end drives the car. */
const ofDesk: Service = {
  async read() {
    const answer = await askDesk()
    if (!answer.ok) throw new Error('Position unavailable')
    return answer.json()
  },
  follow(onPosition, onLoss) {
    let timer: ReturnType<typeof setTimeout> | undefined
    let hasEnded = false
    const read = async () => {
      // Without a network the desk says nothing about the phone.
      const answer = await askDesk().catch(() => undefined)
      const position: Position | undefined = answer?.ok && (await answer.json())
      if (hasEnded) return
      if (position) onPosition(position)
      else if (answer) onLoss()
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
