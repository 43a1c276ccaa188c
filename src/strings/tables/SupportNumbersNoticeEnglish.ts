import { EnglishStrings } from '#/strings/EnglishStrings'

/** The sign-up ends with the support's two numbers. */
export const own = {
  register: 'Thank you for signing up for {0}',
  register_msg:
    'We will review your account as soon as possible.\nIf you have any questions, call us on {supportPhone} or {secondSupportPhone}.',
}

export const SupportNumbersNoticeEnglish = { ...EnglishStrings, ...own }
