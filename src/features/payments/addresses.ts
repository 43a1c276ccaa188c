import { siteAddress } from '#/platform/siteAddress'

const parse = (address = '') => (URL.canParse(address) ? new URL(address) : undefined)

const restOf = ({ pathname, search, hash }: URL) => pathname + search + hash

/** Whether a page stands at an address: scheme, host and port are the same, and the rest begins as it does. */
export function isAt(url: string, address: string | undefined): boolean {
  const [page, wanted] = [parse(url), parse(address)]
  if (!page || !wanted) return false
  return (
    page.protocol === wanted.protocol && page.host === wanted.host && restOf(page).startsWith(restOf(wanted))
  )
}

/** A browser shows us the address of a page only when that is of our own origin. */
export const canBeSeen = (address: string | undefined): boolean =>
  parse(address)?.origin === siteAddress().origin

/** The body of a form. No value can cut its field short or add another. */
export const formOf = (fields: Record<string, unknown>): string =>
  String(new URLSearchParams(Object.entries(fields).map(([name, value]) => [name, String(value ?? '')])))
