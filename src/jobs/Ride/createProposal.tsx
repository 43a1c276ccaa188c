import type { ReactNode } from 'react'
import { type ImageSourcePropType, StyleSheet } from 'react-native'
import { useSelector } from 'react-redux'
import { type Id, isSameId } from '#/base/ids'
import { COMMON_USER_TYPE_DRIVER, STATUS_ARRIVED, TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import { Images } from '#/config/look/Images'
import type { JobNewsName } from '#/core/liveEvents'
import { rememberAsker } from '#/core/navigation/asker'
import type { TripRecord } from '#/core/records/taxi'
import { type State, store } from '#/core/store/store'
import { concernsJob, type JobEvent } from '#/jobs/concernsJob'
import type { JobControl } from '#/jobs/OnTrip/createJobControl'
import { liveState } from '#/live/channel/liveState'
import { sendMessageOverMqtt } from '#/live/channel/peerMessages'
import { isStranger } from '#/live/events/isStranger'
import { noteAnswer } from '#/live/inHand/heldJobs'
import { steadyTime } from '#/platform/phoneClock'
import { type StringKey, Strings } from '#/strings/Strings'
import { MapButton } from '#/ui/buttons/MapButton'
import { ChangeVehicleTypeRequestView } from '#/ui/ChangeVehicleTypeRequestView'
import { BottomAlertDialog } from '#/ui/dialogs/BottomAlertDialog'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showFailureToast, showToast } from '#/ui/dialogs/toasts'
import type { RideScreen } from './rideState'

/** Something of a booking that the driver can propose to change at the pickup. */
export type Change = {
  /** The company's module that allows it. */
  flag: 'change_vehicle_type_on_ride' | 'change_luggage_on_ride'
  /** The field of the trip slice that names the trip for which the change is no longer offered. */
  mark: 'vehicleTypeChangedTripId' | 'luggageChangedTripId'
  icon: ImageSourcePropType
  texts: Record<'button' | 'waiting' | 'label' | 'agreed' | 'declined', StringKey>
}

export type ProposalKind = Change & {
  /** The events that bring the rider's answer. With `declined` the driver withdraws his question, too. */
  agreed: JobNewsName
  declined: JobNewsName
  /** Whether the change is still offered after the driver has withdrawn his question. */
  outlivesWithdrawal?: boolean
}

export const vehicleTypeChange: Change = {
  flag: 'change_vehicle_type_on_ride',
  mark: 'vehicleTypeChangedTripId',
  icon: Images.ic_SwitchVehicleType,
  texts: {
    button: 'select_vehicle_type',
    waiting: 'vehicleTypeChangeRequestMsg',
    label: 'newVehicleType',
    agreed: 'vehicleTypeChanged',
    declined: 'vehicleTypeChangeRequestCancelledMsg',
  },
}

/** What the driver wants to change of the trip: one of the two. */
type Wish = Pick<TripRecord, 'vehicle_type_id' | 'trip_luggage'>

/** What every proposal tells the server. */
type Proposed = { _path: Id; user_id: Id; user_type: string; est_fare: number }

type Send = (fields: Proposed, onSuccess: () => void, onError: typeof showFailureToast) => void

/** Milliseconds. */
const BEFORE_SHEET = 1000
const BETWEEN_LOOKS = 4000

/** The error callback of the calls that lead to a proposal. They all run under one spinner, which ends here. */
export const giveUp: typeof showFailureToast = (...failure) => {
  ProgressDialog.hide()
  showFailureToast(...failure)
}

/** Asks the rider to agree to a change of the booking, and waits for his answer. */
export function createProposal(kind: ProposalKind, { read }: RideScreen, job: () => JobControl) {
  const { texts } = kind
  let isStopped = false
  /** The change that the rider has yet to answer. Nothing if he need not answer any more. */
  let unanswered: Wish | undefined
  /** The `steadyTime` at which the driver asked for that change. */
  let askedAt = 0
  let looks: ReturnType<typeof setInterval> | undefined
  let closeWaiting = () => {}

  const isDue = () => !isStopped && job().isRunning() && Number(read().trip.trip_status) === STATUS_ARRIVED
  const endOffer = () => noteAnswer(kind.mark, job().id)

  function settle(): void {
    unanswered = undefined
    clearInterval(looks)
  }

  function withdraw(): void {
    const { id = '', user_id } = read().trip
    settle()
    closeWaiting()
    if (!kind.outlivesWithdrawal) endOffer()
    sendMessageOverMqtt(kind.declined, id, user_id ?? '', {})
  }

  function showWaiting(title: string | number, fare: number): void {
    closeWaiting = BottomAlertDialog.show({
      cancelable: false,
      extraView: (
        <ChangeVehicleTypeRequestView
          message={Strings[texts.waiting]}
          titleLabel={Strings[texts.label]}
          title={title}
          fare={fare}
          onCancelRequestClicked={withdraw}
        />
      ),
    })
  }

  function take(answer: 'agreed' | 'declined'): void {
    settle()
    closeWaiting()
    showToast(Strings[texts[answer]])
    endOffer()
  }

  /**
   * Whether a "no" may answer an earlier question. While the live link was down, the "no" has waited at the broker, and
   * the driver may have withdrawn that question since.
   */
  const isForEarlierQuestion = () =>
    liveState.lostAt !== undefined && (!unanswered || askedAt > liveState.lostAt)

  const onAnswer = (answer: 'agreed' | 'declined') => (event: JobEvent | undefined) => {
    if (
      !job().isRunning() ||
      !concernsJob(event, job().id, TRIP_TYPE_NORMAL) ||
      isStranger(event?.from_id, read().trip)
    )
      return
    if (answer === 'declined' && isForEarlierQuestion()) return
    take(answer)
    if (answer === 'agreed') job().reload()
  }

  return {
    listeners: { [kind.agreed]: onAnswer('agreed'), [kind.declined]: onAnswer('declined') },

    /** To be called when the trip has been read. If it is as the driver has proposed, the rider has agreed. */
    look(trip: TripRecord): void {
      const { vehicle_type_id, trip_luggage } = unanswered ?? {}
      const isAgreed =
        isSameId(trip.vehicle_type_id, vehicle_type_id) || isSameId(trip.trip_luggage, trip_luggage)
      if (isAgreed) take('agreed')
    },

    /** Ends the spinner, and opens a sheet on which the driver chooses, unless the trip has moved on meanwhile. */
    choose(sheet: ReactNode): void {
      ProgressDialog.hide()
      if (isDue()) BottomAlertDialog.show({ cancelable: true, extraView: sheet })
    },

    /** `title` is the new value as the driver reads it. */
    propose(wish: Wish, title: string | number, fare: number, send: Send): void {
      if (!isDue()) return
      const forJob = rememberAsker()
      const showWhileUnanswered = () => {
        if (unanswered === wish && isDue()) showWaiting(title, fare)
      }
      settle()
      unanswered = wish
      askedAt = steadyTime()
      ProgressDialog.show()
      const user_id = store.getState().session.user?.id ?? ''
      send(
        { _path: job().id ?? '', user_id, user_type: COMMON_USER_TYPE_DRIVER, est_fare: fare },
        () => {
          ProgressDialog.hide()
          if (unanswered !== wish) return
          looks = setInterval(() => (isDue() ? job().reload() : settle()), BETWEEN_LOOKS)
          // Shown only if the rider has not answered after a moment. The driver cannot close this sheet, and its one
          // button would withdraw a change to which the rider has agreed.
          setTimeout(forJob, BEFORE_SHEET, showWhileUnanswered)
        },
        giveUp,
      )
    },

    stop(): void {
      isStopped = true
      settle()
    },
  }
}

export type Proposal = ReturnType<typeof createProposal>

/** The button over the map for a change, if the company allows it and it is still open for this trip. */
export function ChangeButton({ change, onPress }: { change: Change; onPress: () => void }) {
  const isOffered = useSelector(
    ({ session, trip }: State) =>
      session.company_config?.module_config[change.flag] === 'Y' &&
      !isSameId(trip[change.mark], trip.trip?.id),
  )
  if (!isOffered) return null
  return (
    <MapButton
      label={Strings[change.texts.button]}
      icon={change.icon}
      style={styles.button}
      onPress={onPress}
    />
  )
}

const styles = StyleSheet.create({ button: { position: 'relative' } })
