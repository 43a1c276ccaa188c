import type { ReactNode } from 'react'
import { type ImageSourcePropType, StyleSheet } from 'react-native'
import { useSelector } from 'react-redux'
import { type Id, isSameId } from '#/base/ids'
import { COMMON_USER_TYPE_DRIVER, STATUS_ARRIVED } from '#/config/codes/Constants'
import { Images } from '#/config/look/Images'
import type { JobNewsName } from '#/core/liveEvents'
import { type State, store } from '#/core/store/store'
import { concernsJob, type JobEvent } from '#/jobs/concernsJob'
import type { JobControl } from '#/jobs/OnTrip/createJobControl'
import { sendMessageOverMqtt } from '#/live/channel/peerMessages'
import { isStranger } from '#/live/events/isStranger'
import { noteAnswer } from '#/live/inHand/heldJobs'
import { type StringKey, Strings } from '#/strings/Strings'
import { MapButton } from '#/ui/buttons/MapButton'
import { ChangeVehicleTypeRequestView } from '#/ui/ChangeVehicleTypeRequestView'
import { BottomAlertDialog } from '#/ui/dialogs/BottomAlertDialog'
import { rememberAsker } from '#/ui/dialogs/createLayer'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showFailureToast, showToast } from '#/ui/dialogs/toasts'
import type { RideScreen } from './rideState'

/** Something of a booking that the driver can propose to change at the pickup. */
export type Change = {
  /** The company's module that allows it. */
  flag: 'change_vehicle_type_on_ride' | 'change_luggage_on_ride'
  /** The key of the trip slice that names the trip for which it is offered no more. */
  mark: 'vehicleTypeChangedTripId' | 'luggageChangedTripId'
  icon: ImageSourcePropType
  texts: Record<'button' | 'waiting' | 'label' | 'agreed' | 'declined', StringKey>
}

export type ProposalKind = Change & {
  /** The events of the rider's answers. By the second one the driver withdraws, too. */
  agreed: JobNewsName
  declined: JobNewsName
  /** It stays on offer when the driver has withdrawn it. */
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

/** What every proposal tells the server. */
type Proposed = { _path: Id; user_id: Id; user_type: string; est_fare: number }

type Send = (fields: Proposed, onSuccess: () => void, onError: typeof showFailureToast) => void

/** Milliseconds. */
const BEFORE_SHEET = 1000

/** A failure callback for the calls that lead to a proposal, all of which run under one spinner. */
export const giveUp: typeof showFailureToast = (...failure) => {
  ProgressDialog.hide()
  showFailureToast(...failure)
}

/** Carries a change of the booking to the rider, and waits for his answer. */
export function createProposal(kind: ProposalKind, { read }: RideScreen, job: () => JobControl) {
  const { texts } = kind
  let isStopped = false
  /** The proposal that the rider has not answered yet. */
  let unanswered: object | undefined
  let closeWaiting = () => {}

  const isDue = () => !isStopped && job().isRunning() && Number(read().trip.trip_status) === STATUS_ARRIVED
  const endOffer = () => noteAnswer(kind.mark, job().id)

  function withdraw(): void {
    const { id = '', user_id } = read().trip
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

  const onAnswer = (answer: 'agreed' | 'declined') => (event: JobEvent | undefined) => {
    if (!job().isRunning() || !concernsJob(event, job().id) || isStranger(event?.from_id, read().trip)) return
    unanswered = undefined
    closeWaiting()
    showToast(Strings[texts[answer]])
    endOffer()
    if (answer === 'agreed') job().reload()
  }

  return {
    listeners: { [kind.agreed]: onAnswer('agreed'), [kind.declined]: onAnswer('declined') },

    /** Ends the spinner, and opens a sheet on which the driver chooses, unless the trip has moved on meanwhile. */
    choose(sheet: ReactNode): void {
      ProgressDialog.hide()
      if (isDue()) BottomAlertDialog.show({ cancelable: true, extraView: sheet })
    },

    /** `title` is the new value as the driver reads it. */
    propose(title: string | number, fare: number, send: Send): void {
      if (!isDue()) return
      const proposal = {}
      const forJob = rememberAsker()
      const showWhileUnanswered = () => {
        if (unanswered === proposal && isDue()) showWaiting(title, fare)
      }
      unanswered = proposal
      ProgressDialog.show()
      const user_id = store.getState().session.user?.id ?? ''
      send(
        { _path: job().id ?? '', user_id, user_type: COMMON_USER_TYPE_DRIVER, est_fare: fare },
        () => {
          ProgressDialog.hide()
          // The sheet cannot be closed, and its one button would withdraw a change that is agreed.
          setTimeout(forJob, BEFORE_SHEET, showWhileUnanswered)
        },
        giveUp,
      )
    },

    stop(): void {
      isStopped = true
    },
  }
}

export type Proposal = ReturnType<typeof createProposal>

/** Offers a change over the map, where the company allows it and the rider has not been asked yet. */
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
