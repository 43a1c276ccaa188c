import { EnglishStrings } from '#/strings/EnglishStrings'

/** The address is a mailing address, and parcels go by the brand. */
export const own = {
  validation_address: 'Please enter your mailing address',
  HomeAddressplaceholder: 'Mailing Address',
  WelcomeDriverApp: 'Welcome to {0}',
  register_msg:
    'Congratulations!\n\nYour registration to {0} as Driver has been submitted. Please allow us to review and process your application. One of our managers will get in touch with you within 48 hours.',
  lblParcel: '{parcelBrand}',
}

export const MailingAddressEnglish = { ...EnglishStrings, ...own }
