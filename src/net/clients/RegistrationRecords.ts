import type { Id } from '#/base/ids'
import type { Numeric } from '#/config/codes/TripPricing'

export type OperationalArea = { company_id: Id; company_name: string; company_uuid: string }

export type NewDriver = {
  first_name: string
  last_name: string
  email: string
  dial_code: string
  phone_number: string
  /** Empty where drivers sign in by code only. */
  password: string
  user_type: string
  device_type: 'A' | 'I'
  /** The push token. */
  device_id?: string
  /** JSON text. */
  device_info: string
  address: string
  image?: string
  referral_code: string
  gender: 'M' | 'F' | ''
  operator_id?: Id
}

export type BankAccount = {
  user_id?: Id
  account_name: string
  account_number: string
  bank_name: string
  user_type: string
  ifsc?: string
  /** 1 savings, 2 any other. */
  account_type?: 1 | 2
}

/** An account as the server gives it back: an empty record while the driver has none. */
export type StoredAccount = Partial<Omit<BankAccount, 'account_type'>> & { account_type?: Numeric }

export type ExtraFieldOptions = { extra_filed_options: { title: string; key: string }[] }

/** A question that the company asks of each driver or vehicle. */
export type ExtraFieldEntry = {
  company_extra_field_id: Id
  field_title: string
  title?: string
  /** 1 text, 2 date, 3 several choices, 4 one choice. */
  field_type: Numeric
  /** "Y" or 1 when an answer is required. */
  is_mandatory?: Numeric
  /** The text, the Unix seconds of the date, or the keys of the choices joined by commas. */
  field_value?: Numeric
  config_json?: ExtraFieldOptions
}

export type DocumentType = {
  document_type_id: Id
  document_type_title: string
  document_type_description?: string
}

export type VehicleBrand = { id: Id; title: string }
export type VehicleModel = VehicleBrand & { brand_id: Id }

export type NewVehicle = {
  brand_id: Id
  model_id: Id
  manufacturer: string
  number_plate: string
  color: string
  image: string
  operator_id?: Id
  driver_id?: Id
}
