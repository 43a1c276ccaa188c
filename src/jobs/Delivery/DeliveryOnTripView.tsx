import type { ReactNode } from 'react'
import { STATUS_ARRIVED, STATUS_COMPLETED, STATUS_IN_PROGRESS } from '#/config/codes/Constants'
import type { DeliveryRecord } from '#/core/records/delivery'
import { BackButton } from '#/jobs/OnTrip/BackButton'
import type { JobControl } from '#/jobs/OnTrip/createJobControl'
import { JobMap } from '#/jobs/OnTrip/JobMap'
import type { JobState } from '#/jobs/OnTrip/jobState'
import { StatusButton, type Steps, USUAL_STEPS } from '#/jobs/OnTrip/StatusButton'
import { UnderWayButtons } from '#/jobs/OnTrip/UnderWayButtons'
import { WaitCounter } from '#/jobs/OnTrip/WaitCounter'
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
  status: number
  /** Those beside the arrival and the delivery. */
  steps: Steps
  texts: PickupTexts
  disableButton?: boolean
  /** Of the header, where it is not that of all jobs. */
  color?: string
  /** Only while the driver may put the job aside. */
  onBack?: () => void
  /** What else the driver can do, in the details. */
  actions?: ReactNode
  /** The service's rows of facts, in the details. */
  children: ReactNode
}

/** A delivery from its acceptance to its end. */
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
  const step = steps[status] ?? USUAL_STEPS[status]
  const isUnderWay = status === STATUS_IN_PROGRESS

  return (
    <WayFrame
      title={title}
      address={place.address}
      onNavigation={control.onNavigation}
      color={color}
      map={<JobMap {...placesOf(job)} path={path} onRef={control.onMapRef} />}
      buttons={
        <>
          {onBack && <BackButton onPress={onBack} />}
          {isUnderWay && <UnderWayButtons control={control} />}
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
