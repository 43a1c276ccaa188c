/*
 * Loads the driver's saved places and changes them through the server. Adding and editing both go
 * through the place picker. After a change the list is not patched here but loaded again, so what
 * is shown comes from the server.
 */
import { LOC_TYPE_OTHER } from '#/config/codes/Constants'
import { NavigationService } from '#/core/navigation/NavigationService'
import type { SavedPlace } from '#/core/navigation/params/home'
import { store } from '#/core/store/store'
import { DashboardApi } from '#/net/clients/DashboardApi'
import { showToast } from '#/ui/dialogs/toasts'
import { type Load, useLoaded } from '#/ui/screen/useLoaded'

const driverId = () => store.getState().session.user?.id ?? ''

/**
 * A slot with id -1 is empty, one with '12' is saved. An id that is no number gives NaN, which is
 * not below zero, so it counts as saved.
 */
export const isEmptySlot = ({ id }: SavedPlace): boolean => Number(id) < 0

const loadPlaces: Load<SavedPlace[]> = (onSuccess, onError) =>
  DashboardApi.getFavLocations(driverId(), ({ location }) => onSuccess(location), onError)

export function useSavedPlaces(onSelect: ((place: SavedPlace) => void) | undefined) {
  const places = useLoaded(loadPlaces)

  /** Lets the driver choose a place. It replaces `entry`, or is added as a new one. */
  function choose(entry?: SavedPlace, selectionMode = true): void {
    // Always opens a new picker: the one beneath this screen still has to return a place to the screen that opened it.
    NavigationService.push('SelectLocation', {
      selectionMode,
      onSelect({ address, region: { latitude, longitude } }) {
        // The picker may return a position without an address. Then nothing is sent and the list
        // stays as it is.
        if (!address) return showToast('Address not found')
        const place = { type: LOC_TYPE_OTHER, location: address, latitude, longitude }
        // The id of an empty slot names no saved place to update, so filling one adds a place.
        if (entry && !isEmptySlot(entry))
          DashboardApi.updateFavLocation(
            { _path: driverId(), location_id: String(entry.id), ...place },
            places.reload,
          )
        else DashboardApi.addFavLocation({ user_id: String(driverId()), ...place }, places.reload)
      },
    })
  }

  return {
    places,
    // Wrapped, so that an argument from the button cannot be taken for `entry`.
    onAdd: () => choose(),
    onEdit: (entry: SavedPlace) => choose(entry),
    onDelete: ({ id }: SavedPlace) =>
      DashboardApi.deleteFavLocation({ _path: driverId(), location_id: String(id) }, places.reload),

    onPress(entry: SavedPlace): void {
      if (isEmptySlot(entry)) choose(entry, false)
      else if (onSelect) {
        // Goes back first, so that a screen opened by `onSelect` is not the one that gets closed.
        NavigationService.goBack()
        onSelect(entry)
      }
    },
  }
}
