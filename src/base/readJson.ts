import { cutText } from './cutText'

/** "1,204.50", or "1,20,450" as some countries group their digits. */
const GROUPED = /^-?\d{1,3}(,\d{2,3})*,\d{3}(\.\d+)?$/

/**
 * Fields that keep their commas: a list of ids or of chosen options looks like a grouped number, and texts stay as somebody
 * wrote them.
 */
const NO_NUMBER = /(ids?|field_value|message|notes|text)$/

/** Fields with what riders, senders and customers write: to the driver, or of themselves, their places and their loads. */
const STRANGERS_WORDS =
  /^((trip|rental|customer)_)?notes$|^review$|(name|address|location|title|package_type)$/

const isAbsent = (value: unknown) => value === null || value === ''

/** Absent fields stay as keys with the value `undefined`: merged over an older record, they clear its values. */
function tidy(value: unknown, name: string): unknown {
  if (isAbsent(value)) return undefined
  if (typeof value === 'string' && STRANGERS_WORDS.test(name)) return cutText(value)
  if (typeof value === 'string')
    return GROUPED.test(value) && !NO_NUMBER.test(name) ? value.replaceAll(',', '') : value
  if (Array.isArray(value)) return value.filter(entry => !isAbsent(entry)).map(entry => tidy(entry, name))
  if (!value || typeof value !== 'object') return value
  return Object.fromEntries(Object.entries(value).map(([key, field]) => [key, tidy(field, key)]))
}

/**
 * Reads JSON from outside and evens out the habits of its writers. Null and empty texts, which many servers send for a
 * missing value, become `undefined`. A number may remain a text, but without commas, so that `Number` can read it.
 */
export const readJson = <Data>(text: string) => tidy(JSON.parse(text), '') as Data

/** The record without its `undefined` fields, just as it would come back from the phone's storage. */
export const withoutAbsent = <Data>(value: Data): Data =>
  value === undefined ? value : JSON.parse(JSON.stringify(value))
