/** Keeps the fields without their values, so that a record laid over an older one still clears them there. */
function withoutNull(value: unknown): unknown {
  if (Array.isArray(value)) return value.filter(entry => entry !== null).map(withoutNull)
  if (!value || typeof value !== 'object') return value ?? undefined
  return Object.fromEntries(Object.entries(value).map(([key, field]) => [key, withoutNull(field)]))
}

/** What a JSON text from outside holds. Many servers write null for what there is not: here it is absent. */
export const readJson = <Data>(text: string) => withoutNull(JSON.parse(text)) as Data
