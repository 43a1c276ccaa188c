import { EnglishStrings } from '#/strings/EnglishStrings'

/** Both taxi labels read "Taxi", and the rental is a car to rent. */
export const own = {
  lblRental: 'Rent a Car',
  lblNormal: 'Taxi',
  lblEHailing: 'Taxi',
}

export const TaxiRentACarEnglish = { ...EnglishStrings, ...own }
