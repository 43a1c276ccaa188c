import { EditionConfig } from '#/config/edition/EditionConfig'

const ATOM = /[^<>()[\]\\.,;:\s@"]+/.source
const LOCAL_PART = String.raw`(?:${ATOM}(?:\.${ATOM})*|".+")`
const DOMAIN = String.raw`(?:\[\d{1,3}(?:\.\d{1,3}){3}\]|(?:[a-z\d-]+\.)+[a-z]{2,})`
const EMAIL = new RegExp(`^${LOCAL_PART}@${DOMAIN}$`)

export const validateEmail = (value: unknown): boolean => EMAIL.test(String(value).toLowerCase())

export const isDigit = (text: string): boolean => /^\d+$/.test(text)

/** No phone number begins with three zeros. */
export const startWith = (text: string): boolean => /^000\d+$/.test(text)

/** Checks a phone number without its country code. */
export function validateMobileNumber(text: string | null | undefined): boolean {
  const { minPhoneNumberLength, maxPhoneNumberLength } = EditionConfig
  if (!text || text.length < minPhoneNumberLength || text.length > maxPhoneNumberLength) return false
  return isDigit(text) && !startWith(text)
}

export function validatePassword(text: string): boolean {
  const { specialCharValidation, passwordMinLength, passwordMaxLength } = EditionConfig
  if (specialCharValidation && !/^[A-Za-z\d!@#$%^&*]+$/.test(text)) return false
  const { length } = text.trim()
  return length >= passwordMinLength && length <= passwordMaxLength
}

/**
 * Checks the name of an account holder. Banks accept letters, digits, blanks, and underscores that are not next to a
 * digit.
 */
export const validateSpecialChars = (text: string): boolean =>
  !EditionConfig.specialCharValidation || /^(?!.*(?:_\d|\d_))[\w ]+$/m.test(text)
