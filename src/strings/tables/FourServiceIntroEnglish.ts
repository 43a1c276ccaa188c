/*
 * Puts four intro pages of its own over the English table. After withWords has filled in a brand
 * such as "Lark", the second title reads "Lark Eats". All other keys keep their English text.
 */
import { EnglishStrings } from '#/strings/EnglishStrings'

/** The intro presents the brand's services. */
export const own = {
  INTROPAGE1_TITLE: '{brand} E-Hailing',
  INTROPAGE2_TITLE: '{brand} Eats',
  INTROPAGE3_TITLE: '{brand} Delivery',
  INTROPAGE1_DESCRIPTION: 'Your personal e-hailing experience with us',
  INTROPAGE2_DESCRIPTION: 'Order your food and get it delivered to you wherever you are.',
  INTROPAGE3_DESCRIPTION: 'We help you deliver parcel, merchandize or documents to your recipient(s).',
  INTROPAGE4_TITLE: '{brand} Shop',
  INTROPAGE4_DESCRIPTION: 'Shop your needs',
}

export const FourServiceIntroEnglish = { ...EnglishStrings, ...own }
