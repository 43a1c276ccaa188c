import { EnglishStrings } from '#/strings/EnglishStrings'

/** The street pickup goes by a name of its own. */
export const own = {
  StreetPickup: '{streetPickupBrand}',
}

export const StreetPickupLabelOverrides = { ...EnglishStrings, ...own }
