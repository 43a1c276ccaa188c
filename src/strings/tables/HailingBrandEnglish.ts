import { EnglishStrings } from '#/strings/EnglishStrings'

/** The taxi service goes by its brand. */
export const own = {
  lblEHailing: '{taxiBrand}',
  E_hailing_message: 'Enable {taxiBrand} to take {taxiBrand} ride request.',
}

export const HailingBrandEnglish = { ...EnglishStrings, ...own }
