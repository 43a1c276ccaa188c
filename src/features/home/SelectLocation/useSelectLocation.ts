import { useFocusEffect } from '@react-navigation/native'
import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react'
import type { TextInput } from 'react-native'
import type { Coordinates } from '#/base/geo'
import { handleAndroidBackButton } from '#/core/navigation/AndroidBackButton'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { PickedPlace, SavedPlace } from '#/core/navigation/params/home'
import type { RouteParams } from '#/core/navigation/RouteParams'
import { store } from '#/core/store/store'
import { usePlaceSearch } from '#/features/home/places/usePlaceSearch'
import { isEmptySlot } from '#/features/home/SavedPlacesList/useSavedPlaces'
import { getAddressFromLatLng, type PlaceSuggestion } from '#/live/location/LocationService'
import { DashboardApi } from '#/net/clients/DashboardApi'
import { createTurns } from '#/ui/turns'

export type SelectLocationRoute = { key: string; params?: RouteParams['SelectLocation'] }

const driversPlace = () => store.getState().session.current_location?.region

export function useSelectLocation(route: SelectLocationRoute) {
  const { onSelect, selectionMode = false } = route.params ?? {}
  const search = usePlaceSearch(driversPlace)
  const fieldRef = useRef<TextInput>(null)
  const [savedPlaces, setSavedPlaces] = useState<SavedPlace[]>([])
  const [turns] = useState(createTurns)
  /** Where the map opens. `undefined` as long as the lists are shown instead. */
  const [pinMap, setPinMap] = useState<Partial<Coordinates>>()
  /** The place under the pin, once the map has stopped and the address is known. */
  const [pinned, setPinned] = useState<PickedPlace>()
  const pinMoves = useRef(0)
  /**
   * False once the driver has left the map. The map may still report that it has stopped, and then its address must not
   * fill the search field.
   */
  const isPinning = useRef(false)

  // Loaded again each time the driver comes back, because he may have changed his places in their own list.
  useFocusEffect(
    useCallback(() => {
      if (selectionMode) return
      const end = turns.open()
      function load(): void {
        const turn = turns.next(load)
        DashboardApi.getFavLocations(
          store.getState().session.user?.id ?? '',
          // An empty slot has no place to choose.
          ({ location }) => turn.isLatest() && setSavedPlaces(location.filter(place => !isEmptySlot(place))),
          turn.hasFailed,
        )
      }
      load()
      return end
    }, [selectionMode, turns]),
  )

  function onPinMoved(): void {
    pinMoves.current++
    setPinned(undefined)
  }

  function leavePinMode(): void {
    onPinMoved()
    isPinning.current = false
    setPinMap(undefined)
  }

  function goBack(): void {
    if (pinMap) {
      search.setText('')
      leavePinMode()
    } else NavigationService.close(route)
  }

  const onBackKey = useEffectEvent(() => {
    // While another screen lies above this one, the back button is meant for that one.
    if (NavigationService.getRoute()?.key !== route.key) return false
    goBack()
    return true
  })
  useEffect(() => handleAndroidBackButton(() => onBackKey()), [])

  function handOver(place: PickedPlace): void {
    onSelect?.(place)
    NavigationService.close(route)
  }

  function pickSavedPlace({ latitude, longitude, address, type, name, icon }: SavedPlace): void {
    NavigationService.close(route)
    onSelect?.({
      region: { latitude: Number(latitude), longitude: Number(longitude) },
      address,
      type,
      name,
      icon,
    })
  }

  return {
    search,
    fieldRef,
    savedPlaces,
    pinMap,
    goBack,
    leavePinMode,
    onPinMoved,
    pickSavedPlace,
    openSavedPlaces: selectionMode
      ? undefined
      : () => NavigationService.push('SavedPlacesList', { onSelect: pickSavedPlace }),
    confirmPin: pinned && (() => handOver(pinned)),

    pickSuggestion: (place: PlaceSuggestion) =>
      search.pick(place, region => handOver({ region, address: place.full_text, name: place.primary_text })),

    enterPinMode(): void {
      fieldRef.current?.blur()
      search.clear()
      const { latitude, longitude } = driversPlace() ?? {}
      isPinning.current = true
      setPinMap({ latitude, longitude })
    },

    async onPinRested(region: Coordinates): Promise<void> {
      if (!isPinning.current) return
      const move = ++pinMoves.current
      const address = await getAddressFromLatLng(region)
      if (move !== pinMoves.current) return
      search.setText(address)
      setPinned({ region, address })
    },
  }
}
