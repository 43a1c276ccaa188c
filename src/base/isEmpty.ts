/** Whether the value is absent, or a text, list or record without content. Numbers and booleans count as empty, too. */
export const isEmpty = (value: unknown): boolean => Object.keys(value ?? {}).length === 0
