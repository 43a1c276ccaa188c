import type { ImageSourcePropType } from 'react-native'
import type { Coordinates } from '#/base/geo'
import type { Id } from '#/base/ids'
import type { Numeric } from '#/config/codes/TripPricing'

export type SavedPlace = {
  /** Negative if the driver has not set this place yet. */
  id: Id
  /** One of the codes `LOC_TYPE_…`. */
  type: number
  address: string
  latitude: Numeric
  longitude: Numeric
  name: string
  icon: ImageSourcePropType
}

/** A place that the driver has chosen. The address is empty if he set a pin on the map without a connection. */
export type PickedPlace = { region: Coordinates; address: string } & Partial<
  Pick<SavedPlace, 'type' | 'name' | 'icon'>
>

/** A passenger whom the driver picks up on the street. Without `user_id` he has no account with the platform yet. */
export type StreetPassenger = { user_id?: Id; dial_code: string; phone_number: string; name?: string }

export type StreetVehicleType = { vehicle_type_id: Id; title: string }

export type HomeParams = {
  /** The map of the online home, as a screen of its own. */
  TaxiHome: undefined
  ScanQrToken: undefined
  EnterTokanPopup: undefined
  SwitchServiceType: undefined
  SelectServiceType: { service_type_id: string }
  Queue: undefined
  SetDestination: undefined
  /** With `selectionMode` the screen does not offer the saved places. */
  SelectLocation:
    | { onSelect?: (place: PickedPlace) => void; selectionMode?: boolean; bgColor?: string }
    | undefined
  SavedPlacesList: { onSelect?: (place: SavedPlace) => void; bgColor?: string } | undefined
  /** `location` has no effect: the pickup is where the driver is when he starts the trip. */
  StreetPickupTrip: { location?: Coordinates; type?: number; userData?: StreetPassenger } | undefined
  StreetPickUpInfo: {
    location: Coordinates
    /** 1 starts the trip after the details, 2 goes on to its estimate. */
    type: 1 | 2
    vehicleTypeList?: StreetVehicleType[]
    selectedVehicleTypeId?: Id
    selectedVehicleTitle?: string
  }
}
