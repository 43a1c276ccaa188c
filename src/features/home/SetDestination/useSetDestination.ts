import { useEffect, useEffectEvent, useState } from 'react'
import { Keyboard } from 'react-native'
import { type Coordinates, placeOf } from '#/base/geo'
import { TRIP_TYPE_NORMAL } from '#/config/codes/Constants'
import type { Numeric } from '#/config/codes/TripPricing'
import { keepAsker } from '#/core/navigation/asker'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { SetDestinationRecord } from '#/core/store/SessionRecord'
import { setSessionField, store } from '#/core/store/store'
import { usePlaceSearch } from '#/features/home/places/usePlaceSearch'
import { getLatestLocation, type PlaceSuggestion } from '#/live/location/LocationService'
import { inform } from '#/ui/dialogs/confirm'
import { ProgressDialog } from '#/ui/dialogs/ProgressDialog'
import { showErrorToast } from '#/ui/dialogs/toasts'
import { type Turns, useTurns } from '#/ui/turns'
import { setDestinationApi } from './setDestinationApi'

/**
 * In milliseconds: how long the screen stays open after the server has accepted the place, and how long it waits for
 * the keyboard to close.
 */
const AFTER_SET = 800
const AFTER_TYPING = 200

type Chosen = Coordinates & { location: string }
type Known = { destination?: SetDestinationRecord; here?: Coordinates; remaining?: Numeric }

async function locateDriver(): Promise<Coordinates | undefined> {
  const known = store.getState().session.current_location?.region
  if (known) return known
  const position = await getLatestLocation().catch(() => undefined)
  const region = placeOf(position?.latitude, position?.longitude)
  if (region) store.dispatch(setSessionField('current_location', { region }))
  return region
}

async function checkRemainingDestination(
  turns: Turns,
  onKnown: (known: Known) => void,
  isAgain = false,
): Promise<void> {
  const here = await keepAsker(locateDriver())
  if (!here) return
  const turn = turns.next(() => checkRemainingDestination(turns, onKnown, true))
  // On a repeated call the driver may already be typing, so no spinner is shown.
  if (!isAgain) ProgressDialog.show()
  setDestinationApi.checkDestinationRemain(
    store.getState().session.user?.id ?? '',
    reply => {
      ProgressDialog.hide()
      if (!turn.isLatest()) return
      const { destination, remaining } = reply ?? {}
      const position = placeOf(destination?.latitude, destination?.longitude)
      onKnown({ destination: position && { ...destination, ...position }, here, remaining })
    },
    () => {
      ProgressDialog.hide()
      turn.hasFailed()
    },
  )
}

function tellOfLimit(): void {
  inform({
    title: 'Limit Exceed',
    message: 'Your daily limit for set destination is exceeded',
  })
}

/** Sends the destination, and keeps it in the session once the server has accepted it. */
function setDestination(place: Chosen, onSet: () => void, onFailed: (message: string) => void): void {
  setDestinationApi.setDestination(
    { driver_id: store.getState().session.user?.id, ...place, service_type: TRIP_TYPE_NORMAL },
    reply => {
      if (!reply) return onFailed('')
      const { id, date, created_date } = reply
      store.dispatch(setSessionField('set_destination', { ...place, id, date, created_date }))
      onSet()
    },
    onFailed,
  )
}

export function useSetDestination(route: { key: string }) {
  const [known, setKnown] = useState<Known>({})
  const [chosen, setChosen] = useState<Chosen>()
  const [isMapShown, setIsMapShown] = useState(true)
  const [isSending, setIsSending] = useState(false)
  const destination = chosen ?? known.destination
  const centre = destination ?? known.here
  const search = usePlaceSearch(() => centre)
  const turns = useTurns()

  const onKnown = useEffectEvent((answer: Known) => {
    setKnown(answer)
    if (answer.destination?.location && !search.text) search.setText(answer.destination.location)
  })
  useEffect(() => {
    checkRemainingDestination(turns, answer => onKnown(answer))
  }, [turns])

  function send(place: Chosen): void {
    // The button is blocked while the reply is on its way: a second press would use up another of the day's
    // destinations.
    setIsSending(true)
    setDestination(
      place,
      () => setTimeout(() => NavigationService.close(route), AFTER_SET),
      message => {
        setIsSending(false)
        showErrorToast(message)
      },
    )
  }

  return {
    search,
    destination,
    centre,
    isMapShown,
    isSending,
    isChosen: !!chosen,
    remaining: known.remaining ?? 0,
    kilometres:
      Number(store.getState().session.company_config?.set_destination_config.set_destination_radius) || 0,
    hideMap: () => setIsMapShown(false),

    /**
     * Also hides the map: if the field has kept the focus, `onFocus` is not called again, and the places found would
     * stay behind the map.
     */
    onChangeText(typed: string): void {
      setIsMapShown(false)
      search.onChangeText(typed)
    },

    confirmSetDestination(): void {
      if (Number(known.remaining) <= 0) tellOfLimit()
      else if (chosen) send(chosen)
    },

    choose(place: PlaceSuggestion): void {
      Keyboard.dismiss()
      search.pick(place, position => {
        setChosen({ ...position, location: place.full_text })
        search.setText(place.full_text)
        search.clear()
        setIsMapShown(true)
      })
    },

    goBack(): void {
      if (isMapShown) NavigationService.close(route)
      else setTimeout(() => NavigationService.close(route), AFTER_TYPING)
    },
  }
}
