/*
 * Lays out a delivery under way: the job, route and figures come from state, the status picks the
 * heading, the next step and the pieces shown, and presses go out through control. It holds no
 * state of its own. The main button only hands the next status to control.onUpdateStatus; the
 * screen moves on when its caller passes a new status.
 */
import type { ReactNode } from 'react'
import { ABOARD, STATUS_ARRIVED, STATUS_COMPLETED, STATUS_IN_PROGRESS } from '#/config/codes/Constants'
import type { DeliveryRecord } from '#/core/records/delivery'
import { BackButton } from '#/jobs/OnTrip/BackButton'
import type { JobControl } from '#/jobs/OnTrip/createJobControl'
import { JobMap } from '#/jobs/OnTrip/JobMap'
import type { JobState } from '#/jobs/OnTrip/jobState'
import { StatusButton, type Steps, USUAL_STEPS } from '#/jobs/OnTrip/StatusButton'
import { UnderWayButtons } from '#/jobs/OnTrip/UnderWayButtons'
import { WaitCounter } from '#/jobs/OnTrip/WaitCounter'
import { WaitingJobs } from '#/jobs/OnTrip/WaitingJobs'
import { WayFrame } from '#/jobs/OnTrip/WayFrame'
import { Strings } from '#/strings/Strings'
import {
  DeliveryDetails,
  DeliverySummary,
  isBeforePickup,
  PartyRow,
  type PickupTexts,
} from './DeliveryPieces'
import { headingOf, placesOf } from './deliveryJob'

type Props = {
  control: JobControl
  state: JobState<DeliveryRecord>
  /**
   * Given apart from state.trip; the heading, the step and the visible buttons all follow this
   * value.
   */
  status: number
  /** The service's own steps, in addition to the usual ones. */
  steps: Steps
  /**
   * Read only before the pickup: waiting once the driver has arrived, onTheWay until then.
   */
  texts: PickupTexts
  disableButton?: boolean
  /** The colour of the header, if it is not the usual one. */
  color?: string
  /** Given only while the driver may put the job aside. */
  onBack?: () => void
  /** Further buttons in the details. */
  actions?: ReactNode
  /** The service's own rows in the details. */
  children: ReactNode
}

/** The on-trip screen of a delivery. */
export function DeliveryOnTripView({
  control,
  state,
  status,
  steps,
  texts,
  disableButton,
  color,
  onBack,
  ...details
}: Props) {
  const { trip: job, path, distance, time, showProgress } = state
  const { title, place } = headingOf(job, status)
  // A step of the service replaces the usual one for the same status. If neither list has one, the
  // button gets no title and a press does nothing.
  const step = steps[status] ?? USUAL_STEPS[status]

  // The back button takes the place of the waiting jobs, so the two never show together. The
  // buttons for a job under way need a status in ABOARD, and SOS among them needs the one in
  // progress; the wait counter shows on arrival only. In DeliveryDetails the spread comes first,
  // so that job, status and onCancelTrip cannot be overridden by it.
  return (
    <WayFrame
      title={title}
      address={place.address}
      onNavigation={control.onNavigation}
      color={color}
      map={<JobMap {...placesOf(job)} path={path} onRef={control.onMapRef} />}
      buttons={
        <>
          {onBack ? <BackButton onPress={onBack} /> : <WaitingJobs />}
          {ABOARD.includes(status) && (
            <UnderWayButtons control={control} hasSos={status === STATUS_IN_PROGRESS} />
          )}
        </>
      }
      duration={isBeforePickup(status) ? 700 : 500}
      summary={<DeliverySummary job={job} status={status} texts={texts} distance={distance} time={time} />}
      counter={status === STATUS_ARRIVED && <WaitCounter readSeconds={control.secondsAtPickup} />}
      customer={<PartyRow job={job} status={status} />}
      details={<DeliveryDetails {...details} job={job} status={status} onCancelTrip={control.onCancelTrip} />}
    >
      <StatusButton
        title={step && Strings[step.title]}
        isLast={step?.next === STATUS_COMPLETED}
        disabled={!!disableButton}
        showProgress={showProgress}
        onPress={() => step && control.onUpdateStatus(step.next)}
      />
    </WayFrame>
  )
}
