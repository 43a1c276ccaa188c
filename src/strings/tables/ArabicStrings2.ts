/*
 * Combines shared Arabic wording with texts of its own, then lays the result over English. The
 * texts written here come after the shared ones and win where both have the same key.
 */
import { EnglishStrings } from '#/strings/EnglishStrings'
import type { Translation } from '#/strings/StringTable'
import { everyTable, firstAndSecond, secondAndThird } from './arabicWording'

/** Arabic for an edition that offers taxi rides and food orders. */
export const own = {
  ...everyTable,
  ...firstAndSecond,
  ...secondAndThird,
  MySubscriptionHeaderTitle: 'إشتراكي',
  refer_n_earn: 'ارسل واربح',
  referral_code: 'رمز المرسل',
  INTROPAGE3_TITLE: 'خدمة الخرائط ',
  WelcomeDriverApp: 'أهلا بك في تطبيق {0}',
  PleaseSelectService: 'يرجى اختيار الخدمات التي تريد العمل بها',
  ShowQueue: 'قائمة الانتظار',
  ShowZones: 'المناطق',
  ShowSurge: 'المناطق الفعالة',
  gender: 'جنس ',
  lblEHailing: 'تاكسي',
  INTROPAGE_FOOD: 'الان احصل على طلبات ',
} satisfies Translation

/**
 * English must come first: in the other order it would overwrite the Arabic.
 */
export const ArabicStrings2 = { ...EnglishStrings, ...own }
