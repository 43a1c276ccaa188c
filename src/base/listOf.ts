/**
 * The entries of what should be a list. A record may have something else there, from the server or from an earlier build, over
 * which a screen would end the application.
 */
export const listOf = <Entry>(value: readonly Entry[] | undefined): readonly Entry[] =>
  Array.isArray(value) ? value : []
