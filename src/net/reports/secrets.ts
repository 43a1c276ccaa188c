/** Stands where a secret stood. */
export const MASK = '********'

const SECRET_NAMES = new Set([
  'token',
  'access_token',
  'fcmtoken',
  'device_id', // what the server calls the push token
  'authorization',
  'key',
  'apikey',
  'api_key',
  'company_uuid', // what the server calls the API key
  'secret_key',
  'merchant_key',
  'encryption_key',
  'client_secret',
  'public-key',
  'sdk_key',
  'post_data', // a gateway's signed form
  'encrypted_card_data',
  'expiry',
  'card_no',
  'cardno',
  'card_number',
  'cardnumber',
  'security_code',
  'securitycode',
])

// "otp" is looked for as a word of its own or its beginning, or "notPaid" would be a secret.
const hasSecretPart = (name: string) => /password|cvv|cvc/i.test(name) || /otp|Otp|OTP/.test(name)

export const isSecret = (name: string): boolean => SECRET_NAMES.has(name.toLowerCase()) || hasSecretPart(name)

/** Server replies and live messages also carry records as JSON text. */
export function maskText(text: string): string {
  if (!/^\s*[[{]/.test(text)) return text
  try {
    return toMaskedJson(JSON.parse(text)) ?? text
  } catch {
    return text
  }
}

/** A value's JSON text without its secrets, at whatever depth they lie. Nothing for what has no JSON form. */
export function toMaskedJson(value: unknown): string | undefined {
  return JSON.stringify(value, (name, member: unknown) => {
    if (isSecret(name)) return MASK
    return typeof member === 'string' ? maskText(member) : member
  })
}

/** The value as JSON gives it back, without its secrets. */
export const maskedCopy = (value: unknown): unknown => JSON.parse(toMaskedJson(value) ?? 'null')
