import type { Id } from '#/base/ids'

/** The driver's data on the server. An empty record if nobody has signed in or begun to register. */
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
  /** The time at which the account was created. */
  created_date?: string
  /** The id by which the support chat finds the driver's earlier conversation. */
  chat_id?: string
}

/** A service that the driver may offer. */
export type DriverService = {
  /** A trip type. */
  service_type_id: number
  primary_vehicle_type_id?: Id
  /** Ids of vehicle types, separated by commas. */
  active_vehicle_type_id?: string
}
