import type { ImageSourcePropType } from 'react-native'
import type { Coordinates } from '#/base/geo'
import type { Id } from '#/base/ids'
import type { Numeric } from '#/config/codes/TripPricing'

export type SavedPlace = {
  /** A negative one marks a slot that is still empty. */
  id: Id
  /** Home, work, other or pickup. */
  type: number
  address: string
  latitude: Numeric
  longitude: Numeric
  name: string
  icon: ImageSourcePropType
}

/** A place that the driver has chosen. A pin that was set without a connection has an empty address. */
export type PickedPlace = { region: Coordinates; address: string } & Partial<
  Pick<SavedPlace, 'type' | 'name' | 'icon'>
>

/** Who gets in on the street. Without `user_id` the platform does not know him yet. */
export type StreetPassenger = { user_id?: Id; dial_code: string; phone_number: string; name?: string }

export type StreetVehicleType = { vehicle_type_id: Id; title: string }

export type HomeParams = {
  /** The map of the online home by itself. */
  TaxiHome: undefined
  ScanQrToken: undefined
  EnterTokanPopup: undefined
  SwitchServiceType: undefined
  SelectServiceType: { service_type_id: string }
  Queue: undefined
  SetDestination: undefined
  /** With `selectionMode` the saved places are not offered. */
  SelectLocation:
    | { onSelect?: (place: PickedPlace) => void; selectionMode?: boolean; bgColor?: string }
    | undefined
  SavedPlacesList: { onSelect?: (place: SavedPlace) => void; bgColor?: string } | undefined
  /** The pickup is wherever the driver is when he starts, whatever `location` says. */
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
