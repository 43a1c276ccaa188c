/** One entry for each call that changes something on the server and is not over yet. */
const open = new Set<symbol>()

/**
 * Whether the driver may be waiting for a change that he has asked for: a step of his job, an accept, a payment. If the
 * page ended now, he would not learn what has become of it.
 */
export const hasOpenCall = (): boolean => open.size > 0

/** Notes that such a call begins. Returns the function to call when it is over. */
export function openCall(): () => void {
  const call = Symbol('call')
  open.add(call)
  return () => void open.delete(call)
}
