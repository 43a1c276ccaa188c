/** Replaces a secret in what is sent. */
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
  'account_number',
  'ifsc', // the bank's code
  'field_value', // an answer to a question of the company, such as an identity number
  'document_path', // the public address of a document's photo
])

// "otp" counts only in these three spellings. If upper and lower case did not matter, "notPaid" would be a secret.
const hasSecretPart = (name: string) => /password|cvv|cvc/i.test(name) || /otp|Otp|OTP/.test(name)

export const isSecret = (name: string): boolean => SECRET_NAMES.has(name.toLowerCase()) || hasSecretPart(name)

/** Masks the secrets in a text if it is JSON, as in some server replies and live messages. */
export function maskText(text: string): string {
  if (!/^\s*[[{]/.test(text)) return text
  try {
    return toMaskedJson(JSON.parse(text)) ?? text
  } catch {
    return text
  }
}

/** A value's JSON text, with all secrets masked at any depth. `undefined` if the value has no JSON form. */
export function toMaskedJson(value: unknown): string | undefined {
  return JSON.stringify(value, (name, member: unknown) => {
    if (isSecret(name)) return MASK
    return typeof member === 'string' ? maskText(member) : member
  })
}

/** A copy of the value by way of JSON, with all secrets masked. */
export const maskedCopy = (value: unknown): unknown => JSON.parse(toMaskedJson(value) ?? 'null')
