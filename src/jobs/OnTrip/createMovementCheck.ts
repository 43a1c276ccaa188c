import { type Coordinates, type LocationFix, metresBetween } from '#/base/geo'
import { EditionConfig } from '#/config/edition/EditionConfig'
import { rememberAsker } from '#/core/navigation/asker'
import { store } from '#/core/store/store'
import { isVague } from '#/live/location/lengthenRoad'
import { Strings } from '#/strings/Strings'
import { confirm } from '#/ui/dialogs/confirm'

/**
 * After so many metres a driver counts as driving. The first limit counts while the waiting timer runs, the second
 * while it stands still. The edition's own limits only decide whether he is asked.
 */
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
 * Asks the driver whether he has forgotten the waiting timer: he stands still without it, or drives off while it runs.
 * It does nothing unless the edition says how often to check.
 */
export function createMovementCheck({ isWaiting, startStop }: Waiting) {
  /** The driver's positions since the last check. None are collected while the question is open. */
  let places: Coordinates[] | undefined = []
  /** Where the driver stood when he was asked whether he is waiting. */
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

  /** How many metres the driver may move and still count as standing. */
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
    // A single position tells nothing. The next check comes once the driver moves, or starts or stops the timer.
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
    /** To be called with each position while the rider is on board. */
    collect(fix: LocationFix): void {
      // Under a roof the positions of a phone that lies still jump about.
      if (isVague(fix)) return
      // The driver has moved on: a "Yes" would now charge the rider for waiting in a moving car.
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

    /** The driver has just started or stopped the timer. */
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
