/**
 * The list itself, or an empty one if the value is no list. The server or an earlier build may have left something else
 * in a record, and a screen that treats it as a list would crash the application.
 */
export const listOf = <Entry>(value: readonly Entry[] | undefined): readonly Entry[] =>
  Array.isArray(value) ? value : []
