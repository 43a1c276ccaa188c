import { EnglishStrings } from '#/strings/EnglishStrings'

/** Brand names of two services, under keys that no screen reads. */
export const own = {
  ParcelDelivery: '{parcelBrand}',
  RentalHeaderTitle: '{rentalBrand}',
}

export const ParcelRentalBrandsEnglish = { ...EnglishStrings, ...own }
