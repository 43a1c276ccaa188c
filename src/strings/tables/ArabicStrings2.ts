import { EnglishStrings } from '#/strings/EnglishStrings'
import { everyTable, firstAndSecond, secondAndThird } from './arabicWording'
import { type Arabic2Keys, covering } from './coverage'

/** Arabic for an edition that offers taxi rides and food orders. */
export const own = covering<Arabic2Keys>()({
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
})

export const ArabicStrings2 = { ...EnglishStrings, ...own }
