import type { ReactNode } from 'react'
import type { Degrees } from '#/base/geo'
import { STATUS_ACCEPTED, STATUS_ARRIVING, STATUS_IN_PROGRESS } from '#/config/codes/Constants'
import { BackButton } from '#/jobs/OnTrip/BackButton'
import { JobMap } from '#/jobs/OnTrip/JobMap'
import { StatusButton } from '#/jobs/OnTrip/StatusButton'
import { WayFrame } from '#/jobs/OnTrip/WayFrame'
import { goBackOrToWork } from '#/live/inHand/workScreens'
import { Strings } from '#/strings/Strings'
import { backHeader } from '#/ui/screen/backHeader'
import { LoadFailed } from '#/ui/screen/LoadFailed'
import { MainContainer } from '#/ui/screen/MainContainer'
import { countdownText, useSecondsUntil } from './countdown'
import type { Upcoming } from './useUpcoming'

type Place = { latitude?: Degrees; longitude?: Degrees; address?: string }

/** The texts of the start button, as in "Let's Pick up in 00:01:15 mins". */
export type StartWords = { pick: string; in: string; mins: string }

type Props = {
  upcoming: Upcoming
  pickup: Place
  dropoff: Place
  /** False for a trip whose places nobody has named. Then there is no button for a navigation application. */
  isNavigable?: boolean
  /** What stands on the strip of the panel. */
  summary: ReactNode
  /** A clock that floats over the lower edge of the map. */
  counter?: ReactNode
  /** The customer's row. */
  customer: ReactNode
  details: ReactNode
  canBeSwiped?: boolean
  words?: StartWords
}

function StartButton({
  upcoming: { status, startsAt, job, onUpdateStatus },
  canBeSwiped,
  words = { pick: Strings.let_s_pick, in: Strings.in, mins: Strings.mins },
}: Pick<Props, 'upcoming' | 'canBeSwiped' | 'words'>) {
  const isToStart = status === STATUS_ACCEPTED || status === STATUS_ARRIVING
  const timer = useSecondsUntil(isToStart ? startsAt : 0)
  const start = timer > 0 ? `${words.pick} ${countdownText(timer, words)}` : words.pick
  return (
    <StatusButton
      canBeSwiped={canBeSwiped}
      title={isToStart || !job ? start : Strings.btnContinue}
      isLast={false}
      disabled={!job || timer > 0}
      showProgress={false}
      onPress={onUpdateStatus}
    />
  )
}

/** The screen of a booked job before its start: the way, the customer, and a start button that waits for the time. */
export function UpcomingView({
  pickup,
  dropoff,
  isNavigable = true,
  summary,
  counter,
  customer,
  details,
  ...start
}: Props) {
  const { upcoming } = start
  const isUnderWay = upcoming.status === STATUS_IN_PROGRESS

  if (upcoming.hasFailed && !upcoming.job)
    return (
      <MainContainer header={backHeader(Strings.pickupTitle, goBackOrToWork)}>
        <LoadFailed onRetry={upcoming.onRetry} />
      </MainContainer>
    )

  return (
    <WayFrame
      title={isUnderWay ? Strings.DropoffTitle : Strings.pickupTitle}
      address={(isUnderWay ? dropoff : pickup).address ?? ''}
      onNavigation={upcoming.job && isNavigable ? upcoming.onNavigation : undefined}
      map={<JobMap pickup={pickup} dropoff={dropoff} path={upcoming.path} onRef={upcoming.onMapRef} />}
      buttons={<BackButton onPress={upcoming.onBack} />}
      duration={isUnderWay ? 500 : 700}
      summary={summary}
      counter={counter}
      customer={customer}
      details={details}
    >
      <StartButton {...start} />
    </WayFrame>
  )
}
