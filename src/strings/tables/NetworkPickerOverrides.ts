import { EnglishStrings } from '#/strings/EnglishStrings'

/** Adds the texts for choosing a mobile money network. */
export const own = {
  SelectNetworkType: 'Select Network Type',
  ErrorSelectNetwork: 'Please select network type',
}

export const NetworkPickerOverrides = { ...EnglishStrings, ...own }
