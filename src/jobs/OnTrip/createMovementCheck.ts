import type { Coordinates } from '#/base/geo'
import { metresBetween } from '#/base/geo'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { store } from '#/core/store/store'
import { Strings } from '#/strings/Strings'
import { confirm } from '#/ui/dialogs/confirm'
import { rememberAsker } from '#/ui/dialogs/createLayer'

/** Metres from which a driver is taken to drive: at once, whatever the edition's own limits for the question. */
const DRIVES_OFF = 50
const KEEPS_DRIVING = 10
/** Milliseconds. */
const AT_ONCE = 200

const STOP = 'Hey {0}, It seems you are moving. do you want to Stop the waiting timer from now?'
const START =
  "Hey {0}, It seems you haven't moved for a while. do you want to start the waiting timer from now?"

function hasMoved([first, ...others]: readonly Coordinates[], metres: number): boolean {
  return !!first && others.some(place => metresBetween(first, place) > metres)
}

type Waiting = { isWaiting: () => boolean; startStop: () => void }

/**
 * Asks the driver whether he has forgotten the waiting timer, when he stands still without it or drives off with it.
 * Off unless the edition says how often to look.
 */
export function createMovementCheck({ isWaiting, startStop }: Waiting) {
  /** Since the last look; none while the question is open. */
  let places: Coordinates[] | undefined = []
  /** Where he stood when he was asked whether he waits. */
  let stand: Coordinates | undefined
  let timer: ReturnType<typeof setTimeout> | undefined
  let takeBack = () => {}
  const forJob = rememberAsker()

  function disarm(): void {
    clearTimeout(timer)
    timer = undefined
  }

  function arm(delay?: number): void {
    disarm()
    const { waitingTimerPopupInterval: seconds = 0 } = EditionConfig
    timer = setTimeout(look, delay ?? seconds * 1000)
  }

  function resume(): void {
    stand = undefined
    places ??= []
  }

  /** How far he may move and still be taken to stand. */
  const standingRoom = () => EditionConfig.waitingTimerStartMeterInterval ?? 10

  function ask(text: string): void {
    places = undefined
    const { first_name = '' } = store.getState().session.user ?? {}
    const message = Strings.formatString(text, first_name)
    forJob(() => {
      takeBack = confirm({ message, onYes: startStop, onClosed: resume })
    }, true)
  }

  function look(): void {
    // Nothing can be said of a single place. The next look comes once the driver moves, or starts or stops the waiting.
    if (!places || places.length < 2) return
    const waits = isWaiting()
    const { waitingTimerStopMeterInterval = 50 } = EditionConfig
    const [first] = places
    const moved = hasMoved(places, waits ? waitingTimerStopMeterInterval : standingRoom())
    timer = undefined
    if (waits !== moved) places = []
    else if (waits) ask(Strings.waitingTimerNotStoppedMsg ?? STOP)
    else {
      stand = first
      ask(Strings.waitingTimerNotStartedMsg ?? START)
    }
  }

  return {
    /** Takes each position of a driver with his rider aboard. */
    collect(fix: Coordinates): void {
      // He drives on: a "Yes" would charge the rider for waiting in a moving car.
      if (stand && hasMoved([stand, fix], standingRoom())) takeBack()
      if (!places || !EditionConfig.waitingTimerPopupInterval) return
      places.push(fix)
      if (timer === undefined) arm()
      if (isWaiting()) {
        if (hasMoved(places, DRIVES_OFF)) arm(AT_ONCE)
      } else if (hasMoved(places, KEEPS_DRIVING)) {
        disarm()
        places = []
      }
    },

    /** The waiting has just begun or ended. */
    restart(): void {
      takeBack()
      disarm()
      places = []
    },

    stop(): void {
      takeBack()
      disarm()
    },
  }
}
