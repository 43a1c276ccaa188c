import { MASK, toMaskedJson } from '#/net/reports/secrets'
import type { ApiParams } from './ApiRequestOptions'

/** Servers refuse addresses of more than some thousand characters. */
const LONGEST = 2000

const asText = (value: unknown): string => (typeof value === 'object' ? JSON.stringify(value) : String(value))

const holdsSecret = (name: string, value: unknown) => toMaskedJson({ [name]: value })?.includes(MASK)

/**
 * Parameters as the address carries them. Whatever stands in an address is written to the logs of every server on
 * the way: secrets never go there. What is too long for it stays out when a body carries it as well.
 */
export function toQuery(params: ApiParams, hasBody: boolean): string {
  const query = new URLSearchParams()
  for (const [name, value] of Object.entries(params)) {
    if (value === undefined || value === null || holdsSecret(name, value)) continue
    if (hasBody && asText(value).length > LONGEST) continue
    if (Array.isArray(value)) for (const element of value) query.append(`${name}[]`, asText(element))
    else query.append(name, asText(value))
  }
  return query.size > 0 ? `?${query}` : ''
}
