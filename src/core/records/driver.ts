import type { Id } from '#/base/ids'

/** The driver as the server knows him. An empty record when nobody is signed in. */
export type UserRecord = {
  id?: Id
  company_id?: Id
  first_name?: string
  last_name?: string
  full_name?: string
  email?: string
  dial_code?: string
  phone_number?: string
  /** Address of the profile photo. */
  image?: string
  operator_id?: Id
  /** When the account was made. */
  created_date?: string
  /** With it the support chat finds the driver's earlier conversation. */
  chat_id?: string
}

/** A service that the driver may work. */
export type DriverService = {
  /** A trip type. */
  service_type_id: number
  primary_vehicle_type_id?: Id
  /** Ids of vehicle types, separated by commas. */
  active_vehicle_type_id?: string
}
