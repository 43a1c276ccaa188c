/** Nothing, or a text, list or record without content. Numbers and booleans have none either. */
export const isEmpty = (value: unknown): boolean => Object.keys(value ?? {}).length === 0
