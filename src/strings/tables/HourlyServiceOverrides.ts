import { EnglishStrings } from '#/strings/EnglishStrings'

/** A rental is hourly, a street pickup a walk-in trip, and the taxi a ride. */
export const own = {
  StreetPickup: 'Walk-in Trip',
  lblRental: 'Hourly',
  NewRentalRequsetHeaderTitle: 'New Hourly Request',
  NewRentalRequsetScheduleHeaderTitle: 'New Hourly Schedule Request',
  E_rental_message: 'Enable Hourly service to get request for car rent for certain time.',
  lblEHailing: 'Ride',
  E_hailing_message: 'Enable Ride to take taxi ride request.',
}

export const HourlyServiceOverrides = { ...EnglishStrings, ...own }
