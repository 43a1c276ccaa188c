/** "1,204.50", or "1,20,450" as some countries part their digits. */
const GROUPED = /^-?\d{1,3}(,\d{2,3})*,\d{3}(\.\d+)?$/

/** Ids that are joined by commas may look the same, and words stay as somebody has written them. */
const NO_NUMBER = /(ids?|message|notes|text)$/

const isAbsent = (value: unknown) => value === null || value === ''

/** Keeps the fields without their values, so that a record laid over an older one still clears them there. */
function inOurManner(value: unknown, name: string): unknown {
  if (isAbsent(value)) return undefined
  if (typeof value === 'string')
    return GROUPED.test(value) && !NO_NUMBER.test(name) ? value.replaceAll(',', '') : value
  if (Array.isArray(value))
    return value.filter(entry => !isAbsent(entry)).map(entry => inOurManner(entry, name))
  if (!value || typeof value !== 'object') return value
  return Object.fromEntries(Object.entries(value).map(([key, field]) => [key, inOurManner(field, key)]))
}

/**
 * What a JSON text from outside holds, whatever habits its writer has. Many servers write null or an empty text for what
 * there is not: here it is absent. A number may still be a text, but one that can be read as a number.
 */
export const readJson = <Data>(text: string) => inOurManner(JSON.parse(text), '') as Data

/** A record without the keys of what is absent, as the phone's storage would bring it back. */
export const withoutAbsent = <Data>(value: Data): Data =>
  value === undefined ? value : JSON.parse(JSON.stringify(value))
