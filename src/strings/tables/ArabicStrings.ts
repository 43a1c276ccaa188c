import { EnglishStrings } from '#/strings/EnglishStrings'
import { everyTable, firstAndSecond, firstAndThird } from './arabicWording'
import { type ArabicKeys, covering, inEnglish } from './coverage'

/** Arabic for an edition that offers taxi rides. */
export const own = covering<ArabicKeys>()({
  ...everyTable,
  ...firstAndSecond,
  ...firstAndThird,
  Pending_Status: 'ربما فشل الدفع الإلكتروني، يرجى التواصل مع دعم {0}',
  ...inEnglish(
    'MySubscriptionHeaderTitle',
    'refer_n_earn',
    'referral_code',
    'INTROPAGE2_TITLE',
    'INTROPAGE2_DESCRIPTION',
    'INTROPAGE3_TITLE',
    'INTROPAGE3_DESCRIPTION',
    'WelcomeDriverApp',
    'PleaseSelectService',
    'rate_us',
    'ShowQueue',
    'ShowZones',
    'ShowSurge',
    'lblEHailing',
  ),
})

export const ArabicStrings = { ...EnglishStrings, ...own }
