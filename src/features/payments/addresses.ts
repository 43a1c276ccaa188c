import { siteAddress } from '#/platform/siteAddress'

const parse = (address = '') => (URL.canParse(address) ? new URL(address) : undefined)

const restOf = ({ pathname, search, hash }: URL) => pathname + search + hash

/**
 * Whether a page is at this address: scheme, host and port are the same, and the rest begins with the rest of the
 * address.
 */
export function isAt(url: string, address: string | undefined): boolean {
  const [page, wanted] = [parse(url), parse(address)]
  if (!page || !wanted) return false
  return (
    page.protocol === wanted.protocol && page.host === wanted.host && restOf(page).startsWith(restOf(wanted))
  )
}

/**
 * Whether the application can see that a page has reached this address. The browser tells it only for addresses of its
 * own origin.
 */
export const canBeSeen = (address: string | undefined): boolean =>
  parse(address)?.origin === siteAddress().origin

/** Writes the body of a form. No value can end its field early, or add another field. */
export const formOf = (fields: Record<string, unknown>): string =>
  String(new URLSearchParams(Object.entries(fields).map(([name, value]) => [name, String(value ?? '')])))
